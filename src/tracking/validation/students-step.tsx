/*
 * Lets the teacher of a group fill in the common tracking and say of each student whether they
 * were there, with a mark and a remark. StudentsStep keeps no state: a card builds a whole new
 * DitDeLEleve from the one it was given, and StudentsStep adds the student's id before it goes to
 * the parent. The common tracking is not edited here; remplir asks the parent to open it. The
 * wording of the marks is shared with the tracking step, so that a mark reads the same for a group
 * and for a single student.
 */
import { BookOpenCheck, ChevronRight } from 'lucide-react';
import { nomDe } from '../../core/people/full-name';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Appreciation } from '../../ui/choice';
import { boutonSecond, carreIcone, carte, ligne } from '../../ui/classes';
import { ChampTexte } from '../../ui/field';
import { FOND } from '../../ui/tones';
import { APPRECIATION_LEVELS } from '../records/appreciation';
import { type DitDeLEleve, type Membre, PRESENT } from './validation-rules';
import { COURSE_VALIDATION_TEXTS, type ValidationTexts } from './validation-texts';

/** The five marks in the words of the confirmation. */
export function motsDesNotes(t: ValidationTexts) {
  // Paired with APPRECIATION_LEVELS by position: the first level gets the first word, and so on. A
  // level added, removed or moved there needs the same here, or marks would be stored under a key
  // that doesn't match the word chosen.
  const mots = [t.apprExcellent, t.apprVeryGood, t.apprGood, t.apprAverage, t.apprWeak];
  return APPRECIATION_LEVELS.map(({ cle }, rang) => ({ valeur: cle as string, texte: mots[rang] }));
}

interface Props {
  membres: readonly Membre[];
  /**
   * By student id. A member without an entry is shown as PRESENT, and gets an entry of their own
   * when the teacher first changes something on the card.
   */
  dits: Readonly<Record<string, DitDeLEleve>>;
  /**
   * Receives the full answer for one student, not just the field that changed, so the parent can
   * replace the entry as it is.
   */
  changer: (id: string, dit: DitDeLEleve) => void;
  /** The common record says something. */
  rempli: boolean;
  /** It says what the last lesson's did. */
  repris: boolean;
  /**
   * Called from both forms of the first section: the row that shows what is filled in, and the
   * button shown while rempli is false. In that second form repris plays no part.
   */
  remplir: () => void;
}

/** Of a group: one tracking for all, then who was there, and what there is to say of each. */
export function StudentsStep({ membres, dits, changer, rempli, repris, remplir }: Props) {
  const t = textPicker(COURSE_VALIDATION_TEXTS, useLangueAppli());
  return (
    <>
      <section className={carte}>
        {rempli ? (
          <button type="button" onClick={remplir} className={ligne}>
            <span className={`${carreIcone} ${repris ? FOND.amber : FOND.emerald}`}>
              <BookOpenCheck />
            </span>
            <span className="min-w-0 flex-1">
              <span className="block font-semibold">{t.commonTitle}</span>
              <span className={`block text-sm ${repris ? 'text-amber-ink' : 'text-emerald-ink'}`}>
                {repris ? t.seedPrev : t.commonFilled}
              </span>
            </span>
            <ChevronRight className="text-muted rtl:-scale-x-100" />
          </button>
        ) : (
          <div className="flex flex-col gap-3 p-4">
            <div className="flex gap-3">
              <span className={`${carreIcone} ${FOND.blue}`}>
                <BookOpenCheck />
              </span>
              <div className="min-w-0 flex-1">
                <h3 className="font-semibold">{t.commonTitle}</h3>
                <p className="text-sm text-muted">{t.commonDesc}</p>
              </div>
            </div>
            <button type="button" onClick={remplir} className={boutonSecond}>
              {t.commonFill}
            </button>
          </div>
        )}
      </section>
      <div>
        <h3 className="text-lg font-semibold">{t.indivTitle}</h3>
        <p className="text-sm text-muted">{t.perStudentDesc}</p>
      </div>
      {membres.map((membre) => (
        <GroupStudentCard
          key={membre.id}
          membre={membre}
          dit={dits[membre.id] ?? PRESENT}
          changer={(dit) => changer(membre.id, dit)}
        />
      ))}
    </>
  );
}

/**
 * The mark and the remark are asked of a student who is present. Marking the student absent hides
 * them but leaves them in dit, so they are back if the presence is corrected. Presence can't be
 * emptied: a null answer is ignored, whereas a null mark is passed on and clears the mark.
 */
function GroupStudentCard(props: { membre: Membre; dit: DitDeLEleve; changer: (dit: DitDeLEleve) => void }) {
  const { membre, dit, changer } = props;
  const t = textPicker(COURSE_VALIDATION_TEXTS, useLangueAppli());
  // Also names the fields for the mark and the remark, which would otherwise read alike on all the
  // cards of the group.
  const nom = nomDe(membre);
  return (
    <section className={`${carte} flex flex-col gap-3 p-4`}>
      <Appreciation
        libelle={nom}
        options={[
          { valeur: 'present', texte: t.stPresent, ton: 'emerald' },
          { valeur: 'absent_justified', texte: t.stAbsJust, ton: 'amber' },
          { valeur: 'absent_unjustified', texte: t.stAbsUnjust, ton: 'rose' },
        ]}
        valeur={dit.presence}
        changer={(presence) => presence && changer({ ...dit, presence })}
      />
      {dit.presence === 'present' && (
        <>
          <Appreciation
            libelle={t.indivAppreciation}
            de={nom}
            options={motsDesNotes(t)}
            valeur={dit.appreciation}
            changer={(appreciation) => changer({ ...dit, appreciation })}
          />
          <ChampTexte
            libelle={`${t.indivNote} — ${nom}`}
            libelleCache
            placeholder={t.indivNote}
            rows={1}
            value={dit.remarque}
            onChange={(e) => changer({ ...dit, remarque: e.target.value })}
          />
        </>
      )}
    </section>
  );
}
