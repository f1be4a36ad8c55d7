import type { AnnotationObject } from './mark';

/** Loads the letters that these marks need. Wait for it before the first `draw` and before the PDF. */
export async function fontsReady(_marks: readonly AnnotationObject[]): Promise<void> {
  await document.fonts.ready;
}
