import { programLevelLabel } from '../../programme/levels/program-levels';
import { programmeLabel } from '../editors/suivi-lecture';
import { isReadingProgramme, isUnticked, readingLines } from '../history/reading-lines';
import { formatTrackingValue, legacyTrackingEntries, trackingFieldLabel } from '../records/legacy-tracking';
import type { TrackingData } from '../records/tracking-record';
import type { TrackingTemplate } from '../records/tracking-template';

/** What only a reading programme's record has takes its own words. */
const PROPRES = ['exam_done', 'exam_next', 'comments'];
/** The part to tick for each of these; the instruction is written below the homework. */
const PARTIES: Partial<Record<string, string>> = {
  study: 'study',
  revision: 'revision',
  homework: 'homework',
  consigne_ar: 'homework',
};

/** What a family reads of a record that isn't structured: each value with its caption, in their language. */
export function familyLines(
  data: TrackingData,
  modele: TrackingTemplate | undefined,
  lang: string,
): (readonly [string, string])[] {
  const ecrire = (cle: string, valeur: unknown) =>
    [trackingFieldLabel(cle, modele, lang), formatTrackingValue(cle, valeur, modele, lang)] as const;
  const entrees = legacyTrackingEntries(data);
  if (!isReadingProgramme(data)) return entrees.map(([cle, valeur]) => ecrire(cle, valeur));

  const propres = readingLines(data, lang);
  return entrees.flatMap(([cle, valeur]) => {
    if (PROPRES.includes(cle)) {
      return propres.filter((ligne) => ligne.cle === cle).map((ligne) => [ligne.libelle, ligne.valeur] as const);
    }
    const partie = PARTIES[cle];
    if (cle === 'extra_doc_ids' || (partie && isUnticked(data, partie))) return [];
    const [libelle, texte] = ecrire(cle, valeur);
    if (cle === 'program') return [[libelle, programmeLabel(texte, lang)]];
    // The preparatory levels are stored as -2 and -1.
    return [[libelle, cle === 'level' && Number(texte) < 0 ? programLevelLabel(texte, lang) : texte]];
  });
}
