/*
 * Builds the form of a reading record in steps: choose the programme and its level or book number,
 * tick the parts of the lesson, then fill in the parts that appear. The record stays with the
 * caller, and a change is laid over it as a few replaced keys. Ticking sets a flag beside the
 * content, so a part can be hidden and shown again without loss. Two things live here for as long
 * as the form is mounted: the records set aside when the programme changed, and the part tapped
 * last.
 */
import { useRef, useState } from 'react';
import { chiffresLatins } from '../../core/text/digits';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { trackingLevelLabel } from '../../programme/levels/program-levels';
import { Puces } from '../../ui/choice';
import { carte, puce } from '../../ui/classes';
import { Champ, ChampTexte } from '../../ui/field';
import type { TrackingData } from '../records/tracking-record';
import { CartePliee, SuiviSectionCard } from './editor-cards';
import { CadreEditeur, Liste, ListeNiveaux, siModifiable, useMots } from './editor-fields';
import { LivresSuivants } from './next-books';
import { PageRangeBlock } from './page-ranges';
import {
  changerProgramme,
  EXAM_RESULTS,
  motDe,
  type PagesLues,
  programmeLabel,
  READING_PROGRAMMES,
  type SectionLecture,
  sectionsDuProgramme,
  type SuiviLecture,
} from './suivi-lecture';
import { SUIVI_LECTURE_TEXTS } from './suivi-lecture-texts';

interface Props {
  value: TrackingData;
  onChange: (value: TrackingData) => void;
  readOnly?: boolean;
  /** The next exam and books aren't this teacher's to plan. */
  sansSuites?: boolean;
}

/** The form of a reading programme's record: the teacher ticks the parts to fill in, and finds only these. */
export function SuiviLectureForm({ value, onChange, readOnly, sansSuites = false }: Props) {
  const langue = useLangueAppli();
  const mot = useMots();
  const t = textPicker(SUIVI_LECTURE_TEXTS, langue);
  // A change of type for the compiler; nothing is checked at run time, which is why the fields
  // below fall back on an empty value.
  const suivi = value as SuiviLecture;
  const programme = suivi.program ?? '';
  // The merge is one level deep: a nested part such as sections or exam_next has to be passed
  // whole, with its other keys copied in, or they are lost.
  const changer = (change: SuiviLecture) => onChange({ ...value, ...change });
  /** What was written under the programmes chosen before: a slip of the finger loses nothing. */
  const ecartes = useRef(new Map<string, TrackingData>());
  // Null until a part is tapped, so opening a record that is already filled in brings up no
  // keyboard.
  const [cochee, setCochee] = useState<SectionLecture | null>(null);
  const offertes = sectionsDuProgramme(programme).filter((section) => !(sansSuites && section === 'exam_next'));
  // Unticking clears the flag and not the content: pages written under study are back when study
  // is ticked again.
  const ouvertes = offertes.filter((section) => programme && suivi.sections?.[section]);

  function choisirProgramme(choisi = '') {
    // Set aside before the lookup below, so choosing the same programme again finds the current
    // record and changes nothing. The empty key holds what was written before there was a
    // programme.
    ecartes.current.set(programme, value);
    const { appreciation } = value; // of the lesson, whatever was read in it
    // A programme visited before comes back as it was left, its comments and ticked parts
    // included; one that is new goes through changerProgramme. The appreciation is spread last so
    // that today's wins over the one set aside.
    onChange({ ...(ecartes.current.get(choisi) ?? changerProgramme(value, choisi)), appreciation });
  }
  function cocher(section: SectionLecture) {
    setCochee(section);
    // A part that has no flag yet counts as unticked, so the first tap turns it on.
    changer({ sections: { ...suivi.sections, [section]: !suivi.sections?.[section] } });
  }

  // One programme is followed by level and the others by book number; this is whichever applies,
  // as text, and empty keeps the first card open.
  const niveau = String((programme === 'nuvrel' ? suivi.level : suivi.book_number) ?? '');
  const pages = (section: PagesLues) => (
    <PagesDesLivres
      key={section}
      partie={t[section]}
      contenu={suivi[section]}
      changer={(contenu) => changer({ [section]: contenu })}
      autoFocus={section === cochee}
    />
  );

  // The parts appear in the order written here, whatever the order of ticking.
  return (
    <CadreEditeur readOnly={readOnly}>
      <CartePliee
        titre={mot('program')}
        resume={[
          programmeLabel(programme, langue),
          niveau && (programme === 'nuvrel' ? trackingLevelLabel(niveau, langue) : `${t.bookNumber} ${niveau}`),
        ]}
        ouvert={!programme || !niveau}
      >
        <Liste
          libelle={`${mot('program')} *`}
          options={READING_PROGRAMMES.map((un) => ({ valeur: un.key, texte: motDe(un, langue) }))}
          nommer={(stocke) => programmeLabel(stocke, langue)}
          valeur={programme}
          changer={choisirProgramme}
        />
        {programme === 'nuvrel' && (
          <ListeNiveaux libelle={`${t.level} *`} valeur={suivi.level} changer={(level = '') => changer({ level })} />
        )}
        {programme && programme !== 'nuvrel' && (
          <Champ
            libelle={`${t.bookNumber} *`}
            placeholder={t.bookNumberExample}
            enterKeyHint="next"
            value={suivi.book_number ?? ''}
            onChange={(e) => changer({ book_number: chiffresLatins(e.target.value) })}
          />
        )}
      </CartePliee>

      {programme && (
        <div role="group" aria-label={t.sections} className={`${carte} p-3 ${siModifiable}`}>
          <h3 className="mb-1.5 text-sm font-semibold">{t.sections}</h3>
          <div className="flex flex-wrap gap-2">
            {offertes.map((section) => (
              <button
                key={section}
                type="button"
                aria-pressed={ouvertes.includes(section)}
                onClick={() => cocher(section)}
                className={puce}
              >
                {t[section]}
              </button>
            ))}
          </div>
        </div>
      )}

      {(['study', 'revision'] as const).map(
        (section) =>
          ouvertes.includes(section) && (
            <SuiviSectionCard key={section} quand="today" titre={t[section]}>
              {pages(section)}
            </SuiviSectionCard>
          ),
      )}
      {ouvertes.includes('homework') && (
        <SuiviSectionCard quand="homework" titre={t.homework}>
          {pages('homework')}
          <ChampTexte
            libelle={t.instruction}
            aide={t.instructionNote}
            lang="ar"
            dir="rtl"
            rows={4}
            placeholder="اكتب هنا التوجيه الخاص بالطالب…"
            value={suivi.consigne_ar ?? ''}
            onChange={(e) => changer({ consigne_ar: e.target.value })}
          />
        </SuiviSectionCard>
      )}
      {ouvertes.includes('exam_done') && (
        <ExamenPasse
          examen={suivi.exam_done ?? {}}
          changer={(exam_done) => changer({ exam_done })}
          sansSuites={sansSuites}
        />
      )}
      {ouvertes.includes('exam_next') && (
        <section className={`${carte} flex flex-col gap-3 p-3`}>
          <h3 className="font-semibold">{t.examNextTitle}</h3>
          <ListeNiveaux
            libelle={t.examNextLevel}
            valeur={suivi.exam_next?.level}
            changer={(level = '') => changer({ exam_next: { ...suivi.exam_next, level } })}
          />
          <p className="text-sm text-muted">{t.examNextNote}</p>
        </section>
      )}
      {ouvertes.includes('comments') && (
        <div className={`${carte} p-3`}>
          <ChampTexte
            libelle={t.comments}
            value={suivi.comments ?? ''}
            onChange={(e) => changer({ comments: e.target.value })}
          />
        </div>
      )}
    </CadreEditeur>
  );
}

interface PagesProps {
  partie: string;
  contenu: SuiviLecture[PagesLues];
  /**
   * Read when the block is mounted. Ticking a part mounts its blocks, so that is the moment when
   * it counts.
   */
  changer: (contenu: SuiviLecture[PagesLues]) => void;
  /** The part was just ticked: where nothing is written yet, the keyboard opens for its first page. */
  autoFocus: boolean;
}

function PagesDesLivres({ partie, contenu, changer, autoFocus }: PagesProps) {
  const mot = useMots();
  const { addLine } = textPicker(SUIVI_LECTURE_TEXTS, useLangueAppli());
  // A line that was added but left blank is in the list and counts as content; the blank line
  // shown for an empty list doesn't.
  const vide = !contenu?.text?.length && !contenu?.rules?.length;
  // Enter in the last field of the last line adds another: pages 3 to 5 become that line and an
  // empty one, both sent up. Only the text block may take the focus, since two fields can't hold
  // it at once.
  return (['text', 'rules'] as const).map((livre) => (
    <PageRangeBlock
      key={livre}
      titre={mot(livre)}
      partie={partie}
      mots={{ debut: mot('pages'), fin: mot('to'), ajouter: addLine, retirer: mot('removeRange') }}
      pages={contenu?.[livre]}
      changer={(pages) => changer({ ...contenu, [livre]: pages })}
      enchainer
      autoFocus={autoFocus && vide && livre === 'text'}
    />
  ));
}

/**
 * Without null and undefined: the form passes an empty object when there is no exam yet.
 */
type Examen = NonNullable<SuiviLecture['exam_done']>;

interface ExamenPasseProps {
  examen: Examen;
  /**
   * Receives the whole exam, so a new level keeps the result and the reverse.
   */
  changer: (examen: Examen) => void;
  sansSuites: boolean;
}

function ExamenPasse({ examen, changer, sansSuites }: ExamenPasseProps) {
  const langue = useLangueAppli();
  const t = textPicker(SUIVI_LECTURE_TEXTS, langue);
  // The next books show for one result and only when they are this teacher's to plan. They work on
  // the same exam through the same changer, and picking another result hides them without touching
  // the exam's other keys.
  return (
    <section className={`${carte} flex flex-col gap-3 p-3`}>
      <h3 className="font-semibold">{t.exam_done}</h3>
      <ListeNiveaux
        libelle={t.examLevel}
        valeur={examen.level}
        changer={(level = '') => changer({ ...examen, level })}
      />
      <Puces
        libelle={t.result}
        options={EXAM_RESULTS.map((resultat) => ({ valeur: resultat.id, texte: motDe(resultat, langue) }))}
        valeur={examen.result ?? null}
        changer={(result) => changer({ ...examen, result })}
      />
      {examen.result === 'reussi' && !sansSuites && <LivresSuivants examen={examen} changer={changer} />}
    </section>
  );
}
