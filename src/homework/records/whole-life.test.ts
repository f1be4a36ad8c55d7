/*
 * Takes one exam that is already handed in through its life on a test backend, and after each
 * action compares what the student's and the teacher's lists say of it. Actions go through the
 * services, and the lists are read afresh each time. The steps share that one exam, so each starts
 * from the state the last one left, and their order can't be changed.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { homeworkId } from '../../../backend/demo/homework';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

// The step that marks page by page needs some PDF to send, not a drawn one, so a constant stands
// in for the builder.
vi.mock('../correction/annotated-pdf', () => ({ buildAnnotatedPdf: async () => new Blob(['%PDF']) }));

let page: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  page = await openTestPage();
});
afterAll(() => page.backend.close());

const [ADAM, MARIAM, EXAM] = [person('adam'), person('mariam'), homeworkId('examen envoyé')];

it('an exam is the same on all lists at each step of its life', async () => {
  const { submitHomework } = await import('./homework-service');
  const { fetchStudentWork } = await import('./student-work');
  const { etatRemise, fichiersAttendus, isCorrected, repondueLe } = await import('./answers');
  const { studentExams } = await import('./student-exams');
  const { fetchExamsToSend, sendCorrectedExam } = await import('../papers/corrected-exams-service');
  const { countUnseenHomeworks } = await import('../review/unseen-homeworks');
  const { sendCorrection } = await import('../correction/send-correction');
  const review = await import('../review/homework-review-service');
  await page.signIn('admin@nuvrel.test'); // may do what either side does: rights have tests of their own

  const received = async () =>
    (await review.fetchTeacherReceivedHomeworks(MARIAM)).find(({ homeworkId: id }) => id === EXAM)!;
  // The exam itself is still unseen at the start and is taken off here, so the last value of
  // `lists` is 1 while it is unseen and 0 once it isn't.
  const unseenBefore = (await countUnseenHomeworks(MARIAM)) - 1;
  async function lists() {
    const exams = studentExams(await fetchStudentWork(ADAM), () => false);
    const { etat, homework } = exams.find(({ id }) => id === EXAM)!;
    const work = await received();
    return [
      etatRemise(homework!.mySubmission!, 'examen') + (fichiersAttendus(homework!.mySubmission!) ? ', asked' : ''),
      etat,
      isCorrected(work, 'examen') ? 'corrected' : work.readAt ? 'read' : 'new',
      (await fetchExamsToSend(MARIAM)).some(({ homeworkId: id }) => id === EXAM) ? 'to send' : 'sent',
      (await countUnseenHomeworks(MARIAM)) - unseenBefore,
    ];
  }

  const at = () => new Date().toISOString();
  const teacher = { id: MARIAM, name: 'Mariam Hassan' };
  // What the teacher has on screen when acting: the pages and the time of the last review. It is
  // read just before each action, so no step acts on an outdated view.
  const seen = async () => {
    const { attachmentUrls: pages, reviewedAt: seenReviewedAt, submissionId, studentId } = await received();
    return { pages, seenReviewedAt, submissionId, studentId, teacherId: MARIAM };
  };
  // Keeps the earlier pages and adds the first one's address with the present count behind it,
  // which grows by one each time, so the new address differs from those before.
  const addPage = async () => {
    const before = (await received()).attachmentUrls;
    const homework = { id: EXAM, title: 'Contrôle', teacherId: MARIAM, courseId: null };
    return submitHomework({ homework, studentId: ADAM, pages: [...before, `${before[0]}?${before.length}`], at: at() });
  };
  const open = async () => review.markHomeworkSubmissionRead(await received(), MARIAM);
  const mark = async (score: number | null, note: string) =>
    review.teacherReviewSubmission({ ...(await seen()), score, note });
  const missing = async () => review.confirmHomeworkReception({ ...(await seen()), status: 'incomplete' });
  const tool = async () => {
    const { attachmentUrls: originalUrls, submissionId: sourceId, ...work } = await received();
    const marks = { originalUrls, pages: [], annotations: {}, rotations: {}, note: '', seenAnswerAt: repondueLe(work) };
    const exam = { homeworkId: EXAM, subject: null };
    return sendCorrection({ ...work, ...marks, sourceId, teacher, kind: 'exam', title: '', studentLink: '', exam });
  };
  // The target comes from the exams still to send, so this step needs the page added just before;
  // after `marked page by page` alone the exam is off that list.
  const photo = async () => {
    const target = (await fetchExamsToSend(MARIAM)).find(({ homeworkId: id }) => id === EXAM)!;
    const copy = { id: crypto.randomUUID(), photoUrls: ['p'], teacherNote: null, teacher, at: at() };
    return sendCorrectedExam({ ...target, ...copy });
  };

  // The five values follow the order in `lists`. A mark or remark corrects the exam but leaves it
  // `to send`; only corrected pages, from the tool or by photo, make it `sent`. A further page
  // from the student undoes both.
  for (const [step, act, ...said] of [
    ['opened', open, 'sent', 'copie_envoyee', 'read', 'to send', 0],
    ['files are missing', missing, 'incomplete, asked', 'copie_envoyee', 'read', 'to send', 0],
    ['they come', addPage, 'sent', 'copie_envoyee', 'new', 'to send', 1],
    ['a mark', () => mark(15, ''), 'corrected', 'corrige', 'corrected', 'to send', 0],
    ['a page that nobody asked for', addPage, 'sent', 'copie_envoyee', 'new', 'to send', 1],
    ['a remark', () => mark(null, 'Bien'), 'corrected', 'corrige', 'corrected', 'to send', 0],
    ['files are missing all the same', missing, 'corrected, asked', 'corrige', 'corrected', 'to send', 0],
    ['they come, too', addPage, 'sent', 'copie_envoyee', 'new', 'to send', 1],
    ['marked page by page', tool, 'corrected', 'corrige', 'corrected', 'sent', 0],
    ['one more page', addPage, 'sent', 'copie_envoyee', 'new', 'to send', 1],
    ['returned by photo', photo, 'corrected', 'corrige', 'corrected', 'sent', 0],
  ] as const) {
    expect(await act()).toMatchObject({ success: true });
    // The step's name is in both arrays so that a failure shows where in the sequence the lists
    // went apart.
    expect([step, ...(await lists())]).toEqual([step, ...said]);
  }
});
