/*
 * Shows where a student's placement test stands and swaps the hand-in form for a receipt once it
 * is sent. The state is loaded by one hook and passed down, so a page that needs it too can share
 * a single load with the card. After a hand-in or a booking the card first changes its own copy of
 * the test, then loads it again, so the screen doesn't wait for the site.
 */
import { useEffect, useState } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import { trueNow } from '../../core/time/true-time';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonSecond } from '../../ui/classes';
import { Message, useMessage } from '../../ui/message';
import { type EtatDonnees, useDonnees } from '../../ui/use-donnees';
import { HandInForm, oublierPages } from './hand-in-form';
import { type EvalSubmissionStatus, fetchPlacementTest, type PlacementTest } from './placement-service';
import { PLACEMENT_TEXTS } from './placement-texts';
import { SlotRebookDialog } from './slot-rebook-dialog';

/**
 * Eight seconds for the notice that the pages have arrived.
 */
const CONFIRMATION_MS = 8_000;

export function usePlacementTest(): EtatDonnees<EvalSubmissionStatus> {
  // Null while nobody is signed in. The id is a dependency as well as the argument, so another
  // student's space loads another test.
  const eleve = useAuth().user?.id ?? null;
  return useDonnees(() => fetchPlacementTest(eleve), [eleve], ['registration_requests']);
}

/** For the top of a page: the placement test of a new student. Most have none, and see nothing. */
export function EvalExamCard() {
  return <PlacementTestCard etat={usePlacementTest()} />;
}

/** The test from "to hand in" to "sent", with the way to lesson times that have to be booked again. */
export function PlacementTestCard({ etat }: { etat: EtatDonnees<EvalSubmissionStatus> }) {
  const t = PLACEMENT_TEXTS[useLangueAppli()];
  const [message, dire] = useMessage();
  const test = etat.donnees;
  const remis = test?.found && test.state !== 'todo' ? test : null;
  // Stands before the early return because hooks must run in the same order at each render, and
  // because a test that is already assessed should still free its kept pages. The void keeps the
  // effect from returning a value that React would take for a cleanup.
  useEffect(() => void (remis && oublierPages(remis.studentId)), [remis]);
  if (!test?.found || test.state === 'done') return null;

  function devient(change: Partial<PlacementTest>) {
    // The test is checked again because the narrowing by the return above doesn't reach into a
    // function declaration.
    if (test?.found) etat.anticiper({ ...test, ...change });
    etat.recharger();
  }
  const maintenant = () => new Date(trueNow()).toISOString();

  return (
    <section className="flex flex-col gap-4">
      <Creneau test={test} reserve={() => devient({ slotReclaimedAt: maintenant() })} />
      {message}
      {test.state === 'sent' ? (
        <TestEnvoye test={test} />
      ) : (
        <HandInForm
          test={test}
          recharger={etat.recharger}
          remis={(filesCount) => {
            // Changing the state to "sent" takes the form off the screen at once. That is why the
            // confirmation belongs to this card: a message held by the form would go with it.
            devient({ state: 'sent', filesCount, submittedAt: maintenant() });
            dire('emerald', t.handedIn, CONFIRMATION_MS);
          }}
        />
      )}
    </section>
  );
}

function Creneau({ test, reserve }: { test: PlacementTest; reserve: () => void }) {
  const t = PLACEMENT_TEXTS[useLangueAppli()];
  const [choix, setChoix] = useState(false);
  const { studentId, state, slotReleasedAt, slotReclaimedAt } = test;
  // The order of the checks matters. A booking made again wins over the release, since both times
  // can be set together; without a release there is nothing to say.
  if (slotReclaimedAt) return <Message ton="emerald">{t.reclaimed}</Message>;
  if (!slotReleasedAt) return null;
  // An assessed test doesn't get this far, so this is the test still to hand in: no button yet, as
  // the site answers "test_first" to a booking before that.
  if (state !== 'sent') {
    return (
      <Message ton="amber">
        <h2 className="font-semibold">{t.released}</h2>
        <p>{t.releasedSendFirst}</p>
      </Message>
    );
  }
  return (
    <>
      <Message ton="amber">
        <h2 className="font-semibold">{t.released}</h2>
        <p>{t.releasedChoose}</p>
        <button type="button" onClick={() => setChoix(true)} className={`${boutonSecond} mt-3`}>
          {t.chooseSlot}
        </button>
      </Message>
      {choix && <SlotRebookDialog studentId={studentId} onClose={() => setChoix(false)} onDone={reserve} />}
    </>
  );
}

function TestEnvoye({ test }: { test: PlacementTest }) {
  const langue = useLangueAppli();
  const t = PLACEMENT_TEXTS[langue];
  return (
    <Message ton="emerald">
      <h2 className="font-semibold">{t.sentTitle}</h2>
      <p>{t.sentText(test.filesCount)}</p>
      {test.submittedAt && (
        <p className="mt-1">
          {t.sentOn} {formatDateHeure(test.submittedAt, langue)}
        </p>
      )}
    </Message>
  );
}
