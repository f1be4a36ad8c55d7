import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { MARGIN } from './draw';
import type { TextMark } from './mark';
import { baselineGap, cssFont, textLayout, textSpans } from './text-layout';

/**
 * A text of the page while it is written, over the place where it will be painted. Its letters are laid out in page
 * units and then scaled, so that its lines end where they will end.
 */
export function TextEditor({
  mark,
  scale,
  label,
  onType,
  onRange,
  onEnd,
}: {
  mark: TextMark;
  /** Pixels for a page unit. */
  scale: number;
  label: string;
  onType: (text: string) => void;
  /** The chosen letters; undefined when there is only a caret. */
  onRange: (range: readonly [number, number] | undefined) => void;
  onEnd: () => void;
}) {
  const field = useRef<HTMLDivElement>(null);
  const typed = useRef(false);
  const ended = useRef(false);
  const { width, height } = textLayout(mark);

  // What was just typed stands there already: to write it anew would disturb the keyboard.
  useLayoutEffect(() => {
    if (!typed.current) {
      const range = selectedRange(field.current!);
      field.current!.replaceChildren(...textSpans(mark), mark.text.endsWith('\n') ? '\n' : '');
      if (range) select(field.current!, range);
    }
    typed.current = false;
  }, [mark]);

  useLayoutEffect(() => {
    const element = field.current!;
    element.focus({ preventScroll: true });
    // A grade is typed in front of "/20".
    const caret = mark.customTool === 'note' ? 0 : mark.text.length;
    select(element, [caret, caret]);
    return () => {
      ended.current = true;
      // The page has the focus again, or it would go wherever the browser thinks.
      if (document.activeElement === element)
        element.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true });
    };
    // Only when the writing begins.
    // oxlint-disable-next-line react/exhaustive-deps
  }, []);

  const report = useEffectEvent(() => {
    const chosen = selectedRange(field.current!);
    if (chosen) onRange(chosen[0] < chosen[1] ? chosen : undefined);
  });
  useEffect(() => {
    const listen = () => report();
    document.addEventListener('selectionchange', listen);
    return () => document.removeEventListener('selectionchange', listen);
  }, []);

  return (
    <div
      data-writing={mark.fontSize * (mark.scaleY ?? 1) * scale}
      className="absolute outline-solid outline-blue"
      style={{
        outlineWidth: 2 / scale,
        outlineOffset: MARGIN + 2 / scale,
        borderRadius: MARGIN,
        left: mark.left * scale,
        top: mark.top * scale,
        width,
        height,
        background: mark.backgroundColor,
        boxShadow: mark.backgroundColor && `0 0 0 ${MARGIN}px ${mark.backgroundColor}`,
        transform: `translate(-50%, -50%) rotate(${mark.angle ?? 0}deg) scale(${(mark.scaleX ?? 1) * scale}, ${(mark.scaleY ?? 1) * scale})`,
      }}
      // A press in the text is none on the page.
      onPointerDown={(event) => event.stopPropagation()}
      onClick={(event) => event.stopPropagation()}
    >
      <div
        ref={field}
        role="textbox"
        aria-multiline
        aria-label={label}
        contentEditable="plaintext-only"
        suppressContentEditableWarning
        dir={mark.text ? 'auto' : undefined}
        spellCheck={false}
        className="absolute inset-x-0 min-h-full wrap-normal whitespace-pre-wrap outline-none select-text"
        style={{
          top: baselineGap(mark),
          font: cssFont(mark),
          lineHeight: 1.13 * 1.16,
          color: mark.fill,
          textAlign: mark.text || mark.textAlign === 'center' ? (mark.textAlign as 'left') : 'start',
          textDecoration: mark.underline ? 'underline' : undefined,
        }}
        onInput={(event) => {
          typed.current = true;
          // An empty last line stands there with a break of its own.
          onType(event.currentTarget.textContent.replace(/\n$/, ''));
        }}
        onBlur={(event) => {
          // Also when only the window has lost the focus, or a field for this text has it, the writing goes on.
          const goesOn =
            document.activeElement === event.currentTarget || event.relatedTarget?.closest('[data-writing]');
          if (!goesOn && !ended.current) onEnd();
        }}
      />
    </div>
  );
}

/** The chosen characters of an element's text, when the choice lies in it. */
function selectedRange(element: HTMLElement): [number, number] | null {
  const selection = getSelection();
  if (!selection?.rangeCount || !element.contains(selection.anchorNode)) return null;
  const range = selection.getRangeAt(0);
  const before = document.createRange();
  before.setStart(element, 0);
  before.setEnd(range.startContainer, range.startOffset);
  const start = before.toString().length;
  return [start, start + range.toString().length];
}

function select(element: HTMLElement, [start, end]: readonly [number, number]): void {
  const [from, to] = [placeAt(element, start), placeAt(element, end)];
  getSelection()?.setBaseAndExtent(...from, ...to);
}

function placeAt(element: HTMLElement, offset: number): [Node, number] {
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  let left = offset;
  for (let node = walker.nextNode() as Text | null; node; node = walker.nextNode() as Text | null) {
    if (left <= node.length) return [node, left];
    left -= node.length;
  }
  return [element, element.childNodes.length];
}
