import { BookOpenCheck, CalendarClock } from 'lucide-react';
import type { ReactNode } from 'react';
import { ARABIC_PROGRAMME_NAMES, CHILDREN_PROGRAMME_NAME } from '../../programme/catalogues/study-catalogues';
import { carte } from '../../ui/classes';
import { SectionCard } from '../../ui/cards';
import { Champ, ChampTexte } from '../../ui/field';
import { Repliable } from '../../ui/folding';
import { PROGRAM_LEVELS, SAFF_LEVELS } from '../records/program-levels';
import { programLevelLabel, saffLevelLabel, trackingLabel, trackingLevelLabel } from '../records/tracking-labels';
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
import { AppreciationPicker, CadreEditeur, Liste } from './editor-fields';
import { PagesDuLivre } from './page-ranges';
import { PassagesDuCoran } from './quran-passages';

interface Props<T> {
  value: T;
  onChange: (value: T) => void;
  lang: string;
}

/** The form of a structured record. It keeps nothing: each change gives the whole record. */
export function SuiviEditor({
  value,
  onChange,
  lang = 'ar',
  readOnly,
}: {
  value: TrackingV2;
  onChange: (value: TrackingV2) => void;
  lang?: string;
  readOnly?: boolean;
}) {
  return (
    <CadreEditeur lang={lang} readOnly={readOnly}>
      <div className={`${carte} p-3`}>
        <AppreciationPicker
          lang={lang}
          libelle={trackingLabel('appreciation', lang)}
          valeur={value.appreciation}
          changer={(appreciation) => onChange({ ...value, appreciation })}
        />
      </div>
      {value.kind === 'coran' ? (
        <PartiesCoran value={value} onChange={onChange} lang={lang} />
      ) : (
        <PartiesArabe value={value} onChange={onChange} lang={lang} />
      )}
      <div className={`${carte} p-3`}>
        <ChampTexte
          libelle={trackingLabel('remarks', lang)}
          value={value.remarks ?? ''}
          onChange={(e) => onChange({ ...value, remarks: e.target.value })}
        />
      </div>
    </CadreEditeur>
  );
}

function PartiesCoran({ value, onChange, lang }: Props<QuranTracking>) {
  const parties = (quand: 'today' | 'homework') => {
    const passages: Partial<QuranPassages> = value[quand] ?? {};
    return (['memo', 'review'] as const).map((quoi) => (
      <PassagesDuCoran
        key={quoi}
        titre={trackingLabel(quoi, lang)}
        lang={lang}
        passages={passages[quoi]}
        changer={(liste) => onChange({ ...value, [quand]: { ...passages, [quoi]: liste } })}
        notes={quand === 'today'}
      />
    ));
  };
  return (
    <>
      <Partie quand="today" titre={trackingLabel('todayCoran', lang)}>
        {parties('today')}
      </Partie>
      <Partie quand="homework" titre={trackingLabel('homeworkCoran', lang)}>
        {parties('homework')}
      </Partie>
    </>
  );
}

const NIVEAUX = PROGRAM_LEVELS.filter(({ value }) => value !== 13);
const PROGRAMMES = ARABIC_PROGRAMME_NAMES.map((nom) => ({ valeur: nom, texte: nom }));

function PartiesArabe({ value, onChange, lang }: Props<ArabicTracking>) {
  const mot = (cle: Parameters<typeof trackingLabel>[0]) => trackingLabel(cle, lang);
  const { program, level, review, exam } = value;
  const livreUnique = usesMainBook(value);
  const niveau = mot(livreUnique ? 'yearSemester' : 'level');
  const niveaux =
    program === CHILDREN_PROGRAMME_NAME
      ? SAFF_LEVELS.map(({ key }) => ({ valeur: key, texte: saffLevelLabel(key, lang) }))
      : NIVEAUX.map((un) => ({ valeur: String(un.value), texte: programLevelLabel(un.value, lang) }));

  const bloc = (titre: string, contenu: PageBlock | undefined, changer: (bloc: PageBlock) => void, regles = false) => (
    <PagesDuLivre
      titre={titre}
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
    </PagesDuLivre>
  );
  const livres = (quand: 'today' | 'homework') => {
    const blocs: Partial<ArabicPages> = value[quand] ?? {};
    const changer = (quoi: keyof ArabicPages) => (change: PageBlock) =>
      onChange({ ...value, [quand]: { ...blocs, [quoi]: change } });
    return (
      <>
        {bloc(mot(livreUnique ? 'mainBook' : 'text'), blocs.text, changer('text'))}
        {!livreUnique && bloc(mot('rules'), blocs.rules, changer('rules'), true)}
      </>
    );
  };

  return (
    <>
      <div className={carte}>
        <Repliable
          titre={`${mot('program')} · ${niveau}`}
          sousTitre={[program, level && trackingLevelLabel(level, lang)].filter(Boolean).join(' · ')}
          ouvert={!program || !level}
        >
          <div className="flex flex-col gap-3">
            <Liste
              lang={lang}
              libelle={mot('program')}
              options={PROGRAMMES}
              valeur={program}
              changer={(choisi) => onChange({ ...value, program: choisi })}
            />
            <Liste
              lang={lang}
              libelle={niveau}
              options={niveaux}
              nommer={(stocke) => trackingLevelLabel(stocke, lang)}
              valeur={level}
              changer={(choisi) => onChange({ ...value, level: choisi })}
            />
          </div>
        </Repliable>
      </div>
      <Partie quand="today" titre={mot('todayArabe')}>
        {livres('today')}
        {livreUnique && bloc(mot('review'), review, (change) => onChange({ ...value, review: change }))}
      </Partie>
      <Partie quand="homework" titre={mot('homeworkArabe')}>
        {livres('homework')}
      </Partie>
      {livreUnique && (
        <div className={carte}>
          <Repliable titre={mot('exam')} ouvert={examHasContent(exam)}>
            <div className="flex flex-col gap-3">
              <Champ
                libelle={mot('examTitle')}
                enterKeyHint="next"
                value={exam?.title ?? ''}
                onChange={(e) => onChange({ ...value, exam: { ...exam, title: e.target.value } })}
              />
              <AppreciationPicker
                lang={lang}
                libelle={mot('examResult')}
                valeur={exam?.appreciation}
                changer={(appreciation) => onChange({ ...value, exam: { ...exam, appreciation } })}
              />
            </div>
          </Repliable>
        </div>
      )}
    </>
  );
}

const BANDES = {
  today: { icon: BookOpenCheck, headerAccent: 'emerald' },
  homework: { icon: CalendarClock, headerAccent: 'amber' },
} as const;

/** What was done today, or is to be done for the next lesson: the two parts that are told apart at a glance. */
function Partie({ quand, titre, children }: { quand: keyof typeof BANDES; titre: string; children: ReactNode }) {
  return (
    <SectionCard title={titre} {...BANDES[quand]} padded={false}>
      <div className="flex flex-col gap-3 px-3 pt-1 pb-3">{children}</div>
    </SectionCard>
  );
}
