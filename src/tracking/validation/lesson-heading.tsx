import type { Course } from '../../core/lessons/course';
import { formatDateHeure } from '../../l10n/dates';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Noms } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';

/** Whose lesson, in what, and when: below the title of each of its dialogs. */
export function LessonHeading({ cours }: { cours: Course }) {
  const { lang } = useLang();
  const matiere = useSubjectLabel(lang);
  return (
    <Suite
      parties={[
        <Noms key="noms" noms={cours.allStudentNames} />,
        matiere(cours.subject),
        formatDateHeure(cours.date, lang),
      ]}
    />
  );
}
