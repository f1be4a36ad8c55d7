/** A photo may weigh this much, whoever it is sent to. */
export const PHOTO_MAX = 1.5 * 1024 * 1024;

/** Dots on the longer side of a page: three times larger, handwriting is still read with ease. */
export const COTE_PAGE = 2000;

/** The same of a picture in a message. */
export const COTE_MESSAGE = 1600;

/**
 * The same photo in JPEG with `side` dots at most on its longer side, upright. A screenshot of a long page keeps half as
 * many across: its words would else be lost. Rejects what the phone can't draw.
 */
export async function redrawPhoto(file: File, side: number): Promise<File> {
  const picture = await createImageBitmap(file);
  const [short, long] = [picture.width, picture.height].sort((a, b) => a - b);
  const scale = Math.min(1, side / Math.min(long!, 2 * short!));
  const [width, height] = [picture.width, picture.height].map((length) => Math.round(length * scale));
  const canvas = new OffscreenCanvas(width!, height!);
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high'; // thin strokes would break
  context.fillStyle = 'white'; // what is transparent would else turn black
  context.fillRect(0, 0, width!, height!);
  context.drawImage(picture, 0, 0, width!, height!);
  picture.close();
  let jpeg: Blob;
  let quality = 0.82;
  do {
    jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality });
    quality -= 0.12;
  } while (jpeg.size > PHOTO_MAX && quality > 0.33);
  const name = file.name.replace(/\.[^.]*$/, '') || 'photo';
  return new File([jpeg], `${name}.jpg`, { type: 'image/jpeg' });
}
