import { CalendarClock, CalendarPlus, CalendarX, ChevronRight } from 'lucide-react';
import { intlLocale } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { carte, ligne } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { Message } from '../../ui/message';
import { SessionActionTile } from '../steps/session-action-tile';
import { textesAccueilEleve } from '../steps/steps-texts';
import {
  type ModeDeReport,
  type RattrapageRow,
  type SessionQuotaInfo,
  libelleSemaine,
  parisWeekBounds,
} from './absence-quota';
import { textesDeclarationAbsence } from './absence-texts';
import type { Exclusion } from './make-up-refusals';
import type { Eleve } from './use-absence-declaration';
import { useFreeStarts } from './use-free-starts';

interface Props {
  /** The request that the office has yet to decide on: until then no other can be made. */
  attente: RattrapageRow | null;
  choisir: (suite: ModeDeReport | 'quota_blocked') => void;
}

/** The user speaks for several who learn in the lesson. */
export function QuiSeraAbsent(props: {
  eleves: readonly Eleve[];
  peutEtreTous: boolean;
  choisir: (absents: readonly Eleve[]) => void;
}) {
  const { eleves, peutEtreTous, choisir } = props;
  const t = textesDeclarationAbsence[useLangueAppli()];
  const choix = eleves.map((eleve) => ({ cle: eleve.id, nom: <bdi>{eleve.nom}</bdi>, absents: [eleve] }));
  if (peutEtreTous) choix.push({ cle: 'tous', nom: <>{t.all}</>, absents: [...eleves] });
  return (
    <div className={`${carte} divide-y divide-line`}>
      {choix.map(({ cle, nom, absents }) => (
        <button key={cle} type="button" className={ligne} onClick={() => choisir(absents)}>
          <b className="min-w-0 flex-1">{nom}</b>
          <ChevronRight className="text-muted rtl:-scale-x-100" />
        </button>
      ))}
    </div>
  );
}

interface PropsDuReport extends Props {
  /** The user will be away, nobody else. */
  sienne: boolean;
  quota: SessionQuotaInfo | 'lecture' | null;
  /** The first lessons of the renewal stand where one would be added. */
  renouvelee: boolean;
}

/** How a lesson can be made up for that the student will miss. */
export function ChoixDuReport({ sienne, quota, renouvelee, attente, choisir }: PropsDuReport) {
  const langue = useLangueAppli();
  const t = textesDeclarationAbsence[langue];
  const choix = { disabledReason: attente && t.pendingWait, unavailableLabel: textesAccueilEleve[langue].unavailable };
  return (
    <>
      <Message ton="blue">{t.chooseIntro(sienne)}</Message>
      {quota && (
        <div className={`${carte} flex items-center justify-between gap-3 p-3`}>
          <div>
            <p className="font-semibold">{t.quotaLabel}</p>
            <p className="text-sm text-emerald-ink">{quota === 'lecture' ? '…' : t.remaining(quota.remaining)}</p>
          </div>
          <p className="text-xl font-semibold">
            <Isole>{quota === 'lecture' ? '…' : `${quota.used}/${quota.quota}`}</Isole>
          </p>
        </div>
      )}
      {attente && (
        <Message ton="amber">
          <b>{t.pendingAlreadyMode(attente.mode === 'end_of_session')}</b>
          <p>{t.pendingWaitLong}</p>
        </Message>
      )}
      <SessionActionTile
        icon={CalendarClock}
        label={t.opt1}
        desc={t.opt1Hint}
        {...choix}
        onClick={() => choisir('reschedule')}
      />
      {!renouvelee && (
        <SessionActionTile
          icon={CalendarPlus}
          label={t.opt2}
          desc={t.opt2Hint}
          {...choix}
          onClick={() => choisir('end_of_session')}
        />
      )}
    </>
  );
}

interface PropsCoursAjoute extends Props {
  /** The start of the lesson that the teacher missed. */
  manque: Date;
  teacherId: string;
  sessionId: string;
  courseDurationMin: number;
  /** What waits for the office is this very lesson. */
  demandee: boolean;
}

/**
 * A lesson that was added for one that the teacher missed can be held in that one's week instead. Where no time is left in
 * it, who can't come can still say so.
 */
export function ChoixDuCoursAjoute(props: PropsCoursAjoute) {
  const { manque, courseDurationMin, attente, demandee, choisir } = props;
  const langue = useLangueAppli();
  const t = textesDeclarationAbsence[langue];
  const semaine = libelleSemaine(manque, langue);
  const jour = manque.toLocaleDateString(intlLocale(langue), { weekday: 'long', day: '2-digit', month: 'long' });
  const { starts } = useFreeStarts(props, parisWeekBounds(manque), courseDurationMin, null);
  const complet = starts?.length === 0;
  return (
    <>
      <Message ton="blue">{renderBoldMarkup(t.teacherAbsentInfoHtml(jour, semaine))}</Message>
      {attente && (
        <Message ton="amber">
          <b>{t.pendingAlready}</b>
          <p>{t.pendingWait}</p>
        </Message>
      )}
      <SessionActionTile
        icon={CalendarClock}
        label={t.chooseAnotherDay}
        desc={t.chooseAnotherDayHint(semaine)}
        disabledReason={attente ? t.pendingWait : complet ? t.noneLeft(semaine) : null}
        unavailableLabel={textesAccueilEleve[langue].unavailable}
        onClick={() => choisir('reschedule')}
      />
      {complet && !demandee && (
        <SessionActionTile
          icon={CalendarX}
          label={t.declareNoMakeup}
          desc={t.declareAddedHint}
          onClick={() => choisir('quota_blocked')}
        />
      )}
    </>
  );
}

/** A lesson that is added after the session's last one: `date` says when, where the session has an end. */
export function CoursEnFinDeSession({ date }: { date: string | undefined }) {
  const t = textesDeclarationAbsence[useLangueAppli()];
  if (!date) return <Message ton="rose">{t.cannotComputeEnd}</Message>;
  return (
    <Message ton="blue">
      <b>{t.proposedDate}</b> {date}
      <p>{t.officeWillConfirm}</p>
    </Message>
  );
}

const RAISONS = { tard: 'cannotMakeup24h', quota: 'cannotMakeupQuota' } as const satisfies Record<Exclusion, string>;

/** Why a lesson can't be made up for. */
export function SansRattrapage(
  props: Pick<PropsDuReport, 'sienne'> & { exclusions: readonly Exclusion[]; quota: SessionQuotaInfo | null },
) {
  const { sienne, exclusions, quota } = props;
  const t = textesDeclarationAbsence[useLangueAppli()];
  const [premiere, autre] = exclusions;
  return (
    <Message ton="amber">
      {premiere && <b>{autre ? t.cannotMakeupBoth : t[RAISONS[premiere]]}</b>}
      {quota && exclusions.includes('quota') && <p>{renderBoldMarkup(t.quotaExceededHtml(quota.used, quota.quota))}</p>}
      <p>{renderBoldMarkup(t.stillDeclareHtml(sienne))}</p>
    </Message>
  );
}
