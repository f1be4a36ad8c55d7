/*
 * Prepares the paper version of a salary month. Payslip waits for the browser's print events and
 * mounts Sheet into the body just for the printing, so nothing is computed for it before. Sheet
 * splits the lessons into counted and not counted, and hands each group to the same table, whose
 * last column depends on whether a rate is given.
 */
import { useEffect, useState } from 'react';
import { createPortal, flushSync } from 'react-dom';
import { auCentime, ecrireMontant } from '../../l10n/money';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Isole } from '../../ui/isolated';
import { Tableau } from '../../ui/table';
import { Account } from './account';
import { lessonLists, stateOfLesson } from './lesson-lists';
import { formatLesson } from './lessons-of-month';
import type { SalaryDetailCourse } from './salary-engine';
import type { SalaryMonth } from './salary-period';
import type { SalaryMonthData } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

interface Props {
  data: SalaryMonthData;
  month: SalaryMonth;
  /** The teacher's. */
  name: string;
}

/** What goes onto paper in the page's place, however the printing began. It is drawn for that moment only. */
export function Payslip(props: Props) {
  const [printing, setPrinting] = useState(false);
  useEffect(() => {
    // The browser takes its picture of the page once the handlers of beforeprint have returned. An
    // ordinary state update could be drawn after that, and the sheet would be missing from the
    // paper; flushSync has it in the document before the handler ends.
    const begin = () => flushSync(() => setPrinting(true));
    const end = () => setPrinting(false);
    window.addEventListener('beforeprint', begin);
    window.addEventListener('afterprint', end);
    // The same two function objects have to be passed here as above, otherwise the listeners would
    // stay behind after the page is left.
    return () => {
      window.removeEventListener('beforeprint', begin);
      window.removeEventListener('afterprint', end);
    };
  }, []);
  // The body as parent takes the sheet out of the page's own markup, so the two can be shown and
  // hidden independently. While nothing is printed, the result is false, which React draws as
  // nothing.
  return printing && createPortal(<Sheet {...props} />, document.body);
}

function Sheet({ data, month, name }: Props) {
  const { t, site, monthName, dayOf } = useSalaryTexts();
  // Uses the same split as the lists on screen, so that paper and page agree on which lessons
  // count.
  const { counted, notCounted } = lessonLists(data.detail.courses, false, 0);
  return (
    <article className="sur-papier hidden print:block">
      <h1 className="text-xl font-semibold">{site('tch.sal.payslip')}</h1>
      <p>
        <bdi>{name}</bdi> · {monthName(month)}
      </p>
      <p>
        {site('tch.sal.hourlyRate')} : <Isole>{ecrireMontant(data.summary!.hourlyRate, 'EGP')} / h</Isole>
      </p>
      {data.paidAt && <p>{t.paidOn(dayOf(data.paidAt))}</p>}
      <div className="my-6 border-y border-line">
        <Account data={data} />
      </div>
      {data.otherLessons && <p>{t.otherLessons}</p>}
      <Lessons titre={t.counted} lessons={counted} rate={data.otherLessons ? undefined : data.summary!.hourlyRate} />
      <Lessons titre={t.notCounted} lessons={notCounted} />
    </article>
  );
}

/**
 * With a rate, the last column is money; without one, it is the lesson's state. The counted
 * lessons lose their rate when data.otherLessons is set, so that no amounts are printed beside an
 * account they don't belong to.
 */
function Lessons({ titre, lessons, rate }: { titre: string; lessons: SalaryDetailCourse[]; rate?: number }) {
  const { t, site } = useSalaryTexts();
  const subject = useSubjectLabel();
  // An empty group leaves out its heading as well, not just the rows.
  if (lessons.length === 0) return null;
  // The test is for undefined, not for truth: a rate of 0 still gives an amount column, with 0.00
  // in it. Each lesson is rounded by itself: 50 minutes at 100 an hour print as 83.33, and three
  // of them add up to 249.99, not 250.
  const last = site(rate === undefined ? 'tch.sal.reasonCol' : 'tch.sal.amountCol');
  return (
    <section className="mt-6">
      <h2 className="font-semibold">
        {titre} ({lessons.length})
      </h2>
      <Tableau
        colonnes={[
          site('tch.sal.dateCol'),
          site('tch.sal.subjectCol'),
          site('tch.sal.studentCol'),
          site('tch.sal.durationCol'),
          last,
        ]}
      >
        {lessons.map((lesson) => {
          // May be empty for a lesson without a particular state; its cell then stays blank.
          const state = stateOfLesson(lesson);
          return (
            <tr key={lesson.id}>
              <td>{formatLesson(lesson.date, t.langue)}</td>
              <td>{subject(lesson.subject)}</td>
              <td>
                <bdi>{lesson.studentName}</bdi>
              </td>
              <td>
                <Isole>{lesson.durationMin} min</Isole>
              </td>
              <td>
                {rate === undefined ? (
                  state && t.state[state][0]
                ) : (
                  <Isole>{auCentime((lesson.durationMin * rate) / 60).toFixed(2)}</Isole>
                )}
              </td>
            </tr>
          );
        })}
      </Tableau>
    </section>
  );
}
