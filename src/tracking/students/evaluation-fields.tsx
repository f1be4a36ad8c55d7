/*
 * Draws the inputs for one exam mark and keeps no state of its own: values come from the draft
 * passed in, and each edit goes back through `changer` as a partial change for the caller to
 * merge. The chosen programme steers the rest. "other" asks for a free name; a programme with
 * levels of its own gets a list of levels and a starred exam part; the others get a free-text
 * level. Whether the draft may be saved is decided elsewhere, by `probleme`. Below the marks,
 * their mean is put into words while they are typed.
 */
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import type { Evaluation } from '../../programme/grades/evaluations-service';
import { ecrireMoyenne, gradeMention, moyenne, TONE_CLASSES } from '../../programme/levels/grade-scale';
import { EXAM_PARTS, localizeExamPart, localizeLevel, localizeProgram } from '../../programme/levels/study-programs';
import { Appreciation } from '../../ui/choice';
import { Champ, ChampListe, ChampTexte } from '../../ui/field';
import { Isole } from '../../ui/isolated';
import { Message } from '../../ui/message';
import { type BrouillonNote, niveauxProposes, partieRequise, programmesProposes } from './evaluation-draft';
import { EVALUATIONS_TEXTS } from './evaluations-texts';

interface Props {
  /**
   * The marks in it are text, so an empty box ('') stays apart from a mark of 0.
   */
  note: BrouillonNote;
  /**
   * Takes just the fields that change. Choosing a programme sends `level: ''` along, since
   * niveau_3 is not in the list of another programme; `programLabel` and `examPart` are left as
   * they were.
   */
  changer: (change: Partial<BrouillonNote>) => void;
  /** The mark as it is stored: its programme and level stay among the choices. */
  modifiee: Evaluation | null;
  /**
   * Written YYYY-MM-DD like `examDate`, and used as the `max` of the date input.
   */
  aujourdhui: string;
}

/** What a teacher says of an exam. */
export function ChampsDeLaNote({ note, changer, modifiee, aujourdhui }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(EVALUATIONS_TEXTS, langue);
  const { programId } = note;
  // The stored level is offered only while the stored programme is the one chosen. A nuvrel mark
  // at niveau_14 finds niveau_14 added at the end of the list; after a switch to medina null goes
  // in instead, so that no nuvrel level slips in among the books. The result is null for a
  // programme without levels of its own and for the empty choice, and the level is then a free
  // text.
  const niveaux = niveauxProposes(programId, modifiee?.programId === programId ? modifiee.level : null);
  return (
    <div className="flex flex-col gap-4">
      <ChampListe
        name="programId"
        libelle={`${t.program} *`}
        value={programId}
        autoFocus
        onChange={(e) => changer({ programId: e.target.value, level: '' })}
      >
        <option value="">{t.selectProgram}</option>
        {programmesProposes(modifiee?.programId).map((id) => (
          <option key={id} value={id}>
            {id === 'other' ? t.otherOption : localizeProgram(id, null, langue)}
          </option>
        ))}
      </ChampListe>
      {programId === 'other' && (
        <Champ
          name="programLabel"
          libelle={t.programOther}
          value={note.programLabel}
          onChange={(e) => changer({ programLabel: e.target.value })}
        />
      )}
      <div className="flex flex-wrap gap-3">
        {niveaux ? (
          <ChampListe
            libelle={t.level}
            value={note.level}
            onChange={(e) => changer({ level: e.target.value })}
            className="flex-1 basis-36"
          >
            <option value="">{t.selectProgram}</option>
            {niveaux.map((niveau) => (
              <option key={niveau} value={niveau}>
                {localizeLevel(niveau, langue)}
              </option>
            ))}
          </ChampListe>
        ) : (
          <Champ
            libelle={t.level}
            placeholder={t.levelPh}
            value={note.level}
            onChange={(e) => changer({ level: e.target.value })}
            className="flex-1 basis-36"
          />
        )}
        <Champ
          name="examDate"
          type="date"
          libelle={`${t.examDate} *`}
          max={aujourdhui}
          value={note.examDate}
          onChange={(e) => changer({ examDate: e.target.value })}
          className="flex-1 basis-36"
        />
      </div>
      {programId && (
        <div>
          <Appreciation
            name="examPart"
            libelle={partieRequise(programId) ? `${t.examPart} *` : t.examPart}
            options={EXAM_PARTS.map((partie) => ({ valeur: partie, texte: localizeExamPart(partie, langue) }))}
            valeur={note.examPart}
            changer={(examPart) => changer({ examPart })}
          />
          <p className="mt-1.5 text-sm text-muted">{t.partHint}</p>
        </div>
      )}
      <div className="flex gap-3">
        {(['written', 'oral'] as const).map((champ) => (
          <Champ
            key={champ}
            name={champ}
            type="number"
            inputMode="decimal"
            libelle={t[champ]}
            placeholder="—"
            value={note[champ]}
            onChange={(e) => changer({ [champ]: e.target.value })}
            className="flex-1"
          />
        ))}
      </div>
      <Mention notes={[note.written, note.oral]} />
      <ChampTexte
        libelle={t.comment}
        placeholder={t.commentPh}
        rows={2}
        value={note.comment}
        onChange={(e) => changer({ comment: e.target.value })}
      />
      <Message ton="blue">
        <b className="block">{t.levelUpTitle}</b>
        {t.levelUp}
      </Message>
    </div>
  );
}

/** The word for the mean of the marks, while they are typed. It is not stored. */
function Mention({ notes }: { notes: string[] }) {
  const langue = useLangueAppli();
  // Gets the raw text of both inputs, as far as it has been typed.
  const moyenneDesNotes = moyenne(notes);
  // Null means that there is no mean yet, so the whole box stays away.
  if (moyenneDesNotes === null) return null;
  // Word and colours both come from this one mean, so they change together.
  const { label, tone } = gradeMention(moyenneDesNotes, langue);
  return (
    <p role="status" className={`rounded-card border p-3 text-sm ${TONE_CLASSES[tone]}`}>
      <span className="block">{textPicker(EVALUATIONS_TEXTS, langue).autoMention}</span>
      <b>{label}</b> <Isole>{ecrireMoyenne(moyenneDesNotes)}</Isole>
    </p>
  );
}
