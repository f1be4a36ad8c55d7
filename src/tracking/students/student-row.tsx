/*
 * Draws one student as a folding row and fetches nothing itself. Closed, the row lists the
 * subjects under the name; open, that line gives way to status, mode and weekly hours, and the
 * body adds subjects, slots and contact. The three buttons pass their key to ouvrir, so the parent
 * decides what opens and holds that state. The helpers below lay out one caption with its value
 * and turn the mode into a badge.
 */
import { useState, type ReactNode } from 'react';
import { nomDe } from '../../core/people/full-name';
import { contactZoomVisible } from '../../core/people/zoom-contact';
import type { TeacherStudent } from '../../core/sessions/sessions-service';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { ecrireHebdo } from '../../l10n/weekly-times';
import { Badge } from '../../ui/badge';
import { boutonSecond } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Initiale } from '../../ui/initial';
import { TexteChiffre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { TEACHER_STUDENTS_TEXTS } from './teacher-students-texts';

/** What a row leads to: what was written of the lessons, the books and level, the marks. */
export type VoletEleve = 'suivi' | 'livres' | 'notes';

/** One student, with what the teacher needs in a lesson once opened. */
export function StudentRow({ eleve, ouvrir }: { eleve: TeacherStudent; ouvrir: (quoi: VoletEleve) => void }) {
  // The initial comes from firstName alone, while nomDe is given the whole record; an empty result
  // is shown as '?'.
  const { firstName, subjects, hoursPerWeek, mode, slots, zoomEmail } = eleve;
  const langue = useLangueAppli();
  const t = textPicker(TEACHER_STUDENTS_TEXTS, langue);
  const matiere = useSubjectLabel();
  // Follows what Repliable reports through basculer and is not passed back to it: it picks the
  // subtitle and decides whether the body is built.
  const [ouvert, setOuvert] = useState(false);
  // The active badge is drawn without a test of status, so the caller must pass active students,
  // as TeacherStudents does. Empty subjects or slots leave out their whole line, whereas a missing
  // Zoom address still shows a dash where contacts are visible.
  return (
    <Repliable
      groupe="eleves"
      basculer={setOuvert}
      signe={<Initiale nom={firstName} />}
      titre={<bdi>{nomDe(eleve) || '?'}</bdi>}
      sousTitre={
        ouvert ? (
          <span className="flex flex-wrap items-center gap-2">
            <Badge color="success">{t.active}</Badge>
            {mode && <Mode mode={mode} />}
            <span>
              {hoursPerWeek}
              {t.hours}
            </span>
          </span>
        ) : (
          <Suite parties={subjects.map(matiere)} />
        )
      }
    >
      {ouvert && (
        <div className="flex flex-col gap-4">
          <dl className="flex flex-col gap-3">
            {subjects.length > 0 && (
              <Detail nom={t.subjects}>
                <span className="flex flex-wrap gap-1.5">
                  {subjects.map((sujet) => (
                    <Badge key={sujet} color="blue">
                      {matiere(sujet)}
                    </Badge>
                  ))}
                </span>
              </Detail>
            )}
            {slots.length > 0 && (
              <Detail nom={t.slots}>
                {slots.map((heures, i) => (
                  <span key={i} className="block">
                    <TexteChiffre>{ecrireHebdo(heures, langue)}</TexteChiffre>
                  </span>
                ))}
              </Detail>
            )}
            {contactZoomVisible() && (
              <Detail nom={t.zoom}>
                <bdi dir="ltr" className="wrap-anywhere">
                  {zoomEmail || '—'}
                </bdi>
              </Detail>
            )}
          </dl>
          <div className="flex flex-wrap gap-2">
            {(
              [
                ['suivi', t.tracking],
                ['livres', t.books],
                ['notes', t.grade],
              ] as const
            ).map(([quoi, texte]) => (
              <button key={quoi} type="button" onClick={() => ouvrir(quoi)} className={`${boutonSecond} flex-1`}>
                {texte}
              </button>
            ))}
          </div>
        </div>
      )}
    </Repliable>
  );
}

/** A value beside its caption, or below it where it is long. */
function Detail({ nom, children }: { nom: string; children: ReactNode }) {
  // On Tailwind's default scale the two bases are 7rem and 10rem with a gap of 0.75rem, so from
  // 17.75rem of width they share a line; below that the value wraps under its caption.
  return (
    <div className="flex flex-wrap gap-x-3 gap-y-1">
      <dt className="flex-1 basis-28 text-sm text-muted">{nom}</dt>
      <dd className="flex-[1.5] basis-40">{children}</dd>
    </div>
  );
}

/** French in every language. */
function Mode({ mode }: { mode: string }) {
  // The last branch takes every mode but 'groupe' and 'binome', so an unknown one reads as
  // individual. An empty mode does not get here, since the row tests it first.
  const [texte, titre, couleur] =
    mode === 'groupe'
      ? (['Groupe', 'Cours en groupe', 'purple'] as const)
      : mode === 'binome'
        ? (['Binôme', 'Cours en binôme', 'warning'] as const)
        : (['Indiv.', 'Cours individuel', 'neutral'] as const);
  // The lang attribute tells screen readers to speak French on an Arabic or English page, and bdi
  // keeps the word's direction apart from its surroundings.
  return (
    <Badge color={couleur}>
      <bdi lang="fr" title={titre}>
        {texte}
      </bdi>
    </Badge>
  );
}
