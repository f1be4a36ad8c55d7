/*
 * Leads the user through declaring an absence: who will be away if several share the lesson, then
 * what is to replace it, then the details and the sending. The state and the rules come from
 * useAbsenceDeclaration; this component turns its current step into a title, a body, a way back
 * and a button. The step is 'choose', 'reschedule', 'end_of_session' or 'quota_blocked', the last
 * meaning that the lesson is lost. The choices call `aller` to change the step, and the picker and
 * the reason field write back into the same hook.
 */
import { sameValue } from '../../core/offline/merge';
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { intlLocale } from '../../l10n/dates';
import { formatCourseSlot } from '../../l10n/lesson-times';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { confirmer } from '../../ui/confirm';
import { Dialogue } from '../../ui/dialog';
import { Noms } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { Suite } from '../../ui/sequence';
import {
  ChoixDuCoursAjoute,
  ChoixDuReport,
  CoursEnFinDeSession,
  QuiSeraAbsent,
  SansRattrapage,
} from './absence-choices';
import { textesDeclarationAbsence } from './absence-texts';
import { TeacherSlotPicker } from './teacher-slot-picker';
import { type AbsenceToDeclare, useAbsenceDeclaration } from './use-absence-declaration';

/**
 * Has no time of day, so that it can serve alone for the last possible date and together with
 * HEURE for a lesson.
 */
const JOUR = { weekday: 'long', day: '2-digit', month: 'long' } as const;
/** As on the buttons of the free times. */
const HEURE = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

/** Says that a student will miss a lesson, and asks for another in its place where the rules allow it. */
export function AbsenceDeclarationDialog({ onClose, ...absence }: AbsenceToDeclare & { onClose: () => void }) {
  const { courseDate, courseDurationMin, sessionId, teacherId, studentId, eleves } = absence;
  const langue = useLangueAppli();
  const t = textesDeclarationAbsence[langue];
  const { mdp } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  const declaration = useAbsenceDeclaration(absence);
  const { lue, plusPrevu, quiSera, nommes, etape, aller, voulu, envoi } = declaration;
  // `debut` is the start to go by and can differ from the courseDate passed in: the dialog then
  // says that the lesson was moved. `manque` is set for a lesson added in place of one the teacher
  // missed, and is the start of that one.
  const { manque, debut, attente, demandee, exclusions, limite } = declaration.lecon;
  // With neither of them there, the reading is still under way: the quota then shows as 'lecture',
  // while after an error it is left out.
  const { donnees, erreur } = lue;
  // No other lesson is asked for. This changes the button, the label of the reason and whether a
  // confirmation comes first.
  const perdu = etape === 'quota_blocked';

  // Times are given in the user's chosen zone unless another is passed. The limit for rescheduling
  // is a date in the reference zone; elsewhere it could fall on the day before or after.
  const ecrire = (date: Date, format: Intl.DateTimeFormatOptions, timeZone = tz) =>
    date.toLocaleString(intlLocale(langue), { timeZone, ...format });
  const titres = {
    choose: manque ? t.titleTeacherAbsent : t.titleDeclare,
    quota_blocked: t.titleDeclare,
    reschedule: t.titleReschedule,
    end_of_session: t.titleEndOfSession,
  };
  /** What becomes of a shared lesson for the others. */
  const pourTous =
    eleves.length > 1 &&
    { choose: t.sharedMoved, quota_blocked: t.sharedLost, reschedule: null, end_of_session: null }[etape];
  // For an ordinary lesson the choices never lead to 'quota_blocked', so whoever is there has no
  // choice to return to. For an added lesson they can, when its week has no free time left, and
  // the way back is then 'choose'.
  const premiere = etape === 'choose' || (perdu && !manque);
  // From the first step the way back is the question of who will be away, if it can be asked
  // again; otherwise the dialog closes.
  const retour = premiere ? (declaration.redemander ?? onClose) : () => aller('choose');
  // Used as the subtitle and again in the confirmation. The formatted slot is cut at its separator
  // so that Suite gets its parts one by one; the string here has to match the one formatCourseSlot
  // writes.
  const lecon = (
    <Suite
      parties={[
        ...formatCourseSlot(debut, courseDurationMin, langue).split(' · '),
        nommes.length > 0 && <Noms noms={nommes} />,
      ]}
    />
  );
  // While this question is open it replaces the whole dialog, since the steps below depend on who
  // is named. The answer goes to `designer` as a list, with one student or with all of them.
  if (quiSera) {
    const { peutEtreTous, designer } = declaration;
    return (
      <Dialogue titre={t.titleWho} sousTitre={lecon} fermer={onClose} retour={retour}>
        <QuiSeraAbsent eleves={quiSera} peutEtreTous={peutEtreTous} choisir={designer} />
      </Dialogue>
    );
  }

  // The chosen time stands near the button, for rescheduling only. At the end of the session
  // `voulu` is shown in the body instead.
  const heure = etape === 'reschedule' && voulu && (
    <p>
      <span className="text-muted">{t.selected}</span> <b>{ecrire(new Date(voulu), { ...JOUR, ...HEURE })}</b>
    </p>
  );
  // That the lesson no longer stands outweighs any message about the sending. It also takes away
  // the choices and the button.
  const dit = plusPrevu ? <Message ton="rose">{plusPrevu}</Message> : envoi.message;

  async function envoyer() {
    const texte = (
      <>
        <b className="mb-2 block text-ink">{lecon}</b>
        {pourTous} {t.loseText}
      </>
    );
    // Repeats the lesson and, if it is shared, what happens to it for the others, so the user sees
    // what is being given up.
    const question = { titre: t.loseTitle, texte, bouton: t.declareNoMakeup };
    // Only a lost lesson needs the confirmation; a request for another time is sent at once. If
    // the user declines, nothing is sent and the dialog stays as it was.
    if (!perdu || (await confirmer(question))) void declaration.envoyer();
  }

  // The button appears after 'choose' and goes once the declaration is sent, so it can't be sent
  // twice from here. Unless the lesson is lost, it stays disabled until `voulu` holds a start. For
  // 'end_of_session' that start may be missing although the data has been read: the body then says
  // that no date can be worked out, and the button remains disabled.
  return (
    <Dialogue
      titre={titres[etape]}
      sousTitre={
        <>
          {lecon}
          {etape === 'reschedule' && <span className="mt-1 block">{t.pickSlot}</span>}
        </>
      }
      fermer={onClose}
      retour={retour}
      envoi={envoi}
      large={etape === 'reschedule'}
      message={
        (heure || dit) && (
          <>
            {heure}
            {dit}
          </>
        )
      }
      pied={
        etape !== 'choose' &&
        !envoi.fait &&
        !plusPrevu && (
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe}
            disabled={!perdu && !voulu}
            texte={perdu ? t.declareNoMakeup : t.sendRequest}
            texteOccupe={perdu ? t.saving : mdp.sending}
            onClick={() => void envoyer()}
          />
        )
      }
    >
      <div className="flex flex-col gap-4">
        {erreur && <LigneErreur recharger={lue.recharger} />}
        {!plusPrevu && (
          <>
            {!sameValue(debut, courseDate) && (
              <Message ton="amber">
                {t.moved} <b>{ecrire(new Date(debut), { ...JOUR, ...HEURE })}</b>
              </Message>
            )}
            {pourTous && <Message ton="amber">{pourTous}</Message>}
            {etape === 'choose' &&
              (manque ? (
                <ChoixDuCoursAjoute
                  {...{ manque, teacherId, sessionId, courseDurationMin, attente, demandee, choisir: aller }}
                />
              ) : (
                <ChoixDuReport
                  sienne={nommes.length === 0}
                  quota={donnees ? donnees.quota : erreur ? null : 'lecture'}
                  renouvelee={donnees?.renouvelee ?? false}
                  attente={attente}
                  choisir={aller}
                />
              ))}
          </>
        )}
        {perdu && (
          <SansRattrapage sienne={nommes.length === 0} exclusions={exclusions} quota={donnees?.quota ?? null} />
        )}
        {etape === 'reschedule' && (
          <div className="flex flex-col gap-2">
            <TeacherSlotPicker
              teacherId={teacherId}
              sessionId={sessionId}
              courseDurationMin={courseDurationMin}
              value={voulu}
              onSelect={declaration.choisirCreneau}
              restrictToWeekOf={manque}
              maxDate={limite}
            />
            {limite && <p className="text-sm text-muted">{t.limitHint(ecrire(limite, JOUR, FUSEAU_REFERENCE))}</p>}
          </div>
        )}
        {etape === 'end_of_session' &&
          (donnees ? (
            <CoursEnFinDeSession date={voulu && ecrire(new Date(voulu), { ...JOUR, year: 'numeric', ...HEURE })} />
          ) : (
            !erreur && <Chargement texte={t.computingDate} />
          ))}
        {etape !== 'choose' && (
          <MotifFacultatif
            eleve={studentId}
            libelle={perdu ? t.reasonOptional : t.reasonOptionalShort}
            rows={2}
            maxLength={400}
            value={declaration.motif}
            onChange={(e) => declaration.setMotif(e.target.value)}
          />
        )}
      </div>
    </Dialogue>
  );
}
