/*
 * Holds the French bodies of homework, exam, correction and textbook notices as rules, each French
 * form followed by its renderings in the order of LANGUES_APPLI. `translate` tries such rules from
 * first to last and stops at the first form that takes the whole text, so a broad form placed
 * early would hide a narrower one behind it. Slots and optional parts carry what varies: "Note :
 * 15.5. Bravo" gives note "15.5", as a word slot runs to the last full stop that still fits, and
 * remarque " Bravo" with its leading space. Most rules are written out; the planned-exam ones are
 * built from the messages themselves.
 */
import { messageExamenPrevu } from '../exams';
import { LANGUES_APPLI } from '../langue';
import type { Rule } from './forms';

/**
 * Builds a rule by calling the message builder once per language and keeping the bodies. Passing
 * '{libelle}' as the label puts a slot where a real label would stand, so the French body becomes
 * a form and the others its renderings, and a change of wording in messageExamenPrevu reaches this
 * rule too. The map must run over LANGUES_APPLI in its own order: `translate` reads entry 0 as the
 * French form and picks the rendering by the language's index in that same list. Since a plain
 * slot needs at least one character, the '{libelle}' rule cannot take a text with nothing at the
 * label's place.
 */
const examenPrevu = (libelle: string): Rule => LANGUES_APPLI.map((lang) => messageExamenPrevu(libelle, lang).corps);

/** Homework, exams, tests, corrections, textbooks and class boards. */
export const CORPS_DEVOIRS: readonly Rule[] = [
  [
    'Ton professeur a bien reçu tous tes fichiers.',
    'Your teacher has received all your files.',
    'استلم أستاذك جميع ملفاتك.',
    'Преподаватель получил все ваши файлы.',
    'Tu profesor ha recibido todos tus archivos.',
  ],
  [
    "Ton professeur n'a pas reçu tous tes fichiers — renvoie les fichiers manquants.",
    'Your teacher has not received all your files — send the missing ones again.',
    'لم يستلم أستاذك جميع ملفاتك — أعد إرسال الملفات الناقصة.',
    'Преподаватель получил не все ваши файлы — отправьте недостающие ещё раз.',
    'Tu profesor no ha recibido todos tus archivos — vuelve a enviar los que faltan.',
  ],
  [
    'Note : {note:word}.{remarque:any}',
    'Score: {note}.{remarque}',
    'العلامة: {note}.{remarque}',
    'Оценка: {note}.{remarque}',
    'Nota: {note}.{remarque}',
  ],
  [
    'Votre professeur vous a attribué : {titres:lines}',
    'Your teacher assigned you: {titres}',
    'أسند إليك أستاذك: {titres}',
    'Преподаватель назначил вам: {titres}',
    'Tu profesor te ha asignado: {titres}',
  ],
  [
    'Le sujet « {titre} » ({detail}) vous attend dans ⟨vos manuels|« Mes examens »⟩ : préparez-le pour votre prochain cours.',
    'The paper “{titre:libelle}” ({detail:libelle}) is waiting in “My exams”: prepare it for your next lesson.',
    'الموضوع «{titre:libelle}» ({detail:libelle}) بانتظارك في «امتحاناتي»: حضّره لدرسك القادم.',
    'Задание «{titre:libelle}» ({detail:libelle}) ждёт вас в «Моих экзаменах»: подготовьте его к следующему уроку.',
    'El examen «{titre:libelle}» ({detail:libelle}) te espera en «Mis exámenes»: prepáralo para tu próxima clase.',
  ],
  [
    'Préparez votre examen pour le prochain cours ({libelle}).',
    'Prepare your exam for the next lesson ({libelle}).',
    'حضّر امتحانك للدرس القادم ({libelle}).',
    'Подготовьте экзамен к следующему уроку ({libelle}).',
    'Prepara tu examen para la próxima clase ({libelle}).',
  ],
  [
    '{libelle} — télécharge le sujet, puis rends ta copie.',
    '{libelle} — download the paper, then hand in your copy.',
    '{libelle} — حمّل الموضوع ثم سلّم نسختك.',
    '{libelle} — скачайте задание, затем сдайте работу.',
    '{libelle} — descarga el enunciado y después entrega tu copia.',
  ],
  [
    '{professeur} a corrigé votre travail ({n:number} page⟨s⟩). Ouvrez-le pour voir les annotations.',
    '{professeur} has corrected your work ({n} [page|pages]). Open it to see the annotations.',
    'صحّح {professeur} عملك ({n} صفحة). افتحه لرؤية الملاحظات.',
    '{professeur} проверил(а) вашу работу ({n} стр.). Откройте, чтобы увидеть пометки.',
    '{professeur} ha corregido tu trabajo ({n} [página|páginas]). Ábrelo para ver las anotaciones.',
  ],
  [
    "{n:number} mot⟨s⟩ noté⟨s⟩ par votre professeur. Vous pouvez le consulter et l'imprimer.",
    '{n} [word|words] written down by your teacher. You can view and print it.',
    '{n} كلمة دوّنها أستاذك. يمكنك الاطلاع عليها وطباعتها.',
    'Слов, записанных преподавателем: {n}. Вы можете просмотреть и распечатать доску.',
    '{n} [palabra anotada|palabras anotadas] por tu profesor. Puedes consultarla e imprimirla.',
  ],
  [
    '⟨{matiere} — ⟩{n:number} page⟨s⟩ à consulter.',
    '⟨{matiere} — ⟩{n} [page|pages] to view.',
    '⟨{matiere} — ⟩{n} صفحة للاطلاع.',
    '⟨{matiere} — ⟩страниц для просмотра: {n}.',
    '⟨{matiere} — ⟩{n} [página|páginas] para consultar.',
  ],
  [
    'Votre professeur vous a attribué de nouveaux manuels.',
    'Your teacher has assigned you new textbooks.',
    'أسند إليك أستاذك كتبًا جديدة.',
    'Преподаватель назначил вам новые учебники.',
    'Tu profesor te ha asignado nuevos manuales.',
  ],
  examenPrevu('{libelle}'),
  examenPrevu(''),
  [
    '{libelle} — à rendre avant le {date}',
    '{libelle} — to hand in before {date}',
    '{libelle} — يُسلَّم قبل {date}',
    '{libelle} — сдать до {date}',
    '{libelle} — entregar antes del {date}',
  ],
  [
    'Note obtenue : {note:word}/20.',
    'Score obtained: {note}/20.',
    'العلامة المحصَّلة: {note}/20.',
    'Полученная оценка: {note}/20.',
    'Nota obtenida: {note}/20.',
  ],
];
