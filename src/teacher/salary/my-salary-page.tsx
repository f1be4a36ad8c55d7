/*
 * Puts a teacher's salary page together around one chosen month. Two loads run side by side: the
 * list of months, which depends on the user alone, and the figures of the chosen month, loaded
 * again when that month changes. The choice can come from the arrows and the select at the top or
 * from the list at the bottom, and all of them go through the same function. The state of the
 * loaded month then decides between an explanation and the cards.
 */
import { ChevronLeft, ChevronRight, CalendarClock, UserX, Wallet } from 'lucide-react';
import { useRef, useState } from 'react';
import { nomDe } from '../../core/people/full-name';
import { REALTIME_TABLES_SALARY } from '../../core/realtime/realtime-tables';
import { annoncer } from '../../ui/announce';
import { boutonTexte, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { ChampListe } from '../../ui/field';
import { glisserVers } from '../../ui/glide';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { BoutonIcone } from '../../ui/tools';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { AccountCard } from './account-card';
import { LessonsOfMonth, LessonsToConfirm } from './lessons-of-month';
import { MonthCard } from './month-card';
import { MyMonths } from './my-months';
import { addMonths, monthKey, salaryPeriodFor, type SalaryMonth } from './salary-period';
import { loadSalaryMonth, loadSalaryMonths } from './salary-service';
import type { SalaryMonthEntry } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

/** What a teacher earns in a month: as it stands, as the office has settled it, or as it was paid. */
export default pourProfs(function MySalaryPage({ user }) {
  const { site, monthName } = useSalaryTexts();
  const maintenant = useMaintenant(60_000);
  // Derived from the ticking clock and not from a fixed date, so a page left open moves on to the
  // next salary period by itself.
  const current = salaryPeriodFor(new Date(maintenant));
  // Null stands for the current month, whichever that is at the time. A stored month stays put
  // when the period changes.
  const [choisi, setChoisi] = useState<SalaryMonth | null>(null);
  const month = choisi ?? current;
  // The key takes the month's place among the dependencies below: texts with the same content are
  // equal, while two objects with the same year and month are not.
  const key = monthKey(month);
  // Changing the month doesn't touch this load, so the list and the select stay in place while the
  // figures are fetched.
  const liste = useDonnees(() => loadSalaryMonths(user.id), [user.id], REALTIME_TABLES_SALARY);
  const etat = useDonnees(() => loadSalaryMonth(user.id, month), [user.id, key], REALTIME_TABLES_SALARY);
  const haut = useRef<HTMLDivElement>(null);
  const { donnees } = etat;
  const isCurrent = key === monthKey(current);
  function choisir(one: SalaryMonth) {
    // Going back to the current month stores null again. Storing the month itself would pin the
    // page to it once the next period begins.
    setChoisi(monthKey(one) === monthKey(current) ? null : one);
    annoncer(monthName(one));
  }
  // These two states have no figures to show. The cards below assert that a summary exists, so
  // they must stay behind this test.
  const inconnu = donnees?.state === 'unknown' || donnees?.state === 'pending';

  // Errors and data don't exclude each other: the error line stands above whatever is still held,
  // and the loading block appears only when there is neither. When both loads fail, one error line
  // is shown, that of the month.
  return (
    <div ref={haut} className="mx-auto flex w-full max-w-2xl scroll-mt-28 flex-col gap-4">
      <PageHeader
        kicker={site('tch.sal.kicker')}
        title={site('tch.sal.title')}
        subtitle={site('tch.sal.subtitle')}
        icon={Wallet}
      />
      <MonthChoice months={liste.donnees?.months ?? []} {...{ month, current, choisir }} />
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {!donnees && !etat.erreur && (
        // What stands below comes into view once, in its place.
        <div className="min-h-dvh">
          <Chargement texte={site('tch.sal.loading')} />
        </div>
      )}
      {donnees?.state === 'unknown' && (
        <EmptyState icon={UserX} title={site('tch.sal.notFound')} description={site('tch.sal.notFoundDesc')} />
      )}
      {donnees?.state === 'pending' && (
        <EmptyState
          icon={CalendarClock}
          title={site('tch.sal.pendingValidation')}
          description={site('tch.sal.pendingValidationDesc')}
        />
      )}
      {donnees && !inconnu && (
        // Another month begins anew: its lists are folded, and on their first page.
        <div key={key} className="flex flex-col gap-4">
          <MonthCard data={donnees} phone={liste.donnees?.salaryTransferPhone ?? null} />
          <LessonsToConfirm data={donnees} maintenant={maintenant} />
          <AccountCard data={donnees} name={nomDe(user)} {...{ month, isCurrent }} />
          <LessonsOfMonth data={donnees} maintenant={maintenant} />
        </div>
      )}
      {liste.erreur && !etat.erreur && <LigneErreur recharger={liste.recharger} />}
      {liste.donnees && (
        <div className={`${carte} overflow-hidden`}>
          <MyMonths
            months={liste.donnees.months}
            month={month}
            choisir={(one) => {
              // The choice comes first, then the way up to the top, where the chosen month is
              // shown. The ref is filled by then, since the tap comes from inside the element it
              // points to.
              choisir(one);
              glisserVers(haut.current!, 'start');
            }}
          />
        </div>
      )}
    </div>
  );
});

interface ChoiceProps {
  /**
   * Empty until the list has loaded, or when it can't be read; the choice has to work even so.
   */
  months: SalaryMonthEntry[];
  month: SalaryMonth;
  current: SalaryMonth;
  choisir: (month: SalaryMonth) => void;
}

/**
 * The arrows point along the reading direction, so they are mirrored for Arabic.
 */
const Earlier = () => <ChevronLeft className="rtl:-scale-x-100" />;
const Later = () => <ChevronRight className="rtl:-scale-x-100" />;

function MonthChoice({ months, month, current, choisir }: ChoiceProps) {
  const { t, monthName } = useSalaryTexts();
  const key = monthKey(month);
  // A select needs an option for its value. The arrow can lead to a month before the first one
  // listed, and before the list has loaded no month is known; in both cases the chosen month is
  // put in front. Since each value in the select comes from these options, the lookup on change
  // finds its month.
  const known = months.some((one) => monthKey(one) === key);
  const options: (SalaryMonth & { paid?: boolean })[] = known ? months : [month, ...months];
  // Closes the way forward at the current month and hides the link back to it. The way backward
  // has no such limit here.
  const isCurrent = key === monthKey(current);
  return (
    <div>
      <div className="flex items-center gap-2">
        <BoutonIcone icone={Earlier} aria-label={t.previous} onClick={() => choisir(addMonths(month, -1))} />
        <ChampListe
          libelle={monthName(month)}
          libelleCache
          className="flex-1"
          value={key}
          onChange={(e) => choisir(options.find((one) => monthKey(one) === e.target.value)!)}
        >
          {options.map((one) => (
            <option key={monthKey(one)} value={monthKey(one)}>
              {monthName(one)}
              {one.paid && ' · ✓'}
            </option>
          ))}
        </ChampListe>
        <BoutonIcone
          icone={Later}
          aria-label={t.next}
          disabled={isCurrent}
          onClick={() => choisir(addMonths(month, 1))}
        />
      </div>
      {!isCurrent && (
        <button type="button" className={boutonTexte} onClick={() => choisir(current)}>
          {t.backToCurrent}
        </button>
      )}
    </div>
  );
}
