import { sameValue } from '../../core/offline/merge';
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { intlLocale } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { ChoixDuCoursAjoute, ChoixDuReport, CoursEnFinDeSession, SansRattrapage } from './absence-choices';
import { textesDeclarationAbsence } from './absence-texts';
import { TeacherSlotPicker } from './teacher-slot-picker';
import { type AbsenceToDeclare, useAbsenceDeclaration } from './use-absence-declaration';

const JOUR = { weekday: 'long', day: '2-digit', month: 'long' } as const;
/** As on the buttons of the free times. */
const HEURE = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

/** Says that a student will miss a lesson, and asks for another in its place where the rules allow it. */
export function AbsenceDeclarationDialog({ onClose, ...absence }: AbsenceToDeclare & { onClose: () => void }) {
  const { courseDate, courseDurationMin, teacherId, studentId, shared } = absence;
  const langue = useLangueAppli();
  const t = textesDeclarationAbsence[langue];
  const { mdp } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  const declaration = useAbsenceDeclaration(absence);
  const { lue, plusPrevu, etape, aller, voulu, envoi } = declaration;
  const { manque, debut, attente, demandee, exclusions, limite } = declaration.lecon;
  const { donnees, erreur } = lue;
  const perdu = etape === 'quota_blocked';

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
    shared && { choose: t.sharedMoved, quota_blocked: t.sharedLost, reschedule: null, end_of_session: null }[etape];
  const retour = etape === 'choose' || (perdu && !manque) ? onClose : () => aller('choose');
  const heure = etape === 'reschedule' && voulu && (
    <p>
      <span className="text-muted">{t.selected}</span> <b>{ecrire(new Date(voulu), { ...JOUR, ...HEURE })}</b>
    </p>
  );
  const dit = plusPrevu ? <Message ton="rose">{plusPrevu}</Message> : envoi.message;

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
        !envoi.fait &&
        !plusPrevu && (
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe}
            disabled={!perdu && !voulu}
            texte={perdu ? t.declareNoMakeup : t.sendRequest}
            texteOccupe={perdu ? t.saving : mdp.sending}
            onClick={() => void declaration.envoyer()}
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
                  {...{ manque, teacherId, studentId, courseDurationMin, attente, demandee, choisir: aller }}
                />
              ) : (
                <ChoixDuReport
                  quota={donnees ? donnees.quota : erreur ? null : 'lecture'}
                  attente={attente}
                  choisir={aller}
                />
              ))}
          </>
        )}
        {perdu && <SansRattrapage exclusions={exclusions} quota={donnees?.quota ?? null} />}
        {etape === 'reschedule' && (
          <div className="flex flex-col gap-2">
            <TeacherSlotPicker
              teacherId={teacherId}
              studentId={studentId}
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
