import { textPicker, type Langue } from '../../l10n/langue';

/** The certificates of the centre, which has Russian readers read their English names. */
const ATTESTATION_TYPES: Record<string, Record<Exclude<Langue, 'ru'>, string> | undefined> = {
  scolarite: {
    fr: 'Attestation de scolarité',
    ar: 'إفادة',
    en: 'Certificate of enrolment',
    es: 'Certificado de escolaridad',
  },
  etudes: {
    fr: "Attestation d'études",
    ar: 'شهادة دراسة',
    en: 'Certificate of studies',
    es: 'Certificado de estudios',
  },
  suivi_formation: {
    fr: 'Attestation de suivi de formation',
    ar: 'إفادة',
    en: 'Certificate of attendance',
    es: 'Certificado de asistencia',
  },
  niveau: { fr: 'Attestation de niveau', ar: 'شهادة المستوى', en: 'Certificate of level', es: 'Certificado de nivel' },
  langue_arabe: {
    fr: 'Attestation de langue arabe',
    ar: 'شهادة دراسة — اللغة العربية',
    en: 'Certificate of Arabic studies',
    es: 'Certificado de lengua árabe',
  },
  coran: {
    fr: "Attestation d'études du Coran",
    ar: 'شهادة دراسة — القرآن الكريم',
    en: 'Certificate of Quran studies',
    es: 'Certificado de estudios del Corán',
  },
};

/** Those that students may ask for; the others were issued once and stay readable. */
export const TYPES_DEMANDABLES = ['etudes', 'niveau'] as const;
export type TypeDemandable = (typeof TYPES_DEMANDABLES)[number];

/** The languages in which a certificate can be written. */
export const ATTESTATION_LANGUAGES = ['fr', 'ar', 'en'] as const;
export type AttestationLanguage = (typeof ATTESTATION_LANGUAGES)[number];

export function attestationTypeLabel(type: string, lang: string): string {
  const libelles = ATTESTATION_TYPES[type];
  return libelles ? textPicker(libelles, lang === 'ru' ? 'en' : lang) : type;
}
