import { Clock } from 'lucide-react';
import type { Course } from '../../core/lessons/course';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { coursEnDirect, prochainCours } from '../../sessions/classroom/lesson-window';
import { boutonOr } from '../../ui/classes';
import { Chargement } from '../../ui/list-state';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { BoutonRejoindre } from './join-button';
import { autresPersonnes } from './lesson-people';
import { chargerCours } from './lessons-loader';

const HEURE = 3_600_000;

function chargerCoursProches(personneId: string, professeur: boolean): Promise<Course[]> {
  const maintenant = Date.now();
  return chargerCours(personneId, professeur, new Date(maintenant - 24 * HEURE), new Date(maintenant + 8 * 24 * HEURE));
}

interface Props {
  personneId: string;
  professeur: boolean;
  /** Out of sight while a page is open; what it knows stays. */
  masque: boolean;
}

/** The lesson to join now, else the next one, above everything else in the shell. */
export function BandeauCours({ personneId, professeur, masque }: Props) {
  const t = useTextesAppli();
  const maintenant = useMaintenant(20_000);
  const { donnees, erreur } = useDonnees(
    () => chargerCoursProches(personneId, professeur),
    [personneId, professeur],
    ['courses', 'sessions'],
  );
  if (masque) return null;
  // Keeps its place, so that nothing moves away under the finger when the lesson arrives.
  if (!donnees && !erreur) {
    return (
      <section className="headpiece-quiet flex min-h-30 items-center p-4">
        <Chargement />
      </section>
    );
  }
  const direct = coursEnDirect(donnees ?? [], maintenant);
  if (direct) {
    const commence = maintenant >= Date.parse(direct.date);
    const minutes = Math.max(1, Math.ceil((Date.parse(direct.date) - maintenant) / 60_000));
    const qui = professeur ? 'professeur' : 'eleve';
    return (
      <section className="headpiece flex flex-col gap-3 p-5 sm:flex-row sm:items-center sm:justify-between">
        <div className="min-w-0">
          <h2 className="flex items-center gap-2.5 text-lg font-semibold">
            {commence && <span aria-hidden className="size-2.5 shrink-0 animate-now rounded-full bg-gold" />}
            {commence ? t.bandeauPret[qui] : t.bandeauAttente[qui](minutes)}
          </h2>
          <LigneCours cours={direct} professeur={professeur} className="text-blue-line" />
        </div>
        <BoutonRejoindre coursId={direct.id} professeur={professeur} className={boutonOr} surLapis />
      </section>
    );
  }
  const prochain = prochainCours(donnees ?? [], maintenant);
  if (!prochain) return null;
  return (
    <section className="headpiece-quiet p-4">
      <h2 className="font-semibold">{t.prochainCours}</h2>
      <LigneCours cours={prochain} professeur={professeur} className="text-muted" />
      <p className="mt-1 flex items-center gap-1.5 text-sm text-muted">
        <Clock className="size-4" />
        {t.ouvre15}
      </p>
    </section>
  );
}

function LigneCours({ cours, professeur, className }: { cours: Course; professeur: boolean; className: string }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const matiere = useSubjectLabel(langue);
  const personnes = autresPersonnes(cours, professeur, t);
  return (
    <Suite
      className={className}
      parties={[
        matiere(cours.subject),
        formatDateHeure(cours.date, langue),
        personnes && <bdi key="personnes">{personnes}</bdi>,
      ]}
    />
  );
}
