import { isSurahRange, type QuranEntry, surahVerseCount } from '../records/tracking-record';

/** What is wrong with verses, by the key of its words, and which of them. */
export type VersetsFaux = { texte: 'versesBeyond' | 'versesReversed'; champs: readonly ('verseFrom' | 'verseTo')[] };

type Verset = string | number | null | undefined;

/** `derniers`: the last verse that there is for each of the two, where that is known. */
export function versetsFaux(
  de: Verset,
  a: Verset,
  derniers: readonly [number | null, number | null],
  uneSourate = true,
): VersetsFaux | null {
  const [premier, dernier] = [de, a].map((verset) => (verset ? Number(verset) : null)) as [
    number | null,
    number | null,
  ];
  const hors = (verset: number | null, limite: number | null) =>
    verset !== null && (verset < 1 || verset > (limite ?? Infinity));
  const champs = [
    ...(hors(premier, derniers[0]) ? ['verseFrom' as const] : []),
    ...(hors(dernier, derniers[1]) ? ['verseTo' as const] : []),
  ];
  if (champs.length > 0) return { texte: 'versesBeyond', champs };
  const inverses = uneSourate && premier !== null && dernier !== null && dernier < premier;
  return inverses ? { texte: 'versesReversed', champs: ['verseFrom', 'verseTo'] } : null;
}

export function passageFaux(passage: QuranEntry): VersetsFaux | null {
  const { surah, surahTo, verseFrom, verseTo } = passage;
  const fin = isSurahRange(passage) ? surahTo : surah;
  return versetsFaux(
    verseFrom,
    verseTo,
    [surahVerseCount(surah), surahVerseCount(fin)],
    String(fin ?? '') === String(surah ?? ''),
  );
}

/** From one surah to several, and back. */
export function etendrePassage({ surahTo: _, ...passage }: QuranEntry, plusieurs: boolean): QuranEntry {
  return plusieurs ? { ...passage, surahTo: '' } : passage;
}

/** All verses of the surah; over several surahs none is named. */
export function passageEntier(passage: QuranEntry): QuranEntry {
  const fin = isSurahRange(passage) ? null : surahVerseCount(passage.surah);
  return { ...passage, verseFrom: fin ? '1' : undefined, verseTo: fin ? String(fin) : undefined };
}
