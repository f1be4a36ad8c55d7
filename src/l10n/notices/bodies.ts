/*
 * Turns the stored French body of a notice into the reader's language by trying a chain of
 * translators until one recognises it. Each translator returns null for a text that is not its
 * own, and the next one then gets the same tidied text. Most of them match the body as a whole
 * against rules whose first column is the French pattern and whose other columns follow the order
 * of LANGUES_APPLI. Schedule changes are translated sentence by sentence instead, and come last
 * because they accept a text of which they know only a part. A body that nobody recognises is
 * returned as it was stored.
 */
import { LANGUES_APPLI } from '../langue';
import { AVERTISSEMENT_ABSENCES } from './absence-warning';
import { MOTIFS_CORPS } from './body-rules';
import { LECON, MOTS_DU_CORPS, traduireHoraires } from './body-words';
import { translate, translateWithin, type LangueTraduite, type Rule, type Treatments } from './forms';
import { traduireLibelle } from './phrases';
import { estLangueTraduite, traduireMatiere, traduireMotsDate } from './vocabulary';

/**
 * The alternatives between ⟨ and ⟩ correspond by position in all columns: a page range, a single
 * page, or nothing. "Fiche 12 (pages 3 à 5) — 1 fichier de votre professeur" gives "Fiche 12
 * (pages 3 to 5) — 1 file from your teacher". A label alone matches too, since everything after it
 * is optional.
 */
const ENVOI: Rule = [
  '{libelle:lines}⟨ (pages {a:number} à {b:number})| (page {a:number})|⟩⟨ — {n:number} fichier⟨s⟩ de votre professeur⟩',
  '{libelle}⟨ (pages {a} to {b})| (page {a})|⟩⟨ — {n} [file|files] from your teacher⟩',
  '{libelle}⟨ (الصفحات {a} إلى {b})| (صفحة {a})|⟩⟨ — {n} ملف من أستاذك⟩',
  '{libelle}⟨ (стр. {a}–{b})| (стр. {a})|⟩⟨ — файлов от преподавателя: {n}⟩',
  '{libelle}⟨ (páginas {a} a {b})| (página {a})|⟩⟨ — {n} [archivo|archivos] de tu profesor⟩',
];

/** The body of a homework or exam that was given: its title, the pages to do, and how many files come with it. */
function traduireCorpsDevoir(corps: string, lang: LangueTraduite): string | null {
  return translate([ENVOI], corps, lang, MOTS_DU_CORPS);
}

/** Notices that only teachers receive: the app speaks Arabic to them. */
const CORPS_ARABES_PROFESSEUR: readonly Rule[] = [
  [
    'Un nouvel élève rejoint vos cours⟨ ⟩:⟨ ⟩{nom}⟨.⟩⟨ ⟩Acceptez son invitation Zoom avant le 1er cours⟨.⟩',
    '',
    'طالب جديد ينضم إلى دروسك: {nom}. اقبل دعوته على Zoom قبل الدرس الأول.',
  ],
  [
    'Le bureau a modifié le statut de ton cours ({cours}) vers "{statut}".{suite:any}',
    '',
    'قام المكتب بتغيير حالة درسك ({cours}) إلى "{statut}". لن يُحتسب المبلغ في راتبك بعد الآن. إذا كان لديك سؤال، تواصل مع الدعم.',
  ],
  [
    'يمكنك الآن تأكيد حصة {cours} خلال 48 ساعة.⟨ ⟩—⟨ ⟩Vous pouvez confirmer le cours {suite:any}',
    '',
    'يمكنك الآن تأكيد حصة {cours} خلال 48 ساعة.',
  ],
];

/** What the site calls the state of a lesson: the word that the office sees, or the stored one. */
const ETATS_DU_COURS = [
  ['effectué', 'done', 'منجزة'],
  ['programmé', 'scheduled', 'مبرمجة'],
  ['reporté', 'reported', 'مؤجَّلة'],
  ['annulé', 'cancelled', 'ملغاة'],
  ['absence justifiée', 'absent_justified', 'غياب مبرَّر'],
  ['absence non justifiée', 'absent_unjustified', 'غياب غير مبرَّر'],
  ['problème plateforme', 'platform_issue', 'مشكلة في المنصة'],
];

/**
 * The keys are the names of placeholders in the rules for teachers, so renaming one there means
 * renaming it here. Every part of a lesson goes through both the subject and the date translation,
 * so their order in the text doesn't matter.
 */
const MOTS_POUR_PROFESSEUR: Treatments = {
  // "Coran, lundi 3 mars à 17h00"
  cours: (cours, lang) =>
    cours
      .split(', ')
      .map((partie) => traduireMotsDate(traduireMatiere(partie, lang), lang))
      .join('، '),
  // The row is found by any of its words, and its last entry is the Arabic one: "annulé" and
  // "cancelled" both give "ملغاة". An unknown state is kept as written.
  statut: (statut) => ETATS_DU_COURS.find((etat) => etat.includes(statut.trim().toLowerCase()))?.at(-1) ?? statut,
};

/** The warning, or the beginning of it that was stored; a paragraph that was cut comes out whole. */
function traduireAvertissementAbsences(corps: string, lang: LangueTraduite): string | null {
  const paragraphes = AVERTISSEMENT_ABSENCES.map(([fr]) => fr!);
  const francais = paragraphes.join('\n\n');
  // The text must contain the first paragraph whole and be a beginning of the full warning. The
  // first condition refuses a mere "Nous", the second a warning with something added.
  if (!corps.startsWith(paragraphes[0]!) || !francais.startsWith(corps)) return null;
  // A paragraph is kept if the text reaches beyond its start. After exactly two paragraphs the
  // third would start two characters further on, behind the blank line, so it is left out; one
  // character of it would bring it in whole.
  return AVERTISSEMENT_ABSENCES.filter(([fr]) => corps.length > francais.indexOf(fr!))
    .map((paragraphe) => paragraphe[LANGUES_APPLI.indexOf(lang)])
    .join('\n\n');
}

/** The sentences of a schedule change, which the office sends in many combinations. */
export const FRAGMENTS_HORAIRE: readonly Rule[] = [
  [
    'Ancien horaire : {ancien}. Nouvel horaire : {nouveau}.',
    'Old schedule: {ancien}. New schedule: {nouveau}.',
    'الموعد القديم: {ancien}. الموعد الجديد: {nouveau}.',
    'Прежнее время: {ancien}. Новое время: {nouveau}.',
    'Horario anterior: {ancien}. Nuevo horario: {nouveau}.',
  ],
  [
    'À partir du {jour:number}⟨er⟩ {mois:word} {annee:number}.',
    'From {jour} {mois} {annee}.',
    'ابتداءً من {jour} {mois} {annee}.',
    'С {jour} {mois} {annee}.',
    'A partir del {jour} {mois} de {annee}.',
  ],
  [
    "{n:number} cours ont été replacés sur tes nouveaux créneaux. Aucun cours n'a été perdu.",
    '{n} [lesson|lessons] moved to your new slots. No lesson was lost.',
    'نُقل {n} درسًا إلى مواعيدك الجديدة. لم يُفقد أي درس.',
    'Перенесено уроков на новое время: {n}. Ни один урок не потерян.',
    '{n} [clase se ha trasladado|clases se han trasladado] a tus nuevos horarios. No se ha perdido ninguna clase.',
  ],
  [
    "1 cours prévu dans les 24 prochaines heures reste à l'ancien horaire (délai de 24 h).",
    '1 lesson planned in the next 24 hours stays at the old time (24-hour notice).',
    'درس واحد مبرمج خلال الـ24 ساعة القادمة يبقى في موعده القديم (مهلة 24 ساعة).',
    '1 урок в ближайшие 24 часа остаётся в прежнее время (срок 24 ч).',
    '1 clase prevista en las próximas 24 horas se mantiene en el horario anterior (plazo de 24 h).',
  ],
  [
    "{n:number} cours prévus dans les 24 prochaines heures restent à l'ancien horaire (délai de 24 h).",
    '{n} lessons planned in the next 24 hours stay at the old time (24-hour notice).',
    '{n} دروس مبرمجة خلال الـ24 ساعة القادمة تبقى في موعدها القديم (مهلة 24 ساعة).',
    'Уроков в ближайшие 24 часа, оставшихся в прежнее время: {n} (срок 24 ч).',
    '{n} clases previstas en las próximas 24 horas se mantienen en el horario anterior (plazo de 24 h).',
  ],
  [
    "Ta session n'avait pas encore commencé ni été réglée : elle est refaite sur 4 semaines à ton nouveau rythme, soit {n:number} cours⟨, au tarif de {prix:word} € pour la session⟩.",
    'Your session had not started or been paid yet: it is rebuilt over 4 weeks at your new pace, i.e. {n} lessons⟨, at a price of €{prix} for the session⟩.',
    'لم تكن جلستك قد بدأت ولا سُدّدت بعد: أُعيد بناؤها على 4 أسابيع بإيقاعك الجديد، أي {n} درسًا⟨، بسعر {prix} € للجلسة⟩.',
    'Ваша сессия ещё не началась и не была оплачена: она пересоздана на 4 недели в новом ритме — уроков: {n}⟨, стоимость {prix} € за сессию⟩.',
    'Tu sesión aún no había empezado ni se había pagado: se rehace en 4 semanas a tu nuevo ritmo, es decir {n} clases⟨, con una tarifa de {prix} € por la sesión⟩.',
  ],
];

function traduireFragmentsHoraire(corps: string, lang: LangueTraduite): string | null {
  // Has to run before the fragments: the lookahead needs "Ancien horaire" still in French, and the
  // first fragment replaces it.
  let traduit = corps.replace(
    /^(Langue arabe|Coran|Tajw[iî]d|Cours) — (?=Ancien horaire)/i,
    (_, matiere: string) => `${LECON(matiere, lang)} — `,
  );
  // Each fragment works on the result of those before it, and null means it was not found.
  // Sentences that match none stay French among the translated ones.
  for (const fragment of FRAGMENTS_HORAIRE) traduit = translateWithin(fragment, traduit, lang) ?? traduit;
  // Null for an unchanged text lets the caller return the stored body. Day and month names are
  // translated only once something else was recognised; otherwise an unknown message with "lundi"
  // in it would come out half translated.
  return traduit === corps ? null : traduireMotsDate(traduit, lang);
}

/** The stored French body of a notice in the reader's language, or as stored; null when there is none. */
export function traduireCorpsNotification(
  corps: string | null | undefined,
  lang: string,
  titre: string | null | undefined,
): string | null {
  // French and unknown languages get the body untouched, outer spaces included. An empty string
  // stays empty, and undefined becomes null.
  if (!corps || !estLangueTraduite(lang)) return corps ?? null;
  // Only spaces are collapsed, not line breaks: a teacher's remark may have several lines, and the
  // paragraphs of the absence warning are recognised by their blank lines.
  const texte = corps.trim().replace(/ {2,}/g, ' ');
  const titreExact = titre?.trim();
  const envoi = titreExact === 'Nouveau devoir' || titreExact === 'Nouvel examen';
  // The order matters. The homework rule comes first because its label is free text that may look
  // like another notice, and the title already tells what it is. The Arabic rules for teachers are
  // skipped for other languages, where their columns are empty or absent; they see line breaks as
  // spaces. Since ?? passes on only null or undefined, a translator must not return an empty
  // string for a text it doesn't know.
  const traduit =
    (envoi ? traduireCorpsDevoir(texte, lang) : null) ??
    (lang === 'ar'
      ? translate(CORPS_ARABES_PROFESSEUR, texte.replace(/\s+/g, ' '), lang, MOTS_POUR_PROFESSEUR)
      : null) ??
    traduireHoraires(texte, lang) ??
    translate(MOTIFS_CORPS, texte, lang, MOTS_DU_CORPS) ??
    traduireAvertissementAbsences(texte, lang) ??
    (titreExact === '📝 Nouveau test à faire' ? traduireLibelle(texte, lang) : null) ??
    traduireFragmentsHoraire(texte, lang);
  // Gives back the original body, not the tidied copy used for matching.
  if (!traduit) return corps;
  // Subjects are small inside a Russian or Spanish sentence, not at its beginning.
  return /^\p{Lu}/u.test(texte) ? traduit.charAt(0).toUpperCase() + traduit.slice(1) : traduit;
}
