/*
 * Shows what was written about a student's lessons, with filters by subject and date and ten more
 * entries at a press. The outer component loads the entries together with the templates and holds
 * the filter state; the filters merely report changes to it. The filtered list is worked out anew
 * at each render and cut to the number shown. An entry then picks one of three ways to display its
 * record, by the record's shape.
 */
import { useRef, useState } from 'react';
import { dateFormat } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonSecond, puce } from '../../ui/classes';
import { Champ, ChampListe } from '../../ui/field';
import { EtatListe } from '../../ui/list-state';
import { montrerLaSuite } from '../../ui/more-rows';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { SuiviLectureResume } from '../editors/suivi-lecture-resume';
import { isTrackingV2 } from '../records/tracking-record';
import { fetchTemplates } from '../records/tracking-service';
import type { TrackingTemplate } from '../records/tracking-template';
import { isReadingProgramme } from './reading-lines';
import { LegacyTrackingDetails, PunctualityPill, ReadingProgrammeDetails } from './tracking-details';
import {
  type FiltreDates,
  type FiltreMatiere,
  filtrerHistorique,
  loadStudentTrackingHistory,
  subjectPillTone,
  type TrackingHistoryEntry,
} from './tracking-history';
import { TRACKING_HISTORY_TEXTS } from './tracking-history-texts';

interface Props {
  studentId: string;
  /** Also says whether the teacher came in time. */
  ponctualite?: boolean;
}

/**
 * The number shown at first, and the number that each press of the button adds.
 */
const PAR_FOIS = 10;
/**
 * No filter by date. The fields are empty strings rather than undefined, so the inputs that show
 * them are controlled from the start.
 */
const SANS_DATES: FiltreDates = { mode: 'tout', jour: '', debut: '', fin: '', mois: '' };

/** All that teachers wrote of a student's lessons, to be looked up in a lesson. */
export function StudentTrackingHistory({ studentId, ponctualite = false }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(TRACKING_HISTORY_TEXTS, langue);
  const etat = useDonnees(
    async () => {
      // Both are needed before anything is listed: if either request fails, the whole load fails.
      const [entrees, modeles] = await Promise.all([loadStudentTrackingHistory(studentId), fetchTemplates()]);
      return { entrees, modeles };
    },
    [studentId],
    ['daily_tracking'],
  );
  // These three states are separate: a change of filter leaves `montres` as it is, so a list
  // opened to 20 stays at up to 20.
  const [matiere, setMatiere] = useState<FiltreMatiere>('tous');
  const [dates, setDates] = useState(SANS_DATES);
  const [montres, setMontres] = useState(PAR_FOIS);
  // Handed to `montrerLaSuite` at a press. The button stands beside the list, so the ref is set by
  // the time it can be pressed.
  const liste = useRef<HTMLUListElement>(null);

  // Nothing is there until the first load is done; empty lists let the lines below run all the
  // same.
  const { entrees = [], modeles = [] } = etat.donnees ?? {};
  const filtrees = filtrerHistorique(entrees, matiere, dates);
  // With 12 of 40 entries left both numbers are shown. A filter that drops nothing shows the total
  // alone.
  const compte = filtrees.length === entrees.length ? entrees.length : `${filtrees.length} ${t.sur} ${entrees.length}`;
  // Of 23 entries 13 remain at first, then 3, then -7. It goes below zero once the list is fully
  // shown, so the button asks for more than 0.
  const restants = filtrees.length - montres;
  return (
    <div lang={langue} dir={langue === 'ar' ? 'rtl' : 'ltr'} className="flex flex-col gap-3">
      <EtatListe etat={etat} vide={entrees.length === 0 && <p className="text-muted">{t.vide}</p>}>
        <h3 className="font-semibold">
          {t.titre} ({compte})
        </h3>
        <Filtres matiere={matiere} choisir={setMatiere} dates={dates} changer={setDates} />
        {filtrees.length === 0 && <p className="text-muted">{t.videFiltre}</p>}
        <ul ref={liste} className="divide-y divide-line">
          {filtrees.slice(0, montres).map((entree) => (
            <Entree
              key={entree.id}
              entree={entree}
              modele={modeles.find(({ id }) => id === entree.templateId)}
              ponctualite={ponctualite}
            />
          ))}
        </ul>
        {restants > 0 && (
          <button
            type="button"
            onClick={() => montrerLaSuite(liste.current!, () => setMontres(montres + PAR_FOIS))}
            className={boutonSecond}
          >
            {t.voirPlus} ({restants} {t.restants})
          </button>
        )}
      </EtatListe>
    </div>
  );
}

/**
 * The values and their setters come from the parent, which needs them to filter the list; nothing
 * is kept here.
 */
interface FiltresProps {
  matiere: FiltreMatiere;
  choisir: (matiere: FiltreMatiere) => void;
  dates: FiltreDates;
  changer: (dates: FiltreDates) => void;
}

/**
 * A change copies `dates` and replaces one field. A day that was picked therefore stays in the
 * state when the mode changes, and is there again on the way back.
 */
function Filtres({ matiere, choisir, dates, changer }: FiltresProps) {
  const t = textPicker(TRACKING_HISTORY_TEXTS, useLangueAppli());
  // `nom` is both the field of `dates` to read and write and what decides the input's type. A
  // month input gives a value like "2024-05", a date input one like "2024-05-09", and a cleared
  // one ''.
  const champ = (nom: 'jour' | 'debut' | 'fin' | 'mois', libelle: string) => (
    <Champ
      type={nom === 'mois' ? 'month' : 'date'}
      libelle={libelle}
      libelleCache
      value={dates[nom]}
      onChange={(e) => changer({ ...dates, [nom]: e.target.value })}
      className="flex-1 basis-32"
    />
  );
  return (
    // A filter is nothing that could be lost: the dialog around it still closes at a tap beside it.
    <div className="flex flex-col gap-2" onInput={(e) => e.stopPropagation()} onClick={(e) => e.stopPropagation()}>
      <div className="flex flex-wrap gap-2">
        {(['tous', 'arabe', 'coran'] as const).map((une) => (
          <button
            key={une}
            type="button"
            aria-pressed={une === matiere}
            onClick={() => choisir(une)}
            className={`${puce} flex-1`}
          >
            {t[une]}
          </button>
        ))}
      </div>
      <ChampListe
        libelle={t.toutesDates}
        libelleCache
        value={dates.mode}
        onChange={(e) => changer({ ...dates, mode: e.target.value as FiltreDates['mode'] })}
      >
        <option value="tout">{t.toutesDates}</option>
        <option value="jour">{t.unJour}</option>
        <option value="periode">{t.unePeriode}</option>
        <option value="mois">{t.unMois}</option>
      </ChampListe>
      {dates.mode !== 'tout' && (
        <div className="flex flex-wrap items-center gap-2">
          {dates.mode === 'jour' && champ('jour', t.unJour)}
          {dates.mode === 'mois' && champ('mois', t.unMois)}
          {dates.mode === 'periode' && (
            <>
              {champ('debut', t.unePeriode)}
              {t.au}
              {champ('fin', t.au)}
            </>
          )}
        </div>
      )}
    </div>
  );
}

/**
 * English takes the British form, with the day before the month.
 */
const LOCALES = { fr: 'fr-FR', en: 'en-GB', ar: 'ar', ru: 'ru-RU' };
/**
 * The formatter is made once for the module; the language is passed at each call and picks the
 * locale from `LOCALES`.
 */
const formatDebut = dateFormat(
  { weekday: 'long', day: '2-digit', month: 'long', year: 'numeric', hour: '2-digit', minute: '2-digit' },
  (lang) => textPicker(LOCALES, lang),
);

interface EntreeProps {
  entree: TrackingHistoryEntry;
  /**
   * Undefined when no loaded template has the entry's `templateId`; the heading then falls back to
   * a general name.
   */
  modele: TrackingTemplate | undefined;
  ponctualite: boolean;
}

/**
 * Shows one lesson: date, teacher, kind of record and subject, then the record itself. Exactly one
 * of the three bodies is drawn, since `lecture` requires that the record isn't structured and the
 * last body that it is neither.
 */
function Entree({ entree, modele, ponctualite }: EntreeProps) {
  const langue = useLangueAppli();
  const { data, courseDate, teacherName, subject } = entree;
  const t = textPicker(TRACKING_HISTORY_TEXTS, langue);
  const nomMatiere = useSubjectLabel();
  // Holds the record itself when it is structured, else false, so it serves both as the test and
  // as the typed value passed on below.
  const structure = isTrackingV2(data) && data;
  const lecture = !structure && isReadingProgramme(data);
  // The shape of the record decides before its template does. A template without a name in the
  // reader's language gives its French one; with no template this is undefined and `t.suiviCours`
  // is shown.
  const genre = structure
    ? structure.kind === 'coran'
      ? t.suiviCoran
      : t.suiviLangue
    : lecture
      ? t.suiviArabe
      : modele && (textPicker<string>(modele.name, langue) || modele.name.fr);
  // A teacher given as a dash is shown without the word for teacher before it. `bdi` sets the
  // name's direction apart, so a Latin name in an Arabic line doesn't disturb the order of the
  // words around it.
  return (
    <li className="flex flex-col gap-3 py-4">
      <header className="flex flex-wrap items-start gap-x-3 gap-y-1">
        <div className="flex-1 basis-48">
          <p className="font-semibold first-letter:uppercase">{formatDebut(courseDate, langue) || '—'}</p>
          <Suite
            className="text-sm text-muted"
            parties={[
              teacherName === '—' ? (
                '—'
              ) : (
                <>
                  {t.professeur} <bdi>{teacherName}</bdi>
                </>
              ),
              genre || t.suiviCours,
            ]}
          />
        </div>
        {ponctualite && <PunctualityPill data={data} />}
        {subject && <Badge color={subjectPillTone(subject)}>{nomMatiere(subject)}</Badge>}
      </header>
      {structure && <SuiviLectureResume suivi={structure} />}
      {lecture && <ReadingProgrammeDetails data={data} />}
      {!structure && !lecture && <LegacyTrackingDetails data={data} template={modele} />}
    </li>
  );
}
