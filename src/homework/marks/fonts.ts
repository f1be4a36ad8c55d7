import { useEffect, useState } from 'react';
import './fonts.css';
import type { AnnotationObject } from './mark';
import { cssFont, forgetLayouts } from './text-layout';

/** Loads the letters that these marks need. Wait for it before the first `draw` and before the PDF. */
export async function fontsReady(marks: readonly AnnotationObject[]): Promise<void> {
  const missing = marks.flatMap((mark) => {
    if (mark.type !== 'Textbox') return [];
    const looks = [mark, ...(mark.styles ?? []).map(({ style }) => ({ ...mark, ...style }))];
    return looks.filter((look) => !document.fonts.check(cssFont(look), mark.text));
  });
  if (missing.length === 0) return;
  // Without its font a text is still readable.
  await Promise.allSettled(missing.map((look) => document.fonts.load(cssFont(look), look.text)));
  forgetLayouts();
}

export function loadArabicHand(): void {
  for (const weight of ['400', '700'])
    void document.fonts.load(`${weight} 16px 'Noto Naskh Arabic'`, 'أ').catch(() => {});
}

/** Counts the times that letters have arrived since these marks could be painted; null before. */
export function useFonts(marks: readonly AnnotationObject[], wanted: boolean): number | null {
  const [fonts, setFonts] = useState<number | null>(null);
  useEffect(() => {
    if (!wanted || fonts !== null) return;
    let current = true;
    void fontsReady(marks).then(() => current && setFonts(0));
    return () => {
      current = false;
    };
  }, [marks, wanted, fonts]);
  useEffect(() => {
    const repaint = () => {
      forgetLayouts();
      setFonts((before) => (before === null ? null : before + 1));
    };
    document.fonts.addEventListener('loadingdone', repaint);
    return () => document.fonts.removeEventListener('loadingdone', repaint);
  }, []);
  return fonts;
}
