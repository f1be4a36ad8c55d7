/*
 * Draws the dialog in which weekly lesson times are moved, added or dropped, and sends the
 * request. The state lives in useSlotChange, which supplies the starting point, the choice, the
 * counts, the resulting schedule and what is still missing. The controls derive a new choice with
 * avecNombre, avecAction or avecLongueur and pass it to changer. These three empty the picks, so
 * times picked in ChoixDuPlanning are lost when the number, an action or the length is set
 * afterwards. Sending stays disabled until the week is loaded and probleme is null.
 */
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { timezoneLabel } from '../../l10n/time-zones';
import { BoutonOccupe } from '../../ui/busy-button';
import { Segments } from '../../ui/choice';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { textesAccueilEleve } from '../steps/steps-texts';
import { ChoixDuPlanning } from './planning-choice';
import { type LigneDePlanning, PlanningEcrit, SousTitreDeSession } from './session-lines';
import { type ActionDeCreneau, avecAction, avecLongueur, avecNombre, dureesAChoisir } from './slot-change-draft';
import { SLOT_CHANGE_TEXTS } from './slot-change-texts';
import { type SlotChange, useSlotChange } from './use-slot-change';
import { type WeeklySlot, formatSlotLabel, humanDuration } from './weekly-slots';

/**
 * What the hook takes, plus the way out; all but onClose is handed to useSlotChange as it is.
 */
interface Props extends SlotChange {
  onClose: () => void;
}

/**
 * A class for the section headings, not a text; the titles themselves come from t.
 */
const titre = 'font-semibold';

/** Asks for other weekly lesson times, or for more or fewer of them. The site accepts at once. */
export function SlotChangeDialog({ onClose, ...props }: Props) {
  const { kind, session } = props;
  const langue = useLangueAppli();
  const t = textPicker(SLOT_CHANGE_TEXTS, langue);
  const { mdp } = useTextesAppli();
  const { tz, isReference } = useDisplayTimezone();
  // The one instant maintenant serves the labels and the week alike. With two different ones, a
  // clock change between them could put the same Paris time at two different hours.
  const { maintenant, depart, choix, changer, comptes, demande, probleme, planning, motif, setMotif, envoi, envoyer } =
    useSlotChange(props);

  const { current, lengthNow } = depart;
  // actions runs parallel to current, with the entry for a slot at the same index; marques and the
  // rows below rely on it.
  const { actions, length, picks } = choix;
  // toPick counts the slots marked 'change' and the added ones: with two slots, one of them
  // changed, and a target of 3, it is 1 + 1 = 2.
  const { perWeekNow, target, toAdd, toRemove, toPick } = comptes;
  // Takes a slot on the Paris clock and passes the user's zone along. A length of null becomes
  // undefined, which counts as an argument left out.
  const libelle = (creneau: WeeklySlot) => formatSlotLabel(creneau, langue, length ?? undefined, tz, maintenant);
  // 'drop' gives the struck-out lines of the written schedule, 'change' the student's own times
  // marked in the grid.
  const marques = (action: ActionDeCreneau) => current.filter((_, i) => actions[i] === action);

  // The distinct lengths in use: slots of 30, 60 and 60 minutes give [30, 60]. Without a slot it
  // is the length that a further lesson would have.
  const actuelles = current.length > 0 ? [...new Set(current.map(({ durationMin }) => durationMin))] : [lengthNow];
  // Null where the slots differ in length: then no length is marked as the current one, and none
  // is preselected.
  const actuelle = actuelles.length === 1 ? lengthNow : null;
  // Null while no length is chosen or the chosen one is the current one. Where lengths are mixed,
  // any chosen length counts as new, even one that some of the slots have already.
  const nouvelle = length === actuelle ? null : length;
  const temps = humanDuration(session.remainingMinutes);
  // A time must be free for the longest lesson that may come there.
  const aChoisir = Math.max(0, ...dureesAChoisir(depart, choix)) || lengthNow;
  // Also those of before Ramadan; the last lesson of a divided time may be shorter than any that can be asked for.
  const anciennes = session.lessonLengths.filter((minutes) => minutes >= 30);
  // The Set removes duplicates, and the comparator is needed because the default sort compares as
  // text and would put 120 before 30. Current lessons of 60 with former ones of 45 and 20 give 30,
  // 45, 60.
  const longueurs = [...new Set([...actuelles, ...anciennes, 30, 60])].sort((a, b) => a - b);
  // The arguments of both texts about a new length: time left, number of lessons, length of each.
  // The count is rounded up, as a remainder still takes a lesson: 100 minutes at 60 make 2.
  const redecoupe =
    nouvelle && ([temps, Math.ceil(session.remainingMinutes / nouvelle), humanDuration(nouvelle)] as const);
  // The times to come are followed by the dropped ones. Slots marked 'change' get no struck-out
  // line of their own.
  const lignes: LigneDePlanning[] = [
    ...demande.map((creneau) => ({
      texte: libelle(creneau),
      etat: creneau.nouveau ? ('new' as const) : ('kept' as const),
    })),
    ...marques('drop').map((creneau) => ({ texte: libelle(creneau), etat: 'removed' as const })),
  ];

  // The sections depend on each other. A row offers 'drop' only while toRemove is above 0, and
  // avecNombre sets all actions back to 'keep', so no 'drop' outlives the number that allowed it.
  // The grid passes changer the picks alone, while the other controls pass a full choice. The
  // written schedule appears only once something is picked or dropped.
  return (
    <Dialogue
      titre={t.titles[kind]}
      sousTitre={<SousTitreDeSession session={session} />}
      fermer={onClose}
      retour={onClose}
      envoi={envoi}
      large
      message={
        <>
          {envoi.message}
          {probleme && (
            <p className="text-sm text-muted">{t.missing[probleme]({ ...comptes, picked: picks.length })}</p>
          )}
        </>
      }
      annuler={t.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          texte={t.send}
          texteOccupe={mdp.sending}
          disabled={envoi.fait || planning.donnees === null || probleme !== null}
          onClick={() => void envoyer()}
        />
      }
    >
      <div className="flex flex-col gap-6">
        {kind === 'frequency_change' && (
          <section className="flex flex-col gap-2">
            <div className="flex flex-wrap items-baseline justify-between gap-x-3">
              <h3 className={titre}>{t.wantedNumber}</h3>
              <p className="text-sm text-muted">{t.currentNumber(perWeekNow)}</p>
              <p className="w-full text-sm text-muted">{textesAccueilEleve[langue].aFrequencyDesc}</p>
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
          maintenant={maintenant}
          siens={marques('change')}
          duree={aChoisir}
          choisis={picks}
          maximum={toPick}
          changer={(suite) => changer({ picks: suite })}
        />

        {(picks.length > 0 || actions.includes('drop')) && (
          <PlanningEcrit titre={t.requestedSchedule} lignes={lignes} etats={t.tags} />
        )}
        <MotifFacultatif
          eleve={props.studentId}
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
  /**
   * Used twice, as the text of the row and as the label of its control, which ties the control to
   * its slot.
   */
  libelle: string;
  action: ActionDeCreneau;
  /**
   * Those on offer; SlotChangeDialog leaves out 'drop' unless fewer lessons are wanted.
   */
  actions: readonly ActionDeCreneau[];
  textes: Record<ActionDeCreneau, string>;
  /**
   * Gets the action alone: the caller has to know which slot the row stands for.
   */
  changer: (action: ActionDeCreneau) => void;
}) {
  return (
    <div className="flex flex-col gap-1.5 sm:flex-row sm:items-center">
      <p className={`first-letter:uppercase sm:flex-1 ${action === 'drop' ? 'text-muted line-through' : ''}`}>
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
