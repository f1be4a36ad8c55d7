/*
 * Renders the exam cards and the choice of an exam to plain HTML and looks for words in it, so no
 * effect runs and nothing is clicked. The records hold only the fields a case needs and are cast
 * to the full types. For the cards they pass through `buildStudentExam`, so that the state is
 * worked out from the submission and the dates rather than set by hand.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it, vi } from 'vitest';
import type { HomeworkSubmission, StudentHomework } from '../records/homework';
import { buildStudentExam } from '../records/student-exams';
import { CarteExamen } from './exam-cards';
import { QuelExamen } from './which-exam';

// The app's client looks for one as soon as it is loaded.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

/**
 * A submission without score or files; what a case passes in comes last and wins.
 */
const remise = (plus: Partial<HomeworkSubmission>) =>
  ({ submittedAt: '2026-12-10T10:00:00Z', score: null, attachmentUrls: [], ...plus }) as HomeworkSubmission;

// Each form of the card places the teacher's files itself, so one case would not vouch for the
// others.
it.each([
  ['to be taken', null],
  ['handed in', remise({})],
  ['corrected', remise({ reviewedAt: '2026-12-12T10:00:00Z' })],
])('an exam that is %s offers the files that the teacher gave with it', (_state, mySubmission) => {
  const attachments = [{ url: 'https://nuvrel.test/sujet.pdf', name: 'Le sujet.pdf' }];
  const devoir = { id: 'e', kind: 'examen', title: 'Contrôle', createdAt: '2026-12-01T10:00:00Z', attachments };
  const examen = buildStudentExam({ ...devoir, mySubmission } as unknown as StudentHomework, []);
  const carte = renderToStaticMarkup(<CarteExamen examen={examen} envoyer={vi.fn()} lire={vi.fn()} />);
  expect(carte).toContain('Le sujet.pdf');
});

it('two exams of the same half and day are told apart by their papers', () => {
  const moitie = { kind: 'examen', examLevel: '2', examPart: 'first_half', courseAt: '2026-12-10T10:00:00Z' };
  const donnees = ['Niveau 2 — Première moitié', 'Niveau 2 — Examen de rattrapage'].map(
    (bookTitle, i) => ({ ...moitie, id: `${i}`, bookTitle }) as StudentHomework,
  );
  const question = renderToStaticMarkup(
    <QuelExamen examens={{ donnees, erreur: false }} choisi={null} choisir={vi.fn()} />,
  );
  // Three pieces mean that the words occur exactly twice.
  expect(question.split('Première moitié')).toHaveLength(3);
  expect(question).toContain('Examen de rattrapage');
});

// The closing tag in the second text makes sure that the words end a button and are not mere text.
it.each([
  ['can’t be sent yet', false, 'sera possible le jour de votre cours'],
  ['can be sent where its pages wait on this device', true, 'Pages pas encore envoyées : continuer</button>'],
])('an exam that was put off until next week %s', (_case, attend, expected) => {
  // Counted from now, so that the lesson still lies ahead whenever the test runs.
  const courseAt = new Date(Date.now() + 7 * 86_400_000).toISOString();
  const devoir = { id: 'e', kind: 'examen', title: 'Contrôle', createdAt: '2026-12-01T10:00:00Z', attachments: [] };
  const examen = buildStudentExam({ ...devoir, courseAt, mySubmission: null } as unknown as StudentHomework, []);
  const carte = renderToStaticMarkup(<CarteExamen examen={examen} attend={attend} envoyer={vi.fn()} lire={vi.fn()} />);
  expect(carte).toContain(expected);
  // React writes a disabled button this way. None may show, even where sending has to wait.
  expect(carte).not.toContain('disabled=""');
});
