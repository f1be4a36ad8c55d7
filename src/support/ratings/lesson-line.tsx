/*
 * Two small pieces that describe a lesson: a line with its subject, date, time and length, and its
 * session reference. Each looks up its words in the current language.
 */
import { formatHeure, formatMediumDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Isole } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import type { CoursAvecRef } from './my-ratings-service';
import { MY_RATINGS_TEXTS } from './my-ratings-texts';

/** "Coran · 12 déc. 2025 — 17:30 (60 min)" */
export function DuCours({ cours }: { cours: CoursAvecRef }) {
  const langue = useLangueAppli();
  const t = MY_RATINGS_TEXTS[langue];
  const matiere = useSubjectLabel();
  // bdi keeps a subject written in the other direction from reordering the text beside it, and the
  // no-break space holds "60 min" together.
  return (
    <Suite
      className="text-sm"
      parties={[
        cours.subject && <bdi key="matiere">{matiere(cours.subject)}</bdi>,
        <span key="date">
          {formatMediumDate(cours.date, langue)} — {formatHeure(cours.date, langue)}
          {cours.durationMin && ` (${cours.durationMin}\u00a0${t.minutes})`}
        </span>,
      ]}
    />
  );
}

/** "Réf. session : S-2041", where its session has one. */
export function RefDeSession({ cours: { ref } }: { cours: CoursAvecRef }) {
  const t = MY_RATINGS_TEXTS[useLangueAppli()];
  // Comes after the language hook, which has to run on each render whether there is a reference or
  // not.
  if (!ref) return null;
  return (
    <p className="text-sm text-muted">
      {t.sessionRef} : <Isole>{ref}</Isole>
    </p>
  );
}
