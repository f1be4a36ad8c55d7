/*
 * Draws one chain of lesson dates. A lesson that never moved is a single line with its date and,
 * if known, its length. A moved one gets badges for the main reason, then a list from the first
 * date to the present one, in which every date but the last is struck through. The chain arrives
 * finished from buildRescheduleChains; only wording, tones and date format are chosen here.
 */
import type { RescheduleReason } from '../../core/lessons/course';
import { dateFormat } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { badge } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { FOND } from '../../ui/tones';
import { CHAIN_DATE_LOCALES, RESCHEDULE_CHAIN_TEXTS } from './reschedule-chain-texts';
import type { RescheduleChain } from './reschedule-chains';

/** "lun. 2 mars, 18:00" */
export const formatChainDate = dateFormat(
  { weekday: 'short', day: 'numeric', month: 'long', hour: '2-digit', minute: '2-digit' },
  (lang) => textPicker(CHAIN_DATE_LOCALES, lang),
);

/**
 * Partial on purpose: reasons without an entry fall back to the neutral tone in reasonBadgeTone.
 */
const TONS: Partial<Record<RescheduleReason, string>> = {
  absence_teacher: 'bg-rose-fill text-white',
  absence_student: FOND.amber,
  platform_issue: FOND.purple,
};

export function reasonBadgeTone(reason: RescheduleReason): string {
  return TONS[reason] ?? FOND.neutral;
}

/** The date of a lesson, or all the dates that it went through and why. */
export function RescheduleChainView({ chain }: { chain: RescheduleChain }) {
  const langue = useLangueAppli();
  const t = textPicker(RESCHEDULE_CHAIN_TEXTS, langue);
  const { hops, current, moved, headline } = chain;
  // The length goes through Boolean because React would print a bare 0.
  if (!moved) {
    return (
      <p>
        <strong>{formatChainDate(current.date, langue)}</strong>
        {Boolean(current.durationMin) && (
          <small className="text-muted">
            {' '}
            <Isole>({current.durationMin} min)</Isole>
          </small>
        )}
      </p>
    );
  }

  const dernier = hops.length - 1;
  // A moved chain has at least two hops, so the first is never also the last. With four hops the
  // labels are initial, change 1, change 2 and current.
  const etape = (i: number) => (i === 0 ? t.initial : i === dernier ? t.current : t.change(i));
  // The headline's reason stands in the badge, so a hop names its reason only when it differs. For
  // reasons "moved" then "absence_teacher", the badge tells of the teacher and only the second
  // date adds its own.
  return (
    <div className="flex flex-col gap-2">
      <p className="flex flex-wrap gap-1.5">
        {headline && <span className={`${badge} ${reasonBadgeTone(headline)}`}>{t.reasons[headline]}</span>}
        <Badge color="blue">{t.rescheduled}</Badge>
      </p>
      <ol className="flex flex-col gap-1.5">
        {hops.map(({ course, reason, endOfSession }, i) => (
          <li key={course.id}>
            <span className={`block text-xs ${i === dernier ? 'text-emerald-ink' : 'text-muted'}`}>{etape(i)}</span>
            {i === dernier ? (
              <strong>{formatChainDate(course.date, langue)}</strong>
            ) : (
              <s className="text-muted decoration-rose-fill">{formatChainDate(course.date, langue)}</s>
            )}
            {reason && reason !== headline && <span className="text-sm text-muted"> · {t.reasons[reason]}</span>}
            {endOfSession && <span className="text-sm text-muted"> · {t.endOfSession}</span>}
          </li>
        ))}
      </ol>
    </div>
  );
}
