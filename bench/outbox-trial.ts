/*
 * Plays one trial per seed on a single simulated phone, one after the other, and adds up what was
 * lost or doubled. A failing seed is printed with its log, so `outboxTrial(1, 42)` plays seed 42
 * alone.
 */
import { runTrial } from '../testing/outbox-trial/run-trial';
import { createPhone } from '../testing/simulated-phone';

/** Random use of the app against a failing backend, many times: nothing may be lost or doubled. */
export async function outboxTrial(runs = 150, first = 1): Promise<{ runs: number; lost: number; doubled: number }> {
  // `console.log` stays as it is, because the failing seeds are reported through it.
  const { info, warn, error } = console;
  const quiet = () => undefined;
  Object.assign(console, { info: quiet, warn: quiet, error: quiet });
  const phone = await createPhone();
  const result = { runs, lost: 0, doubled: 0 };
  try {
    for (let seed = first; seed < first + runs; seed += 1) {
      const { lost, doubled, log } = await runTrial(phone, seed);
      result.lost += lost.length;
      result.doubled += doubled.length;
      if (lost.length + doubled.length > 0) console.log([`seed ${seed}`, ...log, { lost, doubled }]);
    }
  } finally {
    await phone.end();
    Object.assign(console, { info, warn, error });
  }
  return result;
}
