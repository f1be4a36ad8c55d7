/*
 * Shows a student the marks that teachers have given. One load of exams feeds both the averages at
 * the top and the history below, which is folded by month; averages and groups are worked out
 * again at each render. The rows come newest first from the query and nothing here sorts them
 * again, so the order of months and cards rests on it. A missing mark stays null down to SurVingt,
 * which writes a dash, so a zero still shows as a mark.
 */
import { CalendarDays, GraduationCap, type LucideIcon, Mic, Pencil, UserRound } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatMediumDate, formatMois } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { SectionCard } from '../../ui/cards';
import { badge, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { Isole, TexteLibre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Progression } from '../../ui/progress-bar';
import { useDonnees } from '../../ui/use-donnees';
import { ecrireMoyenne, gradeMention, moyenne, scoreColor, TONE_CLASSES } from '../levels/grade-scale';
import { localizeLevel, localizeProgram } from '../levels/study-programs';
import { moyennes, parMois } from './averages';
import { type Evaluation, fetchStudentEvaluations } from './evaluations-service';
import { MY_GRADES_TEXTS } from './my-grades-texts';

/** All marks that teachers have given a student. */
export default pourEleves(function MyGradesPage({ user }) {
  const t = MY_GRADES_TEXTS[useLangueAppli()];
  // The load reads `user.id`, so the id is also in the list after it; another value used in the
  // load would have to join it. The last list names the table that the load reads.
  const etat = useDonnees(() => fetchStudentEvaluations(user.id), [user.id], ['student_evaluations']);
  // An empty list in place of null spares the count and the grouping a check. Bilan gets
  // `etat.donnees` itself, because it must tell "not known" (a dash) from "no exam" (0).
  const evaluations = etat.donnees ?? [];
  // The list is empty before anything has loaded, too, so `vide` alone doesn't mean that the
  // student has no marks: EtatListe gets `etat` beside it. The first group starts open, which is
  // the latest month thanks to the order of the query.
  return (
    <div className="flex flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={GraduationCap} />
      <Bilan evaluations={etat.donnees} />
      <EtatListe
        etat={etat}
        vide={evaluations.length === 0 && <EmptyState icon={GraduationCap} title={t.empty} description={t.emptyDesc} />}
      >
        <SectionCard
          title={t.history}
          icon={CalendarDays}
          action={<span className={`${badge} bg-surface`}>{evaluations.length}</span>}
          padded={false}
        >
          <div className="divide-y divide-line">
            {parMois(evaluations).map(([mois, duMois], rang) => (
              <Repliable
                key={mois}
                titre={<Mois mois={mois} nombre={duMois.length} />}
                ouvert={rang === 0}
                padded={false}
              >
                <div className="grid gap-px border-t border-line bg-line sm:grid-cols-2">
                  {duMois.map((evaluation) => (
                    <Note key={evaluation.id} evaluation={evaluation} />
                  ))}
                </div>
              </Repliable>
            ))}
          </div>
        </SectionCard>
      </EtatListe>
    </div>
  );
});

function Mois({ mois, nombre }: { mois: string; nombre: number }) {
  const langue = useLangueAppli();
  // `block` is needed: CSS applies first-letter styles to block containers, not to an inline span.
  return (
    <span className="block first-letter:uppercase">
      {formatMois(mois, langue)} ({nombre})
    </span>
  );
}

/** The averages; a dash while they aren't known. */
function Bilan({ evaluations }: { evaluations: Evaluation[] | null }) {
  const t = MY_GRADES_TEXTS[useLangueAppli()];
  // Null and an empty list give the same here: three null means, thus three dashes. Only the
  // number of exams differs between the two.
  const { ecrit, oral, generale } = moyennes(evaluations ?? []);
  // `??` keeps the 0 of a loaded but empty list, where `||` would turn it into a dash. The bar
  // wants per cent, so a mark out of 20 is taken times 5: 15.5 fills 77.5, and no mean leaves it
  // at 0.
  return (
    <section className={`${carte} p-4`}>
      <dl className="flex flex-wrap gap-3 *:flex-1 *:basis-16">
        <GradeStatTile label={t.nbExams} value={evaluations?.length ?? '—'} />
        <GradeStatTile label={t.avgWritten} value={<SurVingt note={ecrit} />} />
        <GradeStatTile label={t.avgOral} value={<SurVingt note={oral} />} />
      </dl>
      <dl className="my-2 flex flex-wrap items-baseline justify-between gap-x-3 border-t border-line pt-2">
        <dt className="font-semibold">{t.avgAll}</dt>
        <dd className="text-2xl font-semibold">
          <SurVingt note={generale} />
        </dd>
      </dl>
      <Progression pourCent={(generale ?? 0) * 5} />
    </section>
  );
}

function GradeStatTile({ label, value }: { label: string; value: ReactNode }) {
  return (
    <div className="flex flex-col justify-between">
      <dt className="text-xs font-semibold text-muted">{label}</dt>
      <dd className="text-lg font-semibold">{value}</dd>
    </div>
  );
}

/** "12.33/20"; a dash without a mark. */
function SurVingt({ note }: { note: number | null }) {
  // Only null is a missing mark; 0 goes on and is written as 0/20.
  if (note === null) return '—';
  // `Number` drops the zeros that `toFixed` adds: 14.5 becomes "14.50" and then 14.5, while 46 / 3
  // stays 15.33. `ecrireMoyenne`, used on the cards for an exam's mean, keeps "14.50".
  return (
    <Isole>
      {Number(note.toFixed(2))}
      <span className="text-sm font-normal">/20</span>
    </Isole>
  );
}

function Note({ evaluation }: { evaluation: Evaluation }) {
  const langue = useLangueAppli();
  const t = MY_GRADES_TEXTS[langue];
  const { programId, programLabel, level, examDate, writtenScore, oralScore, teacherName, comment } = evaluation;
  // The mean of this exam's own marks: written 14 and oral 17 give 15.5, written 14 without an
  // oral gives 14.
  const retenue = moyenne([writtenScore, oralScore]);
  // Worked out even without a mark, where it yields the dash label; the block that shows it is
  // left out then.
  const mention = gradeMention(retenue, langue);
  // With an odd number of cards the last one spans both columns; otherwise the line-coloured
  // ground of the grid would show through as an empty cell. The teacher's name may be absent or
  // empty, and `||` covers both. `bdi` keeps a name in another writing direction from reordering
  // the text around it.
  return (
    <article className="flex flex-col gap-3 bg-surface p-4 sm:last:odd:col-span-2">
      <header className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
        <h3 className="font-semibold">
          <TexteLibre>{localizeProgram(programId, programLabel, langue)}</TexteLibre>
        </h3>
        {level && <Badge color="blue">{localizeLevel(level, langue)}</Badge>}
        <span className="ms-auto text-sm text-muted">{formatMediumDate(examDate, langue)}</span>
      </header>
      <dl className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,7rem),1fr))] gap-3">
        <Epreuve icon={Pencil} label={t.written} note={writtenScore} />
        <Epreuve icon={Mic} label={t.oral} note={oralScore} />
      </dl>
      {retenue !== null && (
        <div className={`rounded-control px-3 py-2 ${TONE_CLASSES[mention.tone]}`}>
          <p className="flex flex-wrap justify-between gap-x-3 text-sm">
            <span>{t.appreciation}</span>
            <span>
              {t.average} : <Isole>{ecrireMoyenne(retenue)}</Isole>
            </span>
          </p>
          <p className="font-semibold">{mention.label}</p>
        </div>
      )}
      <p className="flex gap-2 text-sm text-muted">
        <UserRound className="size-4 shrink-0" />
        <span className="min-w-0">
          <bdi>{teacherName || '—'}</bdi>
          {comment && (
            <>
              {' '}
              · « <TexteLibre className="text-ink">{comment}</TexteLibre> »
            </>
          )}
        </span>
      </p>
    </article>
  );
}

/**
 * Renamed to a capital because JSX takes a lower-case tag for an HTML element.
 */
function Epreuve({ icon: Signe, label, note }: { icon: LucideIcon; label: string; note: number | null }) {
  // A missing mark gets muted text without the coloured pill, so the dash doesn't look like a
  // mark.
  return (
    <div className="flex flex-wrap items-center gap-x-2 text-sm">
      <dt className="flex items-center gap-1.5 text-muted">
        <Signe className="size-4" />
        {label}
      </dt>
      <dd className={note === null ? 'text-muted' : `rounded-mark px-2 py-1 font-semibold ${scoreColor(note)}`}>
        <SurVingt note={note} />
      </dd>
    </div>
  );
}
