/*
 * Turns the writes of an offline sync that did not get through into alerts for the user, in the
 * chosen language. The writes are split by status into refused and still waiting, and each group
 * that is not empty becomes one alert. Its message counts the writes by kind, and the texts found
 * in their bodies go along separately so that they can be copied.
 */
import { parseJson } from '../../core/offline/pending-changes';
import type { OfflineSyncDetail } from '../../core/offline/replay';
import type { Langue } from '../../l10n/langue';

type Sorte = 'devoir' | 'suivi' | 'message' | 'profil' | 'autre';

/**
 * Several tables may share one kind and are then counted together; a table without an entry is
 * reported as 'autre'.
 */
const SORTES: Readonly<Record<string, Sorte | undefined>> = {
  book_homeworks: 'devoir',
  book_homework_submissions: 'devoir',
  daily_tracking: 'suivi',
  course_student_absences: 'suivi',
  support_threads: 'message',
  support_messages: 'message',
  profiles: 'profil',
};

/**
 * Holds a label for each kind, and for both outcomes a title and the lines that open and close the
 * message.
 */
type Textes = Record<Sorte, string> & Record<'refuse' | 'attend', { titre: string; debut: string; fin: string }>;

const TEXTES: Record<Langue, Textes> = {
  fr: {
    refuse: {
      titre: 'Non enregistré',
      debut: "Ce que vous avez écrit sans connexion n'a pas pu être enregistré\u00a0:",
      fin: 'Vérifiez, puis recommencez si besoin.',
    },
    attend: {
      titre: 'Pas encore envoyé',
      debut: "Ce que vous avez écrit n'a pas encore pu être envoyé\u00a0:",
      fin: "L'application continue d'essayer. Gardez-la ouverte quelques minutes avec une bonne connexion.",
    },
    devoir: 'Devoir',
    suivi: 'Suivi de cours',
    message: 'Message',
    profil: 'Profil',
    autre: 'Modification',
  },
  en: {
    refuse: {
      titre: 'Not saved',
      debut: 'What you wrote without a connection could not be saved:',
      fin: 'Please check, and do it again if needed.',
    },
    attend: {
      titre: 'Not sent yet',
      debut: 'What you wrote could not be sent yet:',
      fin: 'The app keeps trying. Please keep it open for a few minutes with a good connection.',
    },
    devoir: 'Homework',
    suivi: 'Class report',
    message: 'Message',
    profil: 'Profile',
    autre: 'Change',
  },
  ar: {
    refuse: {
      titre: 'لم يُحفظ',
      debut: 'تعذّر حفظ ما كتبته دون اتصال:',
      fin: 'يُرجى التحقق وإعادة المحاولة عند الحاجة.',
    },
    attend: {
      titre: 'لم يُرسل بعد',
      debut: 'تعذّر حتى الآن إرسال ما كتبته:',
      fin: 'يواصل التطبيق المحاولة. يُرجى إبقاؤه مفتوحًا بضع دقائق مع اتصال جيد.',
    },
    devoir: 'واجب',
    suivi: 'متابعة الحصة',
    message: 'رسالة',
    profil: 'الملف الشخصي',
    autre: 'تعديل',
  },
  ru: {
    refuse: {
      titre: 'Не сохранено',
      debut: 'Не удалось сохранить то, что вы написали без связи:',
      fin: 'Проверьте и при необходимости повторите.',
    },
    attend: {
      titre: 'Ещё не отправлено',
      debut: 'То, что вы написали, пока не удалось отправить:',
      fin: 'Приложение продолжает попытки. Оставьте его открытым на несколько минут при хорошей связи.',
    },
    devoir: 'Домашнее задание',
    suivi: 'Отчёт об уроке',
    message: 'Сообщение',
    profil: 'Профиль',
    autre: 'Изменение',
  },
  es: {
    refuse: {
      titre: 'No guardado',
      debut: 'Lo que escribiste sin conexión no se ha podido guardar:',
      fin: 'Compruébalo y repítelo si hace falta.',
    },
    attend: {
      titre: 'Aún no enviado',
      debut: 'Lo que escribiste aún no se ha podido enviar:',
      fin: 'La aplicación sigue intentándolo. Déjala abierta unos minutos con buena conexión.',
    },
    devoir: 'Deberes',
    suivi: 'Seguimiento de clase',
    message: 'Mensaje',
    profil: 'Perfil',
    autre: 'Cambio',
  },
};

/** What to tell the user of writes that waited for the network: those that were refused, and those that still wait. */
export function alertesNonEnregistre(unsaved: OfflineSyncDetail['unsaved'], langue: Langue) {
  const t = TEXTES[langue];
  // Every status other than 'pending' counts as refused, so no write drops out. Refused ones come
  // first and are therefore shown first.
  const groupes = [
    { textes: t.refuse, ecritures: unsaved.filter(({ status }) => status !== 'pending') },
    { textes: t.attend, ecritures: unsaved.filter(({ status }) => status === 'pending') },
  ];
  // Without this filter, a sync with nothing refused would still produce an alert with an empty
  // list.
  return groupes
    .filter(({ ecritures }) => ecritures.length > 0)
    .map(({ textes: { titre, debut, fin }, ecritures }) => {
      // One entry for each write, repeats included, because they are counted below.
      const sortes = ecritures.map(({ table }) => SORTES[table] ?? 'autre');
      // The Set keeps the order of first appearance. Writes to book_homeworks, support_messages
      // and book_homework_submissions give devoir, message, devoir, and so two lines in English:
      // "• Homework × 2" and "• Message".
      const lignes = [...new Set(sortes)].map((sorte) => {
        const nombre = sortes.filter((autre) => autre === sorte).length;
        return `• ${t[sorte]}${nombre > 1 ? ` × ${nombre}` : ''}`;
      });
      // The body is JSON text; one write can yield several texts or none.
      const ecrits = ecritures.flatMap(({ body }) => phrases(parseJson(body)));
      // The line breaks matter: the dialog shows the message with whitespace-pre-line, which keeps
      // them.
      return { title: titre, message: [debut, ...lignes, fin].join('\n'), ecrits };
    });
}

/** The texts in a write that somebody has worded: all of several words, unlike ids, times and codes. */
function phrases(value: unknown): string[] {
  // Asks for whitespace between two visible characters: " Well done " gives "Well done", while
  // "s1" or " ok " gives nothing.
  if (typeof value === 'string') return /\S\s+\S/.test(value) ? [value.trim()] : [];
  // Searches arrays and nested objects to any depth, by their values and not their keys. Null
  // needs its own test because its typeof is 'object' too, and Object.values would throw on it;
  // numbers and booleans give nothing.
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(phrases) : [];
}
