/*
 * Loads the lessons of seven days and lays them out under their days, with arrows to the weeks
 * around. `decalage`, the distance in weeks from the present one, is all that the user changes;
 * with the clock it gives the first day, and that day gives the title, the request and the seven
 * headings. The same instant `maintenant` goes down to the cards, so the mark on today and the
 * buttons to join follow one clock.
 */
import { ChevronLeft, ChevronRight, type LucideIcon } from 'lucide-react';
import { useLayoutEffect, useRef, useState, type Ref } from 'react';
import type { Course } from '../../core/lessons/course';
import { ajouterJours, debutSemaine } from '../../core/time/week';
import { fuseauAppareil } from '../../core/timezone/display-timezone';
import { dateFormat, formatDayAndMonth } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { annoncer } from '../../ui/announce';
import { boutonIcone, boutonTexte } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { CourseCard, type ModePlanning } from './course-card';
import { chargerCours } from './lessons-loader';
import { memeJour } from './week';

/** The bar of sections at the foot of a phone. */
const HAUTEUR_BARRE = 60;

/**
 * Only the end of the title's range carries the year.
 */
const formatFin = dateFormat({ day: 'numeric', month: 'long', year: 'numeric' });
const formatJour = dateFormat({ weekday: 'long', day: 'numeric', month: 'long' });

/** One week of lessons, day by day, on the device's clock. */
export function WeekPlanning({ mode, personneId }: { mode: ModePlanning; personneId: string }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const maintenant = useMaintenant(20_000);
  const [decalage, setDecalage] = useState(0);
  // Rank 0 is the present week, -1 the one before, and 2 starts 14 days after the present one's
  // first day. As it counts from `maintenant`, an open page moves on by itself when a new week
  // begins.
  const debutDe = (rang: number) => ajouterJours(debutSemaine(new Date(maintenant)), 7 * rang);
  // Six days after the first is the last day shown; the request below adds seven, to reach the
  // start of the next week.
  const titreDe = (rang: number) => {
    const [premier, dernier] = [debutDe(rang), ajouterJours(debutDe(rang), 6)].map((jour) => jour.toISOString());
    return `${formatDayAndMonth(premier!, langue)} – ${formatFin(dernier!, langue)}`;
  };
  const debut = debutDe(decalage);
  // The title is worked out from `rang`, since `decalage` still holds the old week until the next
  // render.
  function aller(rang: number) {
    setDecalage(rang);
    annoncer(titreDe(rang));
  }
  // `debutDe` makes a new Date at each render, so the key holds its ISO text: equal texts compare
  // as equal, two Date objects would not.
  const {
    donnees: cours,
    erreur,
    recharger,
  } = useDonnees(
    () => chargerCours(personneId, mode === 'professeur', debut, ajouterJours(debut, 7)),
    [mode, personneId, debut.toISOString()],
    ['courses', 'sessions', 'rattrapage_requests'],
  );

  // The present week opens with today in view: late in the week that day lies far below.
  const aujourdhui = useRef<HTMLElement>(null);
  // Stays true once the first lessons are drawn, so that neither a reload nor a change of week
  // moves the page again.
  const ouvert = useRef(false);
  // A layout effect runs once the days are in the document but before they are painted, so the
  // jump isn't seen. Before `cours` arrives no day is drawn and there is nothing to measure.
  useLayoutEffect(() => {
    if (!cours || ouvert.current) return;
    ouvert.current = true;
    const bas = aujourdhui.current?.getBoundingClientRect().bottom ?? 0;
    // A page that the user has already scrolled is left alone. In a window 800 high, today is
    // brought up only if its bottom lies below 740, where the bar would cover it. With no today on
    // the page `bas` is 0 and nothing moves.
    if (window.scrollY === 0 && bas > window.innerHeight - HAUTEUR_BARRE) aujourdhui.current!.scrollIntoView();
  }, [cours]);

  const jours = Array.from({ length: 7 }, (_, i) => ajouterJours(debut, i));

  // The days are drawn whenever there are lessons to show, even next to an error line; the loading
  // text needs both to be absent.
  return (
    <section className="flex flex-col gap-4">
      <header className="@container text-center">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <Semaine icone={ChevronLeft} nom={t.semainePrecedente} aller={() => aller(decalage - 1)} />
          <h1 className="min-w-0 flex-1 text-md font-semibold @max-[16rem]:order-first @max-[16rem]:basis-full">
            {titreDe(decalage)}
          </h1>
          <Semaine icone={ChevronRight} nom={t.semaineSuivante} aller={() => aller(decalage + 1)} />
        </div>
        {decalage !== 0 && (
          <button type="button" onClick={() => aller(0)} className={boutonTexte}>
            {t.cetteSemaine}
          </button>
        )}
        <p className="text-sm text-muted">{t.fuseau(fuseauAppareil())}</p>
      </header>
      {erreur && <LigneErreur texte={t.planningErreur} recharger={recharger} />}
      {!cours && !erreur && <Chargement texte={t.planningChargement} />}
      {cours &&
        jours.map((jour) => (
          <Jour
            key={jour.toISOString()}
            ref={memeJour(jour, new Date(maintenant)) ? aujourdhui : undefined}
            jour={jour}
            cours={cours.filter((c) => memeJour(new Date(c.date), jour))}
            mode={mode}
            maintenant={maintenant}
          />
        ))}
    </section>
  );
}

/**
 * The icon has no text, so the name goes into the label and the tooltip. The arrow is mirrored in
 * right-to-left languages.
 */
function Semaine(props: { icone: LucideIcon; nom: string; aller: () => void }) {
  const Icone = props.icone;
  return (
    <button type="button" title={props.nom} aria-label={props.nom} onClick={props.aller} className={boutonIcone}>
      <Icone className="rtl:-scale-x-100" />
    </button>
  );
}

interface JourProps {
  jour: Date;
  cours: Course[];
  mode: ModePlanning;
  maintenant: number;
  ref?: Ref<HTMLElement>;
}

/**
 * `ref` does two jobs: it lets the parent measure and scroll to this day, and its mere presence
 * shows the "today" mark. Giving it to another day would mark that one too.
 */
function Jour({ jour, cours, mode, maintenant, ref }: JourProps) {
  const t = useTextesAppli();
  const titre = formatJour(jour.toISOString(), useLangueAppli());
  const vide = cours.length === 0;
  return (
    <section ref={ref} className="scroll-mt-18">
      <div className="flex flex-wrap items-center gap-x-3">
        <h2 className={`first-letter:uppercase ${vide ? 'text-muted' : 'font-semibold'}`}>{titre}</h2>
        {ref && <span className="rounded-full bg-gold px-2.5 py-0.5 text-xs font-semibold">{t.aujourdhui}</span>}
        {vide && <span className="ms-auto text-sm text-muted">{t.aucunCours}</span>}
      </div>
      {!vide && (
        <ul className="mt-2 flex flex-col gap-3">
          {cours.map((c) => (
            <CourseCard key={c.id} c={c} mode={mode} maintenant={maintenant} />
          ))}
        </ul>
      )}
    </section>
  );
}
