/*
 * Builds the student's page of books: one request brings everything that was given, and the list
 * is split by kind into tests and manuals. The figures, the tests and the manuals are all derived
 * from that one list at each render, so a change to it shows everywhere at once. Marking a manual
 * as read changes the list first and writes afterwards, going back if the write fails. Loading,
 * failure and an empty list are shown apart, and the level panel gets just the student's id.
 * Whether the rules of use are folded is kept on the device.
 */
import { BookMarked, BookOpen, GraduationCap, ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import { keep, readKept } from '../../core/device-storage';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { SectionCard } from '../../ui/cards';
import { badge, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { useMaintenant } from '../../ui/use-maintenant';
import { chargerNiveauEleve } from '../panel/student-level';
import { StudentLevelPanel } from '../panel/student-level-panel';
import { TestCard } from './book-cards';
import { estNouveau } from './book-shelf';
import { fetchStudentBooks, markBookAsRead, type StudentBook } from './books-service';
import { Manuels } from './manuals-section';
import { MY_BOOKS_TEXTS, type TextesDesLivres } from './my-books-texts';

/** All that the page shows. */
export const lireLivres = (studentId: string) =>
  Promise.all([chargerNiveauEleve(studentId), fetchStudentBooks(studentId)]);

/** A student's books and tests, as the office and the teachers gave them. */
export default pourEleves(function MyBooksPage({ user }) {
  const t = MY_BOOKS_TEXTS[useLangueAppli()];
  // An hour in milliseconds; the time is needed for a mark that lasts seven days, so finer steps
  // would gain nothing.
  const maintenant = useMaintenant(3_600_000);
  const { donnees, erreur, recharger, anticiper } = useDonnees(
    () => fetchStudentBooks(user.id),
    [user.id],
    ['books', 'book_assignments'],
  );
  // Before the first answer this is an empty list, which keeps the lines below simple. The
  // rendering therefore has to ask `donnees`, not `livres.length`, whether there is anything to
  // say yet.
  const livres = donnees ?? [];
  const tests = livres.filter(({ kind }) => kind === 'test');
  // The negated condition puts each book in exactly one of the two lists.
  const manuels = livres.filter(({ kind }) => kind !== 'test');
  // Counts from the day the book entered the catalogue, not from the day it was given: one added
  // ten days ago and given today is not new. It ignores the reading mark, which the figure for new
  // books checks in addition.
  const nouveau = (livre: StudentBook) => estNouveau(livre, maintenant);
  // The tests are listed without pages, so marking the row is enough here; the manuals ask for the
  // target themselves because they also have to find its page.
  const { rowFocusProps } = useFocusTarget();

  // Switches the reading mark of one book, on screen at once and then on the backend.
  async function marquer(livre: StudentBook) {
    const isRead = !livre.isRead;
    // The book is recognised by identity, so `livre` has to be an object out of the current
    // `livres`; a copy would match nothing and the screen would not change. The lists handed down
    // are filtered from it and keep the same objects. `readAt` is left as it was.
    anticiper(livres.map((autre) => (autre === livre ? { ...livre, isRead } : autre)));
    const { success } = await markBookAsRead(livre.assignmentId, isRead);
    if (success) return;
    // `livres` is still the list from the render in which the click happened, so this takes the
    // switch back. The reload then fetches what the backend really has, which may differ, for
    // example if the write arrived and its answer did not.
    anticiper(livres);
    recharger();
  }

  // The figures show a number once there is data, a dash after a failure and dots while loading,
  // so an unread list doesn't pass for zero books. If data and an error are both there, the error
  // line stands above the list and the list stays.
  return (
    <div className="flex flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={BookMarked} />
      <StudentLevelPanel studentId={user.id} />
      <dl className={`${carte} grid grid-cols-2 gap-x-6 gap-y-3 p-4 lg:grid-cols-4 @max-[16rem]:grid-cols-1`}>
        {(
          [
            [t.kpiTotal, 'livres', livres.length],
            [t.kpiRead, t.kpiReadHint, livres.filter(({ isRead }) => isRead).length],
            [t.kpiNew, t.kpiNewHint, livres.filter((livre) => nouveau(livre) && !livre.isRead).length],
            [t.kpiExams, 'examens dispo', tests.length],
          ] as const
        ).map(([label, hint, value]) => (
          <BookStatTile key={label} label={label} hint={hint} value={donnees ? value : erreur ? '—' : '...'} />
        ))}
      </dl>
      <Charte t={t} />
      {erreur && <LigneErreur recharger={recharger} />}
      {!donnees && !erreur && <Chargement texte={t.loading} />}
      {donnees && (
        <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-[minmax(0,1fr)_20rem]">
          <div className="lg:order-last">
            <SectionCard
              title={t.examsTitle}
              icon={GraduationCap}
              headerAccent="gold"
              action={<span className={`${badge} bg-surface`}>{tests.length}</span>}
              padded={false}
            >
              <p className="px-4 pt-4 pb-1 text-sm text-muted">{t.examsSubtitle}</p>
              {tests.length === 0 && (
                <div className="px-4 pb-4 text-center">
                  <p className="font-semibold">{t.noExamAvailable}</p>
                  <p className="text-sm text-muted">{t.noExamAvailableHint}</p>
                </div>
              )}
              <ul className="divide-y divide-line">
                {tests.map((livre) => (
                  <li key={livre.id} {...rowFocusProps(livre.id)}>
                    <TestCard livre={livre} nouveau={nouveau(livre)} />
                  </li>
                ))}
              </ul>
            </SectionCard>
          </div>
          {livres.length === 0 && <EmptyState icon={BookOpen} title={t.empty} />}
          {manuels.length > 0 && <Manuels manuels={manuels} nouveau={nouveau} marquer={marquer} />}
        </div>
      )}
    </div>
  );
});

/**
 * One pair of the figures list. The `div` groups term and value, which HTML allows directly inside
 * a `dl`, so it must stay the outermost element here.
 */
function BookStatTile({ label, hint, value }: { label: string; hint: string; value: string | number }) {
  return (
    <div className="flex items-center justify-between gap-2">
      <dt className="min-w-0 text-xs">
        <span className="block font-semibold">{label}</span>
        <span className="block text-muted">{hint}</span>
      </dt>
      <dd className="text-xl font-semibold">{value}</dd>
    </div>
  );
}

/**
 * Name under which the device keeps the folding; with another one, what users have chosen so far
 * would be forgotten.
 */
const CHARTE_OUVERTE = 'livres:charte';

/** What the centre asks of those who use its books; folded once, it stays so. */
function Charte({ t }: { t: TextesDesLivres }) {
  // Open unless "false" was kept, so someone who has not folded it yet sees the rules. The
  // function form reads the storage at the first render and not at each one.
  const [ouverte, setOuverte] = useState(() => readKept(CHARTE_OUVERTE) !== 'false');
  return (
    <section className={carte}>
      <Repliable
        ouvert={ouverte}
        basculer={(ouvert) => {
          // The state changes what is shown now; the kept value is for the next visit. Both have
          // to be set, since the storage is not read again while the page is open.
          setOuverte(ouvert);
          keep(CHARTE_OUVERTE, ouvert);
        }}
        signe={<ShieldCheck className="text-muted" />}
        titre={
          <>
            📚 {t.noticeTitle}{' '}
            <span className="text-sm font-normal text-muted">· {ouverte ? t.noticeHide : t.noticeShow}</span>
          </>
        }
      >
        <div className="flex flex-col gap-3 text-sm">
          <p>{t.noticeIntro}</p>
          <h3 className="font-semibold">{t.noticeConditionsTitle}</h3>
          <ul className="flex flex-col gap-1.5">
            {[
              ['•', t.noticeCond1],
              ['✓', t.noticeCond2],
              ['✗', t.noticeCond3],
              ['✗', t.noticeCond4],
            ].map(([signe, condition]) => (
              <li key={condition} className="flex gap-2">
                <span className="w-4 shrink-0 text-center">{signe}</span>
                {condition}
              </li>
            ))}
          </ul>
          <p>{t.noticeEnd}</p>
          <blockquote className="border-s-3 border-gold ps-3">{t.noticeHadith}</blockquote>
          <p className="text-center text-xs text-muted">{t.noticeClosing}</p>
        </div>
      </Repliable>
    </section>
  );
}
