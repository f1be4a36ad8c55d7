/*
 * Lays out the form of a structured record, with one set of parts for the Qur'an and another for
 * Arabic, between an appreciation and the remarks. The kind of the record picks the set. A change
 * climbs from a block through the part of the lesson to the record, and at each level the rest is
 * copied along, so the caller receives a complete new record. In the Arabic set, the test for a
 * main book also decides which blocks and labels appear.
 */
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { ARABIC_PROGRAMME_NAMES, CHILDREN_PROGRAMME_NAME } from '../../programme/catalogues/study-catalogues';
import { trackingLevelLabel } from '../../programme/levels/program-levels';
import { carte } from '../../ui/classes';
import { Champ, ChampTexte } from '../../ui/field';
import {
  type ArabicPages,
  type ArabicTracking,
  examHasContent,
  type PageBlock,
  type QuranPassages,
  type QuranTracking,
  type TrackingV2,
  usesMainBook,
} from '../records/tracking-record';
import { CartePliee, SuiviSectionCard } from './editor-cards';
import { AppreciationPicker, CadreEditeur, Liste, ListeNiveaux, useMots } from './editor-fields';
import { PageRangeBlock } from './page-ranges';
import { QuranLinesBlock } from './quran-passages';

/**
 * Narrowed to one kind of record. The form's own onChange accepts either kind, so it can be passed
 * down as it is.
 */
interface Props<T> {
  value: T;
  onChange: (value: T) => void;
}

/** The form of a structured record. It keeps nothing: each change gives the whole record. */
export function SuiviEditor({
  value,
  onChange,
  readOnly,
}: {
  value: TrackingV2;
  onChange: (value: TrackingV2) => void;
  /**
   * Handed to the frame alone; the parts inside aren't told, so a new field has to sit within
   * CadreEditeur to be covered.
   */
  readOnly?: boolean;
}) {
  const mot = useMots();
  return (
    <CadreEditeur readOnly={readOnly}>
      <div className={`${carte} p-3`}>
        <AppreciationPicker
          libelle={mot('appreciation')}
          valeur={value.appreciation}
          changer={(appreciation) => onChange({ ...value, appreciation })}
        />
      </div>
      {value.kind === 'coran' ? (
        <PartiesCoran value={value} onChange={onChange} />
      ) : (
        <PartiesArabe value={value} onChange={onChange} />
      )}
      <div className={`${carte} p-3`}>
        <ChampTexte
          libelle={mot('remarks')}
          value={value.remarks ?? ''}
          onChange={(e) => onChange({ ...value, remarks: e.target.value })}
        />
      </div>
    </CadreEditeur>
  );
}

function PartiesCoran({ value, onChange }: Props<QuranTracking>) {
  const mot = useMots();
  // The keys are also the record's own keys, so one name picks both the title and the part to read
  // and write.
  const titres = { today: mot('todayCoran'), homework: mot('homeworkCoran') };
  const parties = (quand: keyof typeof titres) => {
    // A part that is missing reads as empty and comes into being with its first change. Editing
    // the review of the homework, for instance, writes a new homework that still has its memo.
    const passages: Partial<QuranPassages> = value[quand] ?? {};
    return (['memo', 'review'] as const).map((quoi) => (
      <QuranLinesBlock
        key={quoi}
        titre={mot(quoi)}
        partie={titres[quand]}
        passages={passages[quoi]}
        changer={(liste) => onChange({ ...value, [quand]: { ...passages, [quoi]: liste } })}
        notes={quand === 'today'}
      />
    ));
  };
  return (
    <>
      <SuiviSectionCard quand="today" titre={titres.today}>
        {parties('today')}
      </SuiviSectionCard>
      <SuiviSectionCard quand="homework" titre={titres.homework}>
        {parties('homework')}
      </SuiviSectionCard>
    </>
  );
}

/**
 * The name itself is what the record stores; there is no separate key behind it.
 */
const PROGRAMMES = ARABIC_PROGRAMME_NAMES.map((nom) => ({ valeur: nom, texte: nom }));

function PartiesArabe({ value, onChange }: Props<ArabicTracking>) {
  const langue = useLangueAppli();
  const mot = useMots();
  const { program, level, review, exam } = value;
  // With a main book the text block takes that book's title, the rules block goes, and review and
  // exam appear. Choosing another programme replaces the programme alone: what the other layout
  // had filled in stays in the record, out of sight.
  const livreUnique = usesMainBook(value);
  const niveau = mot(livreUnique ? 'yearSemester' : 'level');

  const titres = { today: mot('todayArabe'), homework: mot('homeworkArabe') };

  // Called as a plain function. As a component defined in here it would be a new type on every
  // render, and React would mount its fields afresh and lose the focus at each keystroke. The rule
  // field shows when asked for or when the block holds a rule, even an empty one, so clearing the
  // text doesn't make the field vanish under the cursor.
  const bloc = (
    quand: keyof typeof titres,
    titre: string,
    contenu: PageBlock | undefined,
    changer: (bloc: PageBlock) => void,
    regles = false,
  ) => (
    <PageRangeBlock
      titre={titre}
      partie={titres[quand]}
      mots={{ debut: mot('pages'), fin: mot('to'), ajouter: mot('addRange'), retirer: mot('removeRange') }}
      pages={contenu?.pages}
      changer={(pages) => changer({ ...contenu, pages })}
    >
      {(regles || typeof contenu?.rule === 'string') && (
        <Champ
          libelle={mot('rule')}
          libelleCache
          avant={mot('rule')}
          enterKeyHint="next"
          value={contenu?.rule ?? ''}
          onChange={(e) => changer({ ...contenu, rule: e.target.value })}
        />
      )}
    </PageRangeBlock>
  );
  const livres = (quand: keyof typeof titres) => {
    const blocs: Partial<ArabicPages> = value[quand] ?? {};
    // Takes the book first and gives back the handler for its block. The other book is copied
    // along, so new pages in the text leave the rules as they were.
    const changer = (quoi: keyof ArabicPages) => (change: PageBlock) =>
      onChange({ ...value, [quand]: { ...blocs, [quoi]: change } });
    return (
      <>
        {bloc(quand, mot(livreUnique ? 'mainBook' : 'text'), blocs.text, changer('text'))}
        {!livreUnique && bloc(quand, mot('rules'), blocs.rules, changer('rules'), true)}
      </>
    );
  };

  // The programme card is told to be open as long as the programme or the level is missing, and
  // its folded summary is made of these two.
  return (
    <>
      <CartePliee
        titre={`${mot('program')} · ${niveau}`}
        resume={[program, level && trackingLevelLabel(level, langue)]}
        ouvert={!program || !level}
      >
        <Liste
          libelle={mot('program')}
          options={PROGRAMMES}
          valeur={program}
          changer={(choisi) => onChange({ ...value, program: choisi })}
        />
        <ListeNiveaux
          libelle={niveau}
          enfants={program === CHILDREN_PROGRAMME_NAME}
          valeur={level}
          changer={(choisi) => onChange({ ...value, level: choisi })}
        />
      </CartePliee>
      <SuiviSectionCard quand="today" titre={titres.today}>
        {livres('today')}
        {livreUnique && bloc('today', mot('review'), review, (change) => onChange({ ...value, review: change }))}
      </SuiviSectionCard>
      <SuiviSectionCard quand="homework" titre={titres.homework}>
        {livres('homework')}
      </SuiviSectionCard>
      {livreUnique && (
        <CartePliee titre={mot('exam')} ouvert={examHasContent(exam)}>
          <Champ
            libelle={mot('examTitle')}
            enterKeyHint="next"
            value={exam?.title ?? ''}
            onChange={(e) => onChange({ ...value, exam: { ...exam, title: e.target.value } })}
          />
          <AppreciationPicker
            libelle={mot('examResult')}
            valeur={exam?.appreciation}
            changer={(appreciation) => onChange({ ...value, exam: { ...exam, appreciation } })}
          />
        </CartePliee>
      )}
    </>
  );
}
