import type { Row } from '../../core/client/database';
import type { Langue } from '../../l10n/langue';

export interface TemplateOption extends Record<Langue, string> {
  id: string;
}

export interface TrackingTemplateField {
  /** The key of its value in a tracking's data. */
  id: string;
  type: string;
  label: Record<Langue, string>;
  required: boolean;
  options?: TemplateOption[];
  min?: number;
  max?: number;
}

/** The fields that the office lets teachers fill in after a lesson of some subject. */
export interface TrackingTemplate {
  id: string;
  name: Record<Langue, string>;
  /** A regular expression for the subjects it serves. */
  subjectMatch: string;
  fields: TrackingTemplateField[];
  isActive: boolean;
  isDefault: boolean;
  displayOrder: number;
}

export type TemplateRow = Omit<Row<'tracking_templates'>, 'created_at' | 'updated_at'>;

type Stocke = Record<string, unknown>;
const texte = (valeur: unknown) => (valeur === null || valeur === undefined ? '' : String(valeur));

/** French, English and Arabic fall back on the common text; the languages that came later have their own or none. */
function libelles(lire: (langue: Langue) => unknown, commun: unknown): Record<Langue, string> {
  const [fr, en, ar] = (['fr', 'en', 'ar'] as const).map((langue) => texte(lire(langue) || commun));
  return { fr: fr!, en: en!, ar: ar!, ru: texte(lire('ru')), es: texte(lire('es')) };
}

function lireOption(option: unknown, rang: number): TemplateOption {
  if (typeof option !== 'object' || option === null) {
    const mot = texte(option);
    return { id: `opt_${rang}`, fr: mot, en: mot, ar: mot, ru: mot, es: '' };
  }
  const lue = option as Stocke;
  return { id: texte(lue.id) || `opt_${rang}`, ...libelles((langue) => lue[langue], lue.label) };
}

function lireChamp(champ: Stocke): TrackingTemplateField {
  const nombre = (valeur: unknown) => (typeof valeur === 'number' ? valeur : undefined);
  return {
    id: texte(champ.id),
    type: texte(champ.type),
    label: libelles((langue) => champ[`label_${langue}`], champ.label),
    required: champ.required === true,
    ...(Array.isArray(champ.options) && { options: champ.options.map(lireOption) }),
    min: nombre(champ.min),
    max: nombre(champ.max),
  };
}

export function mapTemplate(row: TemplateRow): TrackingTemplate {
  const champs = Array.isArray(row.fields) ? (row.fields as unknown[]) : [];
  return {
    id: row.id,
    name: libelles((langue) => row[`name_${langue}`], row.name),
    subjectMatch: row.subject_match ?? '',
    fields: champs.filter((champ) => typeof champ === 'object' && champ !== null).map((c) => lireChamp(c as Stocke)),
    isActive: row.is_active === true,
    isDefault: row.is_default === true,
    displayOrder: row.display_order ?? 100,
  };
}

/** The labels of the required fields without a value, in their order. */
export function missingRequiredFields(
  fields: readonly TrackingTemplateField[],
  data: Record<string, unknown>,
  lang: Langue = 'ar',
): string[] {
  const vide = (valeur: unknown) =>
    valeur === undefined || valeur === null || valeur === '' || (Array.isArray(valeur) && valeur.length === 0);
  return fields
    .filter(({ id, required }) => required && vide(data[id]))
    .map(({ label }) => label[lang] || label.fr || label.ar || label.en);
}
