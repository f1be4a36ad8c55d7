/*
 * Shows the lesson that can be joined now with its button, or else announces the next one. Lessons
 * come from what is already known until the load delivers, and a clock that ticks decides again
 * and again which of them is live. The same clock drives the spoken announcements, which go on
 * while the banner is hidden. The compact and the tall form differ in layout and in how much they
 * say.
 */
import { Clock } from 'lucide-react';
import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import type { Course } from '../../core/lessons/course';
import { coursEnDirect, prochainCours } from '../../core/lessons/lesson-window';
import { formatDateHeure, formatHeure } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { annoncer } from '../../ui/announce';
import { boutonOr, boutonOrPetit } from '../../ui/classes';
import { Chargement } from '../../ui/list-state';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { chargerCours, coursConnus } from '../planning/lessons-loader';
import { BoutonRejoindre } from './join-button';
import { autresPersonnes } from './lesson-people';
import { coursProches } from './near-lessons';

interface Props {
  /** Said where somebody else's space is open: the lesson is this person's all the same. */
  nom: string | null;
  personneId: string;
  professeur: boolean;
  /** Out of sight while a page is open; what it knows stays. */
  masque: boolean;
  /** One row high: the section below it is what the user came for. */
  compact: boolean;
}

/** The lesson to join now, else the next one, above everything else in the shell. */
export function BandeauCours(props: Props) {
  const { personneId, professeur, masque, compact } = props;
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  // The bdi element keeps a name in another script from disturbing the order of the text around
  // it.
  const nom = props.nom && <bdi>{props.nom}</bdi>;
  // Renews the time every 20 seconds, so a change of state can show up about that much late.
  const maintenant = useMaintenant(20_000);
  const { donnees, erreur } = useDonnees(
    () => coursProches(chargerCours, props),
    [personneId, professeur],
    ['courses', 'sessions', 'rattrapage_requests'],
  );
  // The shell is built anew for another person.
  const [connus] = useState(() => coursProches(coursConnus, props));
  // Loaded lessons win even when the list is empty; the known ones only bridge the wait.
  const cours = donnees ?? connus;
  const direct = coursEnDirect(cours, maintenant);
  const prochain = prochainCours(cours, maintenant);
  // Without a live lesson this is NaN. Comparisons with NaN are false, so commence is false too,
  // and the invitation built from it is neither shown nor announced.
  const debut = Date.parse(direct?.date ?? '');
  const commence = maintenant >= debut;
  const qui = professeur ? 'professeur' : 'eleve';
  // Rounds up, so 90 seconds before the start it says 2 minutes, and it never falls below 1.
  const minutes = Math.max(1, Math.ceil((debut - maintenant) / 60_000));
  const invitation = commence ? t.bandeauPret[qui] : t.bandeauAttente[qui](minutes);
  // An effect event reads the latest invitation without being a dependency. If the text were one,
  // the countdown would be announced again at every new minute.
  const inviter = useEffectEvent(() => direct && annoncer(invitation));
  useEffect(() => void inviter(), [direct?.id, commence]); // a lesson opens, and begins: also while a page is open
  // Must stay below all the hooks: React needs them in the same order on each render, and the
  // announcements have to go on while the banner is hidden.
  if (masque) return null;
  // Keeps its place, so that nothing moves away under the finger when the lesson arrives.
  if (!direct && !prochain && !donnees && !erreur) {
    return (
      <section className={`headpiece-quiet flex items-center px-4 ${compact ? 'h-16' : 'min-h-30'}`}>
        <Chargement />
      </section>
    );
  }
  // The order counts, since the compact form keeps only the first three parts: name, subject and
  // date. The name can be null and the last part false.
  const quand = (cours: Course) => [
    nom,
    matiere(cours.subject),
    formatDateHeure(cours.date, langue),
    autresPersonnes(cours, professeur, t),
    cours.awaitsAnswer && t.statuts.waiting,
  ];
  if (direct) {
    // Shared by both layouts, which differ only in the class of the button; surLapis turns its
    // error text white on this panel.
    const rejoindre = { coursId: direct.id, professeur, surLapis: true };
    return (
      <div className="@container">
        {compact ? (
          <section className="headpiece flex items-center gap-2.5 py-2.5 ps-4 pe-2.5 @max-[16rem]:flex-wrap">
            {commence && <PointDirect />}
            {/* Breaks before the button does. */}
            <h2 className="shrink-999 grow font-semibold">
              <span className="sr-only">{invitation}</span>
              <Suite parties={[nom, matiere(direct.subject), formatHeure(direct.date, langue)]} />
            </h2>
            <BoutonRejoindre {...rejoindre} className={boutonOrPetit} />
          </section>
        ) : (
          <section className="headpiece flex flex-col gap-3 p-5 sm:flex-row sm:items-center sm:justify-between @max-[16rem]:p-3">
            <div className="min-w-0">
              <h2 className="flex items-center gap-2.5 text-lg font-semibold">
                {commence && <PointDirect />}
                {invitation}
              </h2>
              <Suite parties={quand(direct)} className="text-blue-line" />
            </div>
            <BoutonRejoindre {...rejoindre} className={`${boutonOr} @max-[16rem]:px-2 @max-[16rem]:text-base`} />
          </section>
        )}
      </div>
    );
  }
  // Reached once loading has ended or failed, or when known lessons exist but none is live or
  // next; the placeholder's space is then given up.
  if (!prochain) return null;
  const titre = <h2 className="font-semibold">{t.prochainCours}</h2>;
  if (compact) {
    // As high as the compact placeholder at least, but free to grow when the text wraps.
    return (
      <section className="headpiece-quiet flex min-h-16 flex-wrap items-center gap-x-3 px-4 py-2">
        {titre}
        <Suite parties={quand(prochain).slice(0, 3)} className="text-sm text-muted" />
      </section>
    );
  }
  return (
    <section className="headpiece-quiet p-4">
      {titre}
      <Suite parties={quand(prochain)} className="text-muted" />
      <p className="mt-1 flex items-center gap-1.5 text-sm text-muted">
        <Clock className="size-4" />
        {t.ouvre15}
      </p>
    </section>
  );
}

/**
 * Hidden from screen readers because the invitation beside it already says that the lesson has
 * begun.
 */
function PointDirect(): ReactNode {
  return <span aria-hidden className="size-2.5 shrink-0 animate-now rounded-full bg-gold" />;
}
