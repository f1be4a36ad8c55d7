import type { Course } from '../../core/lessons/course';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Noms } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';

/** Whose lesson, in what, and when: below the title of each of its dialogs. */
export function LessonHeading({ cours }: { cours: Course }) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  return (
    <Suite
      parties={[
        <Noms key="noms" noms={cours.allStudentNames} />,
        matiere(cours.subject),
        formatDateHeure(cours.date, langue),
      ]}
    />
  );
}
