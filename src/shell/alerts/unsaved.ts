import type { OfflineSyncDetail } from '../../core/offline/replay';
import type { Langue } from '../../l10n/langue';

type Sorte = 'devoir' | 'suivi' | 'message' | 'profil' | 'autre';

const SORTES: Readonly<Record<string, Sorte | undefined>> = {
  book_homeworks: 'devoir',
  book_homework_submissions: 'devoir',
  daily_tracking: 'suivi',
  course_student_absences: 'suivi',
  support_threads: 'message',
  support_messages: 'message',
  profiles: 'profil',
};

interface Textes extends Record<Sorte, string> {
  titre: string;
  debut: string;
  fin: string;
}

const TEXTES: Record<Langue, Textes> = {
  fr: {
    titre: 'Non enregistré',
    debut: "Ce que vous avez écrit sans connexion n'a pas pu être enregistré :",
    fin: 'Vérifiez, puis recommencez si besoin.',
    devoir: 'Devoir',
    suivi: 'Suivi de cours',
    message: 'Message',
    profil: 'Profil',
    autre: 'Modification',
  },
  en: {
    titre: 'Not saved',
    debut: 'What you wrote without a connection could not be saved:',
    fin: 'Please check, and do it again if needed.',
    devoir: 'Homework',
    suivi: 'Class report',
    message: 'Message',
    profil: 'Profile',
    autre: 'Change',
  },
  ar: {
    titre: 'لم يُحفظ',
    debut: 'تعذّر حفظ ما كتبته دون اتصال:',
    fin: 'يُرجى التحقق وإعادة المحاولة عند الحاجة.',
    devoir: 'واجب',
    suivi: 'متابعة الحصة',
    message: 'رسالة',
    profil: 'الملف الشخصي',
    autre: 'تعديل',
  },
  ru: {
    titre: 'Не сохранено',
    debut: 'Не удалось сохранить то, что вы написали без связи:',
    fin: 'Проверьте и при необходимости повторите.',
    devoir: 'Домашнее задание',
    suivi: 'Отчёт об уроке',
    message: 'Сообщение',
    profil: 'Профиль',
    autre: 'Изменение',
  },
  es: {
    titre: 'No guardado',
    debut: 'Lo que escribiste sin conexión no se ha podido guardar:',
    fin: 'Compruébalo y repítelo si hace falta.',
    devoir: 'Deberes',
    suivi: 'Seguimiento de clase',
    message: 'Mensaje',
    profil: 'Perfil',
    autre: 'Cambio',
  },
};

/** What to tell the user of writes that waited for the network and were then refused. */
export function alerteNonEnregistre(
  refuses: OfflineSyncDetail['unsaved'],
  langue: Langue,
): { title: string; message: string } | null {
  if (refuses.length === 0) return null;
  const t = TEXTES[langue];
  const sortes = refuses.map(({ table }) => SORTES[table] ?? 'autre');
  const lignes = [...new Set(sortes)].map((sorte) => {
    const nombre = sortes.filter((autre) => autre === sorte).length;
    return `• ${t[sorte]}${nombre > 1 ? ` × ${nombre}` : ''}`;
  });
  return { title: t.titre, message: [t.debut, ...lignes, t.fin].join('\n') };
}
