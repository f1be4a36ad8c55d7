/*
 * Draws a form from a list of field definitions, while the caller holds the record. Each field
 * reads its value by its id and is drawn by a switch on its type. A change goes up as a copy of
 * the whole record with that one key replaced. The only local state is the text being typed in a
 * decimal field. Stored values are of unknown type, so they are narrowed or coerced before a
 * control gets them.
 */
import { useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { carte } from '../../ui/classes';
import { CaseACocher, Champ } from '../../ui/field';
import type { LocalizedTemplateField } from '../records/legacy-tracking';
import type { PageRange, TrackingData } from '../records/tracking-record';
import { CadreEditeur, Liste } from './editor-fields';
import { PageRangeBlock } from './page-ranges';
import type { VerseRangeRow } from './verse-range';
import { VERSE_RANGE_TEXTS } from './verse-range-texts';
import { VerseRangeField } from './verset-range-field';

interface Props {
  fields: readonly LocalizedTemplateField[];
  /** What belongs to no field stays in it. */
  values: TrackingData;
  /**
   * Gets the complete next record, not just the changed key.
   */
  onChange: (values: TrackingData) => void;
  readOnly?: boolean;
}

/** The form that the office has drawn for a subject: records written in it are changed in it. */
export function TemplateTrackingForm({ fields, values, onChange, readOnly }: Props) {
  return (
    <CadreEditeur readOnly={readOnly}>
      <div className={`${carte} flex flex-col gap-4 p-3`}>
        {fields.map((field, rang) => {
          // The list of passages has a title of its own.
          if (field.type === 'section_header' && fields[rang + 1]?.type === 'verset_range') return null;
          return (
            <ChampDuModele
              key={field.id}
              field={field}
              valeur={values[field.id]}
              changer={(valeur) => onChange({ ...values, [field.id]: valeur })}
            />
          );
        })}
      </div>
    </CadreEditeur>
  );
}

interface ChampProps {
  field: LocalizedTemplateField;
  valeur: unknown;
  changer: (valeur: unknown) => void;
}

/**
 * Takes one object or an array of them: `flat` makes a single list of either, and the filter drops
 * null, undefined and plain text. A field not yet filled in thus gives []. The members of T are
 * not checked.
 */
const objets = <T extends object>(valeur: unknown): T[] =>
  [valeur].flat().filter((un): un is T => typeof un === 'object' && un !== null);

interface DecimalProps {
  libelle: string;
  valeur: string | number;
  /** A number; what is none stays as it was typed. */
  changer: (valeur: string | number) => void;
}

function ChampDecimal({ libelle, valeur, changer }: DecimalProps) {
  // The last text typed here. It is shown only while it still reads as the current value; when the
  // parent sets another value, that one is shown instead.
  const [tape, setTape] = useState('');
  // The empty text is tested first because Number('') is 0: clearing the field must hand on '' and
  // not a zero. "1.50" is handed on as 1.5.
  const lire = (texte: string) => (texte && Number.isFinite(Number(texte)) ? Number(texte) : texte);
  return (
    <Champ
      type="number"
      inputMode="decimal"
      libelle={libelle}
      enterKeyHint="next"
      value={lire(tape) === valeur ? tape : valeur} // "14." on the way to 14.5
      onChange={({ target: { value } }) => {
        setTape(value);
        changer(lire(value));
      }}
    />
  );
}

function ChampDuModele({ field, valeur, changer }: ChampProps) {
  const t = textPicker(VERSE_RANGE_TEXTS, useLangueAppli());
  const libelle = field.required ? `${field.label} *` : field.label;
  // A value of another type, such as undefined or a list, becomes '' for the select and number
  // fields. A stored 0 is kept.
  const simple = typeof valeur === 'string' || typeof valeur === 'number' ? valeur : '';
  switch (field.type) {
    case 'section_header':
      return (
        <h3 className="border-t border-line pt-3 text-sm font-semibold first:border-0 first:pt-0">{field.label}</h3>
      );
    // A choice that is taken back is stored as '', never as null or undefined.
    case 'select':
      return (
        <Liste
          libelle={libelle}
          aucune={t.select}
          options={(field.options ?? []).map(({ value, label }) => ({ valeur: value, texte: label }))}
          nommer={() => '—'}
          valeur={simple}
          changer={(choisie) => changer(choisie ?? '')}
        />
      );
    case 'number':
      return <ChampDecimal libelle={libelle} valeur={simple} changer={changer} />;
    case 'checkbox':
      return (
        <CaseACocher libelle={field.label} checked={Boolean(valeur)} onChange={(e) => changer(e.target.checked)} />
      );
    case 'page_range':
      return (
        <PageRangeBlock
          titre={libelle}
          mots={{ debut: t.from, fin: t.to, ajouter: t.addRange, retirer: t.remove }}
          pages={objets<PageRange>(valeur)}
          changer={changer}
        />
      );
    case 'verset_range':
      return <VerseRangeField field={field} rows={objets<VerseRangeRow>(valeur)} onChange={changer} />;
    // A type without a case draws nothing, and its value stays in the record.
    default:
      return null;
  }
}
