import { clampVerseInput, isSurahRange, type QuranEntry, surahVerseCount } from '../records/tracking-record';

/** Puts the verses of a passage within its surahs. */
function borner(passage: QuranEntry): QuranEntry {
  const { surah, verseFrom, verseTo } = passage;
  return {
    ...passage,
    verseFrom: clampVerseInput(String(verseFrom ?? ''), surah),
    verseTo: clampVerseInput(String(verseTo ?? ''), isSurahRange(passage) ? passage.surahTo : surah),
  };
}

/** Another surah, or verses as they are typed. */
export function changerPassage(
  passage: QuranEntry,
  change: Pick<QuranEntry, 'surah' | 'surahTo' | 'verseFrom' | 'verseTo'>,
): QuranEntry {
  return borner({ ...passage, ...change });
}

/** From one surah to several, and back. */
export function etendrePassage({ surahTo: _, ...passage }: QuranEntry, plusieurs: boolean): QuranEntry {
  return borner(plusieurs ? { ...passage, surahTo: '' } : passage);
}

/** All verses of the surah; over several surahs none is named. */
export function passageEntier(passage: QuranEntry): QuranEntry {
  const fin = isSurahRange(passage) ? null : surahVerseCount(passage.surah);
  return { ...passage, verseFrom: fin ? '1' : undefined, verseTo: fin ? String(fin) : undefined };
}
