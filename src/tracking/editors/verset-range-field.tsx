/*
 * Edits the portions of the Quran held by one template field. The rows belong to the caller, and
 * each edit hands a new array to `onChange`; this component keeps only whether the picker is open.
 * The surah label of a row yields its verse count, on which the whole-surah button, the total
 * beside the inputs and the check of the bounds depend. Bounds are changed and rows removed here,
 * while the picker gets the same rows and the same callback.
 */
import { BookOpen, Plus, Trash2 } from 'lucide-react';
import { useId, useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonIcone, boutonSecond, puce } from '../../ui/classes';
import type { LocalizedTemplateField } from '../records/legacy-tracking';
import { Nombre, siModifiable, useMots } from './editor-fields';
import { QuranPortionPicker } from './quran-portion-picker';
import { quranRowLabel, rowFaux, verseCountOfSurahLabel, type VerseRangeRow } from './verse-range';
import { VERSE_RANGE_TEXTS } from './verse-range-texts';

interface Props {
  field: Pick<LocalizedTemplateField, 'label' | 'required'>;
  rows: readonly VerseRangeRow[];
  onChange: (rows: VerseRangeRow[]) => void;
}

/** The portions of the Quran that a lesson was about, each whole or from verse to verse. */
export function VerseRangeField({ field, rows, onChange }: Props) {
  const mot = useMots();
  const t = textPicker(VERSE_RANGE_TEXTS, useLangueAppli());
  // Prefix of the ids that tie each error text to the two inputs of its row.
  const id = useId();
  // The picker is mounted only while this is true, so its own state starts afresh at each opening.
  const [choix, setChoix] = useState(false);
  return (
    <section aria-label={field.label} className="flex flex-col gap-3">
      <h3 className="flex items-center gap-2 font-semibold">
        <BookOpen className="text-blue" />
        <span>
          {field.label} {field.required && <span className="text-alert">*</span>}
        </span>
      </h3>
      {rows.map((row, rang) => {
        // Null for a juz', a hizb or a label without a number in brackets. The row then has no
        // whole-surah button and no total.
        const versets = verseCountOfSurahLabel(row.sourate);
        // Null when the verses are acceptable. Otherwise `champs` says which inputs to mark and
        // `texte` which message to show. A wrong bound is still handed to the caller.
        const faux = rowFaux(row);
        // Compared as text, since the bounds are stored as strings: a surah of six verses is whole
        // from "1" to "6". Pressing the button again empties both bounds.
        const entiere = row.from === '1' && row.to === String(versets);
        // `with` copies the array, so the caller's rows are not mutated. The change is spread last
        // and overwrites only the bounds it names. The other rows remain the same objects, which
        // matters because the remove button finds its row by identity.
        const changer = (change: VerseRangeRow) => onChange(rows.with(rang, { ...row, ...change }));
        return (
          <div key={rang} role="group" aria-label={quranRowLabel(row)} className="flex flex-col gap-1">
            <div className="flex min-h-11 flex-wrap items-center gap-x-2">
              <span className="me-auto text-md font-semibold">
                <bdi>{quranRowLabel(row)}</bdi>
              </span>
              {versets && (
                <button
                  type="button"
                  aria-pressed={entiere}
                  onClick={() => changer(entiere ? { from: '', to: '' } : { from: '1', to: String(versets) })}
                  className={puce}
                >
                  {t.wholeSurah}
                </button>
              )}
              <button
                type="button"
                aria-label={`${t.remove} ${quranRowLabel(row)}`}
                onClick={() => onChange(rows.filter((autre) => autre !== row))}
                className={`${boutonIcone} -me-2 ${siModifiable}`}
              >
                <Trash2 />
              </button>
            </div>
            <div className="flex flex-wrap items-center gap-2">
              <span className="text-sm text-muted">{t.verses}</span>
              {(['from', 'to'] as const).map((cote) => (
                <Nombre
                  key={cote}
                  libelle={`${t.verses} ${t[cote]}`}
                  avant={t[cote]}
                  valeur={row[cote]}
                  changer={(typed) => changer({ [cote]: typed })}
                  invalide={faux?.champs.includes(cote === 'from' ? 'verseFrom' : 'verseTo')}
                  decritPar={`${id}-${rang}`}
                />
              ))}
              {versets && <span className="text-sm text-muted">/ {versets}</span>}
            </div>
            {faux && (
              <p id={`${id}-${rang}`} className="text-sm text-alert">
                {mot(faux.texte)}
              </p>
            )}
          </div>
        );
      })}
      {rows.length === 0 && <p className="hidden text-muted group-disabled/editeur:block">{t.nothing}</p>}
      <button type="button" onClick={() => setChoix(true)} className={`${boutonSecond} border-dashed ${siModifiable}`}>
        <Plus />
        {rows.length > 0 ? t.pickMore : t.pick}
      </button>
      {choix && <QuranPortionPicker rows={rows} onChange={onChange} onClose={() => setChoix(false)} textes={t} />}
    </section>
  );
}
