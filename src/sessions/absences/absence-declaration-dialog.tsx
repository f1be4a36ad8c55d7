import { useState } from 'react';
import { sameValue } from '../../core/offline/merge';
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { useDisplayTimezone } from '../../core/time/use-display-timezone';
import { intlLocale } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { confirmer } from '../../ui/confirm';
import { Dialogue } from '../../ui/dialog';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { useIds } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useMaintenant } from '../../ui/use-maintenant';
import { ChoixDuCoursAjoute, ChoixDuReport, SansRattrapage } from './absence-choices';
import { computeEndOfSessionDate, getPendingRescheduleRequest, limiteDeReport } from './absence-quota';
import { textesDeclarationAbsence } from './absence-texts';
import { exclusionsDe } from './make-up-refusals';
import { declareCountedAbsence, fetchSessionAbsences, requestRattrapage } from './make-up-service';
import { TeacherSlotPicker } from './teacher-slot-picker';

interface Props {
  courseId: string;
  courseDate: string;
  courseDurationMin: number;
  sessionId: string;
  /** "" when the session has none. */
  teacherId: string;
  /** In whose name it is asked. */
  studentId: string;
  /** Who will be away. */
  absentId: string;
  /** Others learn in the lesson, too. */
  shared: boolean;
  /** The start of the lesson that the teacher missed, when this one was added for it. */
  teacherAbsenceParentDate: string | null;
  onClose: () => void;
  /** It is done, and the user has read so. */
  onDone: () => void;
}

const TABLES = ['sessions', 'courses', 'course_reports', 'rattrapage_requests'] as const;

/** What can be sent, and how long its confirmation stands before the dialog closes. */
const LECTURE_MS = { quota_blocked: 4_000, reschedule: 1_800, end_of_session: 1_800 };
type Envoyable = keyof typeof LECTURE_MS;

const JOUR = { weekday: 'long', day: '2-digit', month: 'long' } as const;
/** As on the buttons of the free times. */
const HEURE = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

/** Says that a student will miss a lesson, and asks for another in its place where the rules allow it. */
export function AbsenceDeclarationDialog(props: Props) {
  const { courseId, courseDate, courseDurationMin, sessionId, teacherId, studentId, absentId, shared } = props;
  const { onClose, onDone } = props;
  const langue = useLangueAppli();
  const t = textesDeclarationAbsence[langue];
  const { mdp } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  const maintenant = new Date(useMaintenant(60_000));
  const lue = useDonnees(() => fetchSessionAbsences(sessionId), [sessionId], TABLES);

  const [choisie, setChoisie] = useState<'choose' | Envoyable>('choose');
  const [creneau, setCreneau] = useState('');
  const [motif, setMotif] = useState('');
  const [envoyee, setEnvoyee] = useState<{ de: Envoyable; requestedDate: string } | null>(null);
  const envoi = useEnvoi();
  const [idPour, oublierIds] = useIds(`absence:${studentId}:${courseId}`);

  const { donnees, erreur } = lue;
  const manque = props.teacherAbsenceParentDate ? new Date(props.teacherAbsenceParentDate) : null;
  const attente = donnees && getPendingRescheduleRequest(donnees.demandes, studentId);
  // Another phone of the family may have moved the lesson, or given it up.
  const lecon = donnees?.lessons.find(({ id }) => id === courseId);
  const debut = lecon?.course_date ?? courseDate;
  const plusPrevu = !envoyee && !!lecon && lecon.status !== 'scheduled';
  const fin = donnees && computeEndOfSessionDate(donnees.session, donnees.lessons, new Date(debut));
  const limite = manque ? null : limiteDeReport(fin);
  const quota = donnees?.quota ?? null;
  const demandee = attente?.original_course_id === courseId;
  const exclusions = exclusionsDe({ debut: new Date(debut), manque, quota, demandee, maintenant });
  const bloque = !plusPrevu && exclusions.length > 0;
  // What is sent counts in the quota and moves the session's end: all stays until the answer is read.
  const etape = envoyee?.de ?? (bloque ? 'quota_blocked' : choisie);

  function aller(suite: typeof choisie) {
    envoi.dire(null);
    setChoisie(suite);
  }

  async function envoyer(de: Envoyable, requestedDate = '') {
    const texte = shared ? `${t.sharedLost} ${t.loseText}` : t.loseText;
    const question = { titre: t.loseTitle, texte, bouton: t.declareNoMakeup };
    if (de === 'quota_blocked' && !(await confirmer(question))) return;
    setEnvoyee({ de, requestedDate });
    const reason = motif.trim() || undefined;
    const demander = () =>
      de === 'quota_blocked'
        ? declareCountedAbsence({ courseId, courseDate: debut, studentId: absentId, reason })
        : requestRattrapage({
            id: idPour(de + requestedDate),
            sessionId,
            originalCourseId: courseId,
            originalCourseDate: debut,
            studentId,
            absentId,
            requestedDate,
            requestedDurationMin: courseDurationMin,
            reason,
            mode: de,
          });
    const { success } = await envoi.envoyer(demander, {
      dit: (reponse) => {
        if (de === 'quota_blocked') return manque ? t.addedCountedOk : t.countedOk;
        return 'accepted' in reponse && reponse.accepted ? t.requestAcceptedOk : t.requestSentOk;
      },
      lecture: LECTURE_MS[de],
      reussi: () => {
        oublierIds();
        onDone();
      },
      echec: t.genericError,
    });
    if (success) return;
    setEnvoyee(null);
    void lue.recharger(); // what stands in the way is shown
  }

  const ecrire = (date: Date, format: Intl.DateTimeFormatOptions, timeZone = tz) =>
    date.toLocaleString(intlLocale(langue), { timeZone, ...format });
  const titres = {
    choose: manque ? t.titleTeacherAbsent : t.titleDeclare,
    quota_blocked: t.titleDeclare,
    reschedule: t.titleReschedule,
    end_of_session: t.titleEndOfSession,
  };
  const { occupe, fait } = envoi;
  const retour = etape === 'choose' || (etape === 'quota_blocked' && !manque) ? onClose : () => aller('choose');
  const voulu = envoyee?.requestedDate ?? (etape === 'end_of_session' ? fin?.toISOString() : creneau);
  const heure = etape === 'reschedule' && creneau && (
    <p>
      <span className="text-muted">{t.selected}</span> <b>{ecrire(new Date(creneau), { ...JOUR, ...HEURE })}</b>
    </p>
  );
  const dit = plusPrevu ? <Message ton="rose">{t.notPlanned}</Message> : envoi.message;

  return (
    <Dialogue
      titre={titres[etape]}
      sousTitre={etape === 'reschedule' && t.pickSlot}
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
        !fait &&
        !plusPrevu && (
          <BoutonOccupe
            type="button"
            occupe={occupe}
            disabled={etape !== 'quota_blocked' && !voulu}
            texte={etape === 'quota_blocked' ? t.declareNoMakeup : t.sendRequest}
            texteOccupe={etape === 'quota_blocked' ? t.saving : mdp.sending}
            onClick={() => void envoyer(etape, voulu)}
          />
        )
      }
    >
      <div className="flex flex-col gap-4">
        {erreur && <LigneErreur recharger={lue.recharger} />}
        {!sameValue(debut, courseDate) && !plusPrevu && (
          <Message ton="amber">
            {t.moved} <b>{ecrire(new Date(debut), { ...JOUR, ...HEURE })}</b>
          </Message>
        )}
        {shared && !plusPrevu && (etape === 'choose' || etape === 'quota_blocked') && (
          <Message ton="amber">{etape === 'choose' ? t.sharedMoved : t.sharedLost}</Message>
        )}
        {etape === 'choose' &&
          !plusPrevu &&
          (manque ? (
            <ChoixDuCoursAjoute
              {...{ manque, teacherId, studentId, courseDurationMin, attente, demandee, choisir: aller }}
            />
          ) : (
            <ChoixDuReport
              quota={donnees ? donnees.quota : erreur ? null : 'lecture'}
              attente={attente}
              choisir={aller}
            />
          ))}
        {etape === 'quota_blocked' && <SansRattrapage exclusions={exclusions} quota={quota} />}
        {etape === 'reschedule' && (
          <div className="flex flex-col gap-2">
            <TeacherSlotPicker
              teacherId={teacherId}
              studentId={studentId}
              courseDurationMin={courseDurationMin}
              value={creneau}
              onSelect={(start) => {
                envoi.dire(null);
                setCreneau(start);
              }}
              restrictToWeekOf={manque}
              maxDate={limite}
            />
            {limite && <p className="text-sm text-muted">{t.limitHint(ecrire(limite, JOUR, FUSEAU_REFERENCE))}</p>}
          </div>
        )}
        {etape === 'end_of_session' && (
          <>
            {!donnees && !erreur && <Chargement texte={t.computingDate} />}
            {donnees && !voulu && <Message ton="rose">{t.cannotComputeEnd}</Message>}
            {voulu && (
              <Message ton="blue">
                <b>{t.proposedDate}</b> {ecrire(new Date(voulu), { ...JOUR, year: 'numeric', ...HEURE })}
                <p>{t.officeWillConfirm}</p>
              </Message>
            )}
          </>
        )}
        {etape !== 'choose' && (
          <MotifFacultatif
            eleve={studentId}
            libelle={etape === 'quota_blocked' ? t.reasonOptional : t.reasonOptionalShort}
            rows={2}
            maxLength={400}
            value={motif}
            onChange={(e) => setMotif(e.target.value)}
          />
        )}
      </div>
    </Dialogue>
  );
}
