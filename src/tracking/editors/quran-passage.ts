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

/** Where each juz' begins: surah and verse. */
const DEBUTS_DES_JUZ = (
  '1:1 2:142 2:253 3:93 4:24 4:148 5:82 6:111 7:88 8:41 9:93 11:6 12:53 15:1 17:1 ' +
  '18:75 21:1 23:1 25:21 27:56 29:46 33:31 36:28 39:32 41:47 46:1 51:31 58:1 67:1 78:1'
)
  .split(' ')
  .map((debut) => debut.split(':').map(Number) as [number, number]);

/** The juz' in which a surah lies as a whole. */
function juzDe(sourate: string | number | null | undefined): string | undefined {
  const numero = Number(sourate);
  if (!numero || DEBUTS_DES_JUZ.some(([debut, verset]) => debut === numero && verset > 1)) return undefined;
  return String(DEBUTS_DES_JUZ.findLastIndex(([debut]) => debut <= numero) + 1);
}

/** Another surah, or another last one. The juz' is that of all of them, or the teacher says it anew. */
export function changerSourate(passage: QuranEntry, cle: 'surah' | 'surahTo', choisie: string | undefined): QuranEntry {
  const change = { ...passage, [cle]: choisie ?? (cle === 'surahTo' ? '' : undefined) };
  const juz = juzDe(change.surah);
  return { ...change, juz: change.surahTo && juzDe(change.surahTo) !== juz ? undefined : juz };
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
