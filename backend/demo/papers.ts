import { crc32, deflateSync } from 'node:zlib';
import type { Font } from '@pdf-lib/fontkit';

/** A page of a school notebook, written on by a child and photographed. */

const [WIDTH, HEIGHT] = [1000, 1414];
const LINE = 56;
const MARGIN = 880;
/** Steps from paper to ink. After them: the ruled lines and the margin. */
const SHADES = 32;
const [RULE, RED] = [SHADES, SHADES + 1];
const PALETTE = [
  ...Array.from({ length: SHADES }, (_, shade) => mix([251, 248, 239], [38, 52, 110], shade / (SHADES - 1))),
  [196, 212, 226],
  [232, 150, 146],
];

function mix(from: number[], to: number[], part: number): number[] {
  return from.map((value, i) => Math.round(value + (to[i]! - value) * part));
}

/** `size` times as many dots as a thousand across; `lying`: the phone was held sideways. */
export function photoOfPage(font: Font, lines: readonly string[], { size = 1, lying = false } = {}): Buffer {
  const [width, height] = [WIDTH * size, HEIGHT * size];
  const dots = new Uint8Array(width * height);
  for (let y = 2; y * LINE < HEIGHT; y++) dots.fill(RULE, y * LINE * size * width, (y * LINE * size + size) * width);
  for (let y = 0; y < height; y++) dots.fill(RED, y * width + MARGIN * size, y * width + (MARGIN + 2) * size);
  lines.forEach((line, i) =>
    write(dots, width, font, line, { right: (MARGIN - 24) * size, base: ((i + 3) * LINE - 14) * size, size }),
  );
  return lying ? png(turnedLeft(dots, width, height), height, width) : png(dots, width, height);
}

type Point = readonly [x: number, y: number];

/** A hand that leans a little more with every line. */
function write(
  dots: Uint8Array,
  width: number,
  font: Font,
  text: string,
  { right, base, size }: { right: number; base: number; size: number },
): void {
  const scale = (34 * size) / font.unitsPerEm;
  const { glyphs, positions, advanceWidth } = font.layout(text);
  let x = right - advanceWidth * scale;
  glyphs.forEach((glyph, i) => {
    const { xAdvance, xOffset, yOffset } = positions[i]!;
    const [left, bottom] = [x + xOffset * scale, base - yOffset * scale + Math.sin(x / (90 * size)) * 2 * size];
    fill(
      dots,
      width,
      outline(commandsOf(glyph.path)).map((curve) => curve.map(([px, py]) => [left + px * scale, bottom - py * scale])),
    );
    x += xAdvance * scale;
  });
}

/** Its types leave them out. */
const commandsOf = (path: object) => (path as { commands: { command: string; args: number[] }[] }).commands;

/** The curves of a letter as short straight lines. */
function outline(commands: readonly { command: string; args: number[] }[]): Point[][] {
  const curves: Point[][] = [];
  for (const { command, args } of commands) {
    const points = Array.from({ length: args.length / 2 }, (_, i): Point => [args[2 * i]!, args[2 * i + 1]!]);
    if (command === 'moveTo') curves.push([]);
    const curve = curves.at(-1);
    if (!curve || points.length === 0) continue;
    const corners = points.length === 1 ? points : [curve.at(-1)!, ...points];
    const steps = points.length === 1 ? 1 : 6;
    for (let step = 1; step <= steps; step++) curve.push(between(corners, step / steps));
  }
  return curves;
}

/** De Casteljau: halfway between points that lie halfway between the corners, and so on. */
function between(corners: readonly Point[], part: number): Point {
  if (corners.length === 1) return corners[0]!;
  const inner = corners.slice(1).map(([x, y], i): Point => {
    const [fromX, fromY] = corners[i]!;
    return [fromX + (x - fromX) * part, fromY + (y - fromY) * part];
  });
  return between(inner, part);
}

const ROWS = 4;

/** Inks what the curves enclose; each row of dots is looked at four times, so that edges are soft. */
function fill(dots: Uint8Array, width: number, curves: readonly (readonly Point[])[]): void {
  const ys = curves.flat().map(([, y]) => y);
  const [top, bottom] = [Math.floor(Math.min(...ys)), Math.ceil(Math.max(...ys))];
  for (let y = top; y < bottom; y++) {
    const ink = new Map<number, number>();
    for (let row = 0; row < ROWS; row++) {
      const crossings = crossingsAt(curves, y + (row + 0.5) / ROWS);
      let depth = 0;
      crossings.forEach(([x, turn], i) => {
        depth += turn;
        if (depth === 0) return;
        const end = crossings[i + 1]?.[0] ?? x;
        for (let dot = Math.floor(x); dot < end; dot++) {
          ink.set(dot, (ink.get(dot) ?? 0) + (Math.min(end, dot + 1) - Math.max(x, dot)) / ROWS);
        }
      });
    }
    for (const [x, part] of ink) {
      const place = y * width + x;
      const shade = Math.min(SHADES - 1, Math.round(part * (SHADES - 1)));
      const before = dots[place] ?? 0;
      if (part > 0.3 || before < SHADES) dots[place] = Math.max(shade, before < SHADES ? before : 0);
    }
  }
}

/** Where a row cuts the curves, from left to right, and whether they run down or up there. */
function crossingsAt(curves: readonly (readonly Point[])[], y: number): [x: number, turn: number][] {
  return curves
    .flatMap((curve) =>
      curve.flatMap(([x, fromY], i): [number, number][] => {
        const [toX, toY] = curve[(i + 1) % curve.length]!;
        if (fromY <= y === toY <= y) return [];
        return [[x + ((y - fromY) / (toY - fromY)) * (toX - x), toY > fromY ? 1 : -1]];
      }),
    )
    .sort(([a], [b]) => a - b);
}

function turnedLeft(dots: Uint8Array, width: number, height: number): Uint8Array {
  const turned = new Uint8Array(dots.length);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) turned[(width - 1 - x) * height + y] = dots[y * width + x]!;
  }
  return turned;
}

function png(dots: Uint8Array, width: number, height: number): Buffer {
  const rows = Buffer.alloc((width + 1) * height); // each row begins with its filter: none
  for (let y = 0; y < height; y++) rows.set(dots.subarray(y * width, (y + 1) * width), y * (width + 1) + 1);
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width, 0);
  head.writeUInt32BE(height, 4);
  head.set([8, 3], 8); // a byte for each dot, which names a colour of the palette
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', head),
    chunk('PLTE', Buffer.from(PALETTE.flat())),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, data: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  sum.writeUInt32BE(crc32(named));
  return Buffer.concat([length, named, sum]);
}
