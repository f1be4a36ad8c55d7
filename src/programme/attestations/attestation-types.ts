import { textPicker, type FiveLangLabel } from '../../l10n/langue';

/** The certificates of the centre. */
const ATTESTATION_TYPES: Record<string, FiveLangLabel | undefined> = {
  scolarite: {
    fr: 'Attestation de scolarité',
    ar: 'إفادة',
    en: 'Certificate of enrolment',
    ru: 'Справка о зачислении',
    es: 'Certificado de escolaridad',
  },
  etudes: {
    fr: "Attestation d'études",
    ar: 'شهادة دراسة',
    en: 'Certificate of studies',
    ru: 'Справка об обучении',
    es: 'Certificado de estudios',
  },
  suivi_formation: {
    fr: 'Attestation de suivi de formation',
    ar: 'إفادة',
    en: 'Certificate of attendance',
    ru: 'Справка о посещении занятий',
    es: 'Certificado de asistencia',
  },
  niveau: {
    fr: 'Attestation de niveau',
    ar: 'شهادة المستوى',
    en: 'Certificate of level',
    ru: 'Справка об уровне',
    es: 'Certificado de nivel',
  },
  langue_arabe: {
    fr: 'Attestation de langue arabe',
    ar: 'شهادة دراسة — اللغة العربية',
    en: 'Certificate of Arabic studies',
    ru: 'Справка об изучении арабского языка',
    es: 'Certificado de lengua árabe',
  },
  coran: {
    fr: "Attestation d'études du Coran",
    ar: 'شهادة دراسة — القرآن الكريم',
    en: 'Certificate of Quran studies',
    ru: 'Справка об изучении Корана',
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
  return libelles ? textPicker(libelles, lang) : type;
}
