/*
 * Holds the words of the rating card and of its detail dialog in four languages. The French
 * objects give the types for the other three, so a key that is missing from a translation doesn't
 * compile. Texts with figures in them are functions, which lets each language order and inflect
 * them in its own way.
 */
import { ordinalFr, s } from '../../l10n/counts';
import type { LangueDonnees } from '../../l10n/langue';

const frRang = {
  titre: 'Ma note et ma place',
  aucunAvis: "Pas encore d'avis d'élève",
  nonClasse: 'Pas encore classé ce mois-ci',
  hommes: 'professeurs',
  femmes: 'professeures',
  score: 'score',
  comment: "Comment c'est calculé ?",
  // `note` arrives as text with its two decimals already set, and "avis" is the same in singular
  // and plural: "4.62/5 · 37 avis".
  etoiles: (note: string, n: number) => `${note}/5 · ${n} avis`,
  // The card puts `hommes` or `femmes` after this, so it has to end where that noun can follow:
  // "sur 14", then "professeurs".
  place: (place: number, total: number) => `${ordinalFr(place)} sur ${total}`,
  // `assiduite` is text because the card has already joined it to its maximum, as in "27.5/30".
  detail: (heures: number, assiduite: string) => `${heures} h ce mois · assiduité ${assiduite}`,
};
/**
 * Without `as const` above, the texts have the type `string`; with it, only the French words
 * themselves would fit.
 */
type TextesRang = typeof frRang;

const arRang: TextesRang = {
  titre: 'تقييمي وترتيبي',
  aucunAvis: 'لا توجد تقييمات بعد',
  nonClasse: 'غير مصنّف هذا الشهر',
  hommes: 'أستاذًا',
  femmes: 'أستاذة',
  score: 'النقاط',
  comment: 'كيف يُحسب؟',
  etoiles: (note, n) => `${note}/5 · ${n} تقييم`,
  place: (place, total) => `${place} من ${total}`,
  detail: (heures, assiduite) => `${heures} ساعة هذا الشهر · الانضباط ${assiduite}`,
};

/**
 * Both nouns are the same in English, but the two keys stay, as the card chooses between them for
 * each language.
 */
const enRang: TextesRang = {
  titre: 'My rating and rank',
  aucunAvis: 'No student review yet',
  nonClasse: 'Not ranked this month',
  hommes: 'teachers',
  femmes: 'teachers',
  score: 'score',
  comment: 'How is it calculated?',
  etoiles: (note, n) => `${note}/5 · ${n} reviews`,
  place: (place, total) => `${place} of ${total}`,
  detail: (heures, assiduite) => `${heures} h this month · attendance ${assiduite}`,
};

/**
 * The nouns are in the genitive plural because they follow the total: "2 из 14 преподавателей".
 */
const ruRang: TextesRang = {
  titre: 'Моя оценка и место',
  aucunAvis: 'Пока нет отзывов',
  nonClasse: 'Не в рейтинге в этом месяце',
  hommes: 'преподавателей',
  femmes: 'преподавателей',
  score: 'баллы',
  comment: 'Как это считается?',
  etoiles: (note, n) => `${note}/5 · ${n} отзывов`,
  place: (place, total) => `${place} из ${total}`,
  detail: (heures, assiduite) => `${heures} ч в этом месяце · дисциплина ${assiduite}`,
};

export const TEXTES_RANG_PROFESSEUR: Record<LangueDonnees, TextesRang> = {
  fr: frRang,
  ar: arRang,
  en: enRang,
  ru: ruRang,
};

/**
 * The keys from `punctuality` to `connection` are the names of the criteria, by which `Criteres`
 * finds its labels; they can't be renamed here alone.
 */
const frDetail = {
  titre: 'Le détail de mes notes',
  sousTitre: "Avis anonymes : ni nom d'élève, ni date de cours — seulement les étoiles.",
  moyennes: 'Moyenne par critère',
  punctuality: 'Ponctualité',
  pedagogy: 'Pédagogie',
  patience: 'Patience',
  connection: 'Connexion',
  aucun: 'Aucun avis pour le moment.',
  voir: 'Voir le détail',
  // Only the participle changes with the count: "1 avis reçu", "23 avis reçus".
  liste: (n: number) => `${n} avis reçu${s(n)}`,
  avis: (n: number) => `Avis ${n}`,
};
type TextesDetail = typeof frDetail;

const arDetail: TextesDetail = {
  titre: 'تفاصيل تقييماتي',
  sousTitre: 'آراء مجهولة الهوية: لا اسم الطالب ولا تاريخ الدرس — النجوم فقط.',
  moyennes: 'المعدل حسب المعيار',
  punctuality: 'الالتزام بالمواعيد',
  pedagogy: 'التعليم',
  patience: 'الصبر',
  connection: 'الاتصال',
  aucun: 'لا توجد تقييمات بعد.',
  voir: 'عرض التفاصيل',
  liste: (n) => `${n} تقييم`,
  avis: (n) => `التقييم ${n}`,
};

const enDetail: TextesDetail = {
  titre: 'My ratings in detail',
  sousTitre: 'Anonymous reviews: no student name, no lesson date — stars only.',
  moyennes: 'Average per criterion',
  punctuality: 'Punctuality',
  pedagogy: 'Teaching',
  patience: 'Patience',
  connection: 'Connection',
  aucun: 'No review yet.',
  voir: 'See details',
  liste: (n) => `${n} review${s(n)} received`,
  avis: (n) => `Review ${n}`,
};

const ruDetail: TextesDetail = {
  titre: 'Мои оценки подробно',
  sousTitre: 'Анонимные отзывы: без имени ученика и даты урока — только звёзды.',
  moyennes: 'Средняя по критериям',
  punctuality: 'Пунктуальность',
  pedagogy: 'Преподавание',
  patience: 'Терпение',
  connection: 'Связь',
  aucun: 'Отзывов пока нет.',
  voir: 'Подробнее',
  // With the count after a colon, the Russian noun needs no form of its own for 1, 2 or 5.
  liste: (n) => `Получено отзывов: ${n}`,
  avis: (n) => `Отзыв ${n}`,
};

export const TEXTES_DETAIL_NOTES: Record<LangueDonnees, TextesDetail> = {
  fr: frDetail,
  ar: arDetail,
  en: enDetail,
  ru: ruDetail,
};
