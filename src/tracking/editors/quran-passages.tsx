/*
 * Edits lists of Qur'an passages, each with its surah or span of surahs, its verses, juz' and,
 * where asked for, an appreciation. The record belongs to the caller: a change in a field makes a
 * new passage, the block puts it into a copy of the list, and the whole list goes up. Whether a
 * passage spans several surahs and whether its verses are wrong is worked out from the passage on
 * each render. The one thing kept here is whether a passage's details are unfolded.
 */
import { ChevronDown, Trash2 } from 'lucide-react';
import { type ComponentProps, type ReactNode, useId, useState } from 'react';
import { SURAHS } from '../../programme/catalogues/surahs';
import { Segments } from '../../ui/choice';
import { boutonSecondPetit, boutonTexte } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { isSurahRange, JUZ_LIST, type QuranEntry, surahVerseCount } from '../records/tracking-record';
import { AppreciationPicker, Liste, Nombre, siModifiable, TeteDeBloc, useMots } from './editor-fields';
import { changerSourate, etendrePassage, passageEntier, passageFaux, type VersetsFaux } from './quran-passage';

/**
 * Values are strings because a record may hold the surah as a number or as a string; whoever looks
 * one up here has to convert it with String first.
 */
const SOURATES = SURAHS.map(({ number, name }) => ({ valeur: String(number), texte: `${number}. ${name}` }));
const JUZ = JUZ_LIST.map((juz) => ({ valeur: juz, texte: juz }));

interface BlocProps {
  titre: string;
  /** Of which part of the record: the same titles stand in both. */
  partie: string;
  /**
   * Null, undefined and an empty list look the same: one blank passage.
   */
  passages: QuranEntry[] | null | undefined;
  changer: (passages: QuranEntry[]) => void;
  /** Each passage has its own appreciation: those recited, not those to prepare. */
  notes?: boolean;
}

/** What is learnt or revised: surah and verses in one row, what rarely changes folded behind the juz'. */
export function QuranLinesBlock({ titre, partie, passages, changer, notes }: BlocProps) {
  const mot = useMots();
  // The blank passage is for show until something is entered; the first change sends it up as a
  // list of one.
  const montres = passages?.length ? passages : [{}];
  // Passages are keyed by their place in the list, so whatever state a row holds belongs to the
  // place and not to the passage. The first row carries the block's heading and its add button,
  // the later ones just their unfold button.
  return (
    <section aria-label={`${partie} — ${titre}`} className="flex flex-col gap-2">
      {montres.map((passage, rang) => (
        <Passage
          key={rang}
          passage={passage}
          changer={(change) => changer(montres.with(rang, change))}
          retirer={montres.length > 1 ? () => changer(montres.filter((_, autre) => autre !== rang)) : undefined}
          notes={notes}
          tete={(plis) =>
            rang > 0 ? (
              <div>{plis}</div>
            ) : (
              <TeteDeBloc
                titre={titre}
                detail={plis}
                ajouter={() => changer([...montres, {}])}
                texteAjouter={mot('addSurah')}
              />
            )
          }
        />
      ))}
    </section>
  );
}

interface PassageProps {
  passage: QuranEntry;
  changer: (passage: QuranEntry) => void;
  /**
   * Left out when the passage is the only one, which also hides the remove button.
   */
  retirer?: () => void;
  notes?: boolean;
  /** The line above, around the button that unfolds the rest. */
  tete: (plis: ReactNode) => ReactNode;
}

function Passage({ passage, changer, retirer, notes, tete }: PassageProps) {
  const [ouvert, setOuvert] = useState(false);
  // Shared prefix for the ids that tie the unfold button to its panel and the verse fields to the
  // note under them.
  const id = useId();
  const mot = useMots();
  const { surah, surahTo, juz, verseFrom, verseTo, appreciation } = passage;
  const plusieurs = isSurahRange(passage);
  const versets = surahVerseCount(surah);
  // A wrong verse is marked but not held back: the change has already gone to the caller when this
  // is worked out.
  const faux = passageFaux(passage);
  // Goes through changerSourate so that the juz' follows the surah: choosing 67 sets it to 29,
  // choosing 2 empties it. The verses stay as typed, so a shorter surah can put them out of range,
  // such as verse 12 after a change to surah 1.
  const sourate = (cle: 'surah' | 'surahTo', libelle: string, avant?: string) => (
    <Liste
      libelle={libelle}
      libelleCache
      avant={avant}
      options={SOURATES}
      valeur={passage[cle]}
      changer={(choisie) => changer(changerSourate(passage, cle, choisie))}
      className="flex-2 basis-36"
    />
  );

  // The described-by id has to match the id given to the Ligne around the field: one for each
  // verse when there are several surahs, a common one when there is a single surah.
  const verset = (
    cle: 'verseFrom' | 'verseTo',
    mots: Pick<ComponentProps<typeof Nombre>, 'libelle' | 'avant' | 'placeholder'>,
  ) => (
    <Nombre
      {...mots}
      valeur={passage[cle]}
      changer={(typed) => changer({ ...passage, [cle]: typed })}
      invalide={faux?.champs.includes(cle)}
      decritPar={`${id}-${plusieurs ? cle : 'versets'}`}
    />
  );
  // With several surahs each row shows the fault of its own verse. Both rows show it when the
  // first and last surah are the same and the verses are reversed, as in 2 to 2 with verses 9 to
  // 3.
  const fauteDe = (cle: 'verseFrom' | 'verseTo') => (faux?.champs.includes(cle) ? faux : null);

  // The whole-surah button has two conditions. For one surah the verse count must be known, since
  // it becomes the last verse; for several it appears while a verse is filled in, because all it
  // does then is clear them.
  return (
    <div
      role="group"
      aria-label={SOURATES.find(({ valeur }) => valeur === String(surah))?.texte ?? mot('surah')}
      className="flex flex-col gap-2"
    >
      {tete(
        <button
          type="button"
          aria-expanded={ouvert}
          aria-controls={id}
          onClick={() => setOuvert(!ouvert)}
          className="inline-flex min-h-11 items-center gap-1.5 text-sm text-muted"
        >
          {mot('juz')} {juz}
          <ChevronDown className={`size-4 transition-transform ${ouvert ? 'rotate-180' : ''}`} />
        </button>,
      )}
      {ouvert && (
        <div id={id} className="flex flex-wrap items-center gap-2 rounded-control bg-ground p-2">
          <Segments
            libelle={mot('surah')}
            libelleCache
            options={[
              { valeur: 'une', texte: mot('oneSurah') },
              { valeur: 'plusieurs', texte: mot('surahRange') },
            ]}
            valeur={plusieurs ? 'plusieurs' : 'une'}
            changer={(choix) => changer(etendrePassage(passage, choix === 'plusieurs'))}
            className={`w-full ${siModifiable}`}
          />
          <Liste
            libelle={mot('juz')}
            libelleCache
            avant={mot('juz')}
            options={JUZ}
            valeur={juz}
            changer={(choisi) => changer({ ...passage, juz: choisi })}
            className="flex-1 basis-32"
          />
          {(plusieurs ? verseFrom || verseTo : versets) && (
            <button
              type="button"
              onClick={() => changer(passageEntier(passage))}
              className={`${boutonSecondPetit} flex-1 ${siModifiable}`}
            >
              {plusieurs ? mot('wholeSurahs') : mot('wholeSurah')}
              {!plusieurs && <Isole>(1 – {versets})</Isole>}
            </button>
          )}
          {retirer && (
            <button
              type="button"
              onClick={() => {
                // The row that moves up into this place would take over the open state, so it is
                // folded before the passage goes.
                setOuvert(false);
                retirer();
              }}
              className={`${boutonTexte} ${siModifiable}`}
            >
              <Trash2 />
              {mot('removeRange')}
            </button>
          )}
        </div>
      )}
      {plusieurs ? (
        <>
          <Ligne id={`${id}-verseFrom`} bornes={mot('startVerse')} versets={versets} faux={fauteDe('verseFrom')}>
            {sourate('surah', mot('surahFrom'), mot('surahFrom'))}
            {verset('verseFrom', { libelle: mot('startVerse'), placeholder: mot('verse') })}
          </Ligne>
          <Ligne
            id={`${id}-verseTo`}
            bornes={mot('endVerse')}
            versets={surahVerseCount(surahTo)}
            faux={fauteDe('verseTo')}
          >
            {sourate('surahTo', mot('surahTo'), mot('surahTo'))}
            {verset('verseTo', { libelle: mot('endVerse'), placeholder: mot('verse') })}
          </Ligne>
        </>
      ) : (
        <Ligne id={`${id}-versets`} bornes={mot('verses')} versets={versets} faux={faux}>
          {sourate('surah', mot('surah'))}
          <div className="flex flex-1 basis-41 flex-wrap gap-2">
            {verset('verseFrom', { libelle: `${mot('verses')} ${mot('from')}`, avant: mot('from') })}
            {verset('verseTo', { libelle: `${mot('verses')} ${mot('to')}`, avant: mot('to') })}
          </div>
        </Ligne>
      )}
      {notes && (
        <AppreciationPicker
          libelle={mot('appreciation')}
          libelleCache
          valeur={appreciation}
          changer={(choisie) => changer({ ...passage, appreciation: choisie })}
        />
      )}
    </div>
  );
}

/** A surah and its verses; how many there are is said while one is typed. */
function Ligne(props: {
  id: string;
  bornes: string;
  /**
   * Null when the number of verses isn't known; the note is then left out unless there is a fault
   * to tell.
   */
  versets: number | null;
  faux: VersetsFaux | null;
  children: ReactNode;
}) {
  const { id, bornes, versets, faux, children } = props;
  const mot = useMots();
  // The range follows a fault of verses beyond the surah, such as 1 – 7 for surah 1, but not one
  // of reversed verses, where the limits would explain nothing. Without a fault the note is in the
  // page at zero height and opens while an input in this group has the focus.
  return (
    <div className="group/versets">
      <div className="flex flex-wrap gap-2">{children}</div>
      {(versets || faux) && (
        <p
          id={id}
          className={`text-sm ${
            faux
              ? 'mt-1.5 text-alert'
              : // It goes a moment late: a tap on what lies below still finds it in its place.
                'max-h-0 overflow-hidden text-muted transition-[max-height] delay-300 duration-0 group-has-[input:focus]/versets:max-h-12 group-has-[input:focus]/versets:delay-0'
          }`}
        >
          {faux ? mot(faux.texte) : bornes}{' '}
          {versets && faux?.texte !== 'versesReversed' && <Isole>(1 – {versets})</Isole>}
        </p>
      )}
    </div>
  );
}
