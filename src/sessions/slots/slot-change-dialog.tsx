import { useState } from 'react';
import { mayBeDone } from '../../core/client/failure';
import type { HoraireHebdo } from '../../core/time/paris';
import { useDisplayTimezone } from '../../core/time/use-display-timezone';
import { fullDayNames } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { timezoneLabel } from '../../l10n/time-zones';
import { BoutonRetourChoix } from '../../ui/back-to-choices';
import { BoutonOccupe } from '../../ui/busy-button';
import { Segments } from '../../ui/choice';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { useEnvoi } from '../../ui/use-envoi';
import { ChoixDuPlanning, usePlanningDuProf } from './planning-choice';
import { type LigneDePlanning, PlanningEcrit, SousTitreDeSession, type SessionAChanger } from './session-lines';
import { createSlotChangeRequest } from './slot-change-service';
import {
  type ActionDeCreneau,
  type Choix,
  type Depart,
  avecAction,
  avecLongueur,
  avecNombre,
  choixInitial,
  choixReporte,
  compter,
  dureesAChoisir,
  manque,
  planningDemande,
} from './slot-change-draft';
import { SLOT_CHANGE_TEXTS } from './slot-change-texts';
import { type WeeklySlot, formatSlotLabel, humanDuration, memeHeure, normalizeWeeklySlots } from './weekly-slots';

interface Props {
  kind: Depart['kind'];
  session: SessionAChanger & {
    /** Lessons that are still to come. */
    remainingCourses: number;
    /** How long they are together. */
    remainingMinutes: number;
    /** When they are, on the Paris clock: as they move, they stand in nobody's way. */
    lessonTimes: readonly HoraireHebdo[];
  };
  studentId: string;
  onClose: () => void;
  onSent?: () => void;
  backLabel?: string;
}

const titre = 'font-semibold';

function departDe(kind: Depart['kind'], { weeklySlots, courseDurationMin }: SessionAChanger): Depart {
  const current = normalizeWeeklySlots(weeklySlots, courseDurationMin);
  return { kind, current, lengthNow: current[0]?.durationMin || courseDurationMin || 60 };
}

/** Asks for other weekly lesson times, or for more or fewer of them. The site accepts at once. */
export function SlotChangeDialog({ kind, session, studentId, onClose, onSent, backLabel }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(SLOT_CHANGE_TEXTS, langue);
  const { mdp } = useTextesAppli();
  const { tz, isReference } = useDisplayTimezone();

  const [ouvert] = useState(() => new Date());
  // From the first choice on, news of the session change nothing under the student's hands.
  const [commence, setCommence] = useState<{ depart: Depart; choix: Choix } | null>(null);
  const [motif, setMotif] = useState('');
  const [sansReponse, setSansReponse] = useState(false);
  const envoi = useEnvoi();
  const planning = usePlanningDuProf(session.teacherId, studentId);

  const depart = commence?.depart ?? departDe(kind, session);
  const choix = commence?.choix ?? choixInitial(depart);
  const { current, lengthNow } = depart;
  const { actions, length, picks } = choix;
  const comptes = compter(depart, choix);
  const { perWeekNow, target, toAdd, toRemove, toPick } = comptes;
  const demande = planningDemande(depart, choix, tz, ouvert);
  const probleme = manque(depart, choix, demande);
  const libelle = (creneau: WeeklySlot) =>
    formatSlotLabel(creneau, fullDayNames(langue), length ?? undefined, tz, ouvert);
  const marques = (action: ActionDeCreneau) => current.filter((_, i) => actions[i] === action);

  const horsCreneaux = session.lessonTimes.filter((heure) => !current.some((creneau) => memeHeure(creneau, heure)));

  function changer(suite: Choix) {
    envoi.dire(null);
    setCommence({ depart, choix: suite });
  }

  async function envoyer() {
    const change = {
      sessionId: session.id,
      studentId,
      kind,
      currentSlots: [...current],
      lessonTimes: session.lessonTimes,
      requestedSlots: demande,
      currentDaysPerWeek: perWeekNow,
      requestedDaysPerWeek: target,
      reason: motif,
    };
    const reussi = () => {
      onSent?.();
      onClose();
    };
    const resultat = await envoi.envoyer(() => createSlotChangeRequest(change, sansReponse), {
      reussi,
      echec: t.error,
      entreTemps: (weeklySlots) => {
        const apres = departDe(kind, { ...session, weeklySlots });
        setCommence({ depart: apres, choix: choixReporte(choix, depart, apres) });
      },
    });
    if (resultat.success) return;
    setSansReponse(mayBeDone(resultat));
    void planning.recharger(); // somebody else may have taken the time
  }

  const actuelles = current.length > 0 ? [...new Set(current.map(({ durationMin }) => durationMin))] : [lengthNow];
  const actuelle = actuelles.length === 1 ? lengthNow : null;
  const nouvelle = length === actuelle ? null : length;
  const temps = humanDuration(session.remainingMinutes);
  // A time must be free for the longest lesson that may come there.
  const aChoisir = Math.max(0, ...dureesAChoisir(depart, choix)) || lengthNow;
  const longueurs = [...new Set([...actuelles, 30, 60])].sort((a, b) => a - b);
  const redecoupe =
    nouvelle && ([temps, Math.ceil(session.remainingMinutes / nouvelle), humanDuration(nouvelle)] as const);
  const lignes: LigneDePlanning[] = [
    ...demande.map((creneau) => ({
      texte: libelle(creneau),
      etat: creneau.nouveau ? ('new' as const) : ('kept' as const),
    })),
    ...marques('drop').map((creneau) => ({ texte: libelle(creneau), etat: 'removed' as const })),
  ];

  return (
    <Dialogue
      titre={t.titles[kind]}
      sousTitre={<SousTitreDeSession session={session} />}
      fermer={onClose}
      envoi={envoi}
      large
      message={
        envoi.message ||
        (probleme && <p className="text-sm text-muted">{t.missing[probleme]({ ...comptes, picked: picks.length })}</p>)
      }
      annuler={t.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          texte={t.send}
          texteOccupe={mdp.sending}
          disabled={planning.donnees === null || probleme !== null}
          onClick={() => void envoyer()}
        />
      }
    >
      <div className="flex flex-col gap-6">
        {backLabel && <BoutonRetourChoix label={backLabel} onClick={onClose} />}

        {kind === 'frequency_change' && (
          <section className="flex flex-col gap-2">
            <div className="flex flex-wrap items-baseline justify-between gap-x-3">
              <h3 className={titre}>{t.wantedNumber}</h3>
              <p className="text-sm text-muted">{t.currentNumber(perWeekNow)}</p>
            </div>
            <Segments
              libelle={t.wantedNumber}
              libelleCache
              valeur={target}
              options={[1, 2, 3, 4, 5, 6, 7].map((n) => ({
                valeur: n,
                texte: n,
                detail: n === perWeekNow ? t.currentMark : undefined,
              }))}
              changer={(n) => changer(avecNombre(choix, n))}
            />
            <p className="text-sm text-muted">
              {toAdd > 0
                ? t.more(perWeekNow, target, toAdd)
                : toRemove > 0
                  ? t.fewer(perWeekNow, target, toRemove)
                  : t.sameNumber}
            </p>
          </section>
        )}

        <section className="flex flex-col gap-3">
          <h3 className={titre}>
            {t.currentSlots}
            {!isReference && ` (${timezoneLabel({ isReference }, langue)})`}
          </h3>
          {current.length === 0 && <p className="text-muted">—</p>}
          {current.map((creneau, i) => (
            <CurrentSlotRow
              key={i}
              libelle={libelle(creneau)}
              action={actions[i]!}
              actions={toRemove > 0 ? ['keep', 'change', 'drop'] : ['keep', 'change']}
              textes={t.actions}
              changer={(action) => changer(avecAction(choix, i, action))}
            />
          ))}
          <p className="text-sm text-muted">
            <TexteChiffre>
              {`${t.remaining(session.remainingCourses)} — ${redecoupe ? t.reSplit(...redecoupe) : t.movedAsTheyAre(actuelles.map(humanDuration).join(' / '))}`}
            </TexteChiffre>
          </p>
        </section>

        <section className="flex flex-col gap-2">
          <h3 className={titre}>{t.length}</h3>
          <Segments
            libelle={t.length}
            libelleCache
            valeur={length ?? actuelle}
            options={longueurs.map((minutes) => ({
              valeur: minutes,
              texte: <TexteChiffre>{humanDuration(minutes)}</TexteChiffre>,
              detail: minutes === actuelle ? t.currentLengthMark : undefined,
            }))}
            changer={(minutes) => changer(avecLongueur(choix, minutes))}
          />
          {redecoupe && (
            <p className="text-sm text-muted">
              <TexteChiffre>{t.lengthNote(...redecoupe)}</TexteChiffre>
            </p>
          )}
        </section>

        <ChoixDuPlanning
          titre={toPick > 0 ? t.pickHeading(toPick, humanDuration(aChoisir)) : t.nothingToPick}
          planning={planning}
          professeur={session.teacherName}
          langue={langue}
          maintenant={ouvert}
          siens={marques('change')}
          rendus={[...marques('change'), ...marques('drop'), ...horsCreneaux]}
          duree={aChoisir}
          choisis={picks}
          maximum={toPick}
          changer={(suite) => changer({ ...choix, picks: suite })}
        />

        {(picks.length > 0 || actions.includes('drop')) && (
          <PlanningEcrit titre={t.requestedSchedule} lignes={lignes} etats={t.tags} />
        )}
        <MotifFacultatif
          libelle={t.reason}
          placeholder={t.reasonExample}
          rows={2}
          maxLength={400}
          value={motif}
          onChange={(e) => setMotif(e.target.value)}
        />
        <Message ton="amber">
          <TexteChiffre>{t.notice24h}</TexteChiffre>
        </Message>
      </div>
    </Dialogue>
  );
}

/** One current lesson time, and what becomes of it. */
export function CurrentSlotRow({
  libelle,
  action,
  actions,
  textes,
  changer,
}: {
  libelle: string;
  action: ActionDeCreneau;
  actions: readonly ActionDeCreneau[];
  textes: Record<ActionDeCreneau, string>;
  changer: (action: ActionDeCreneau) => void;
}) {
  return (
    <div className="flex flex-col gap-1.5 sm:flex-row sm:items-center">
      <p className={`sm:flex-1 ${action === 'drop' ? 'text-muted line-through' : ''}`}>
        <TexteChiffre>{libelle}</TexteChiffre>
      </p>
      <Segments
        libelle={libelle}
        libelleCache
        valeur={action}
        options={actions.map((valeur) => ({ valeur, texte: textes[valeur] }))}
        changer={changer}
        className="sm:w-3/5"
      />
    </div>
  );
}
