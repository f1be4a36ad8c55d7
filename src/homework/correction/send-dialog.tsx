/*
 * Asks for a last confirmation before a correction is sent, with the number of marks and pages and
 * a remark that can still be changed. The caller holds the remark and the `sent` flag; only the
 * progress of the sending is kept here, through `useEnvoi`. Once the caller sets `sent`, the form
 * gives way to a confirmation whose button leaves the whole tool.
 */
import { Send } from 'lucide-react';
import type { Result } from '../../core/client/query';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { ChampTexte } from '../../ui/field';
import { Message } from '../../ui/message';
import { useEnvoi } from '../../ui/use-envoi';
import type { CorrectionToolTexts } from './correction-tool-texts';

interface Props {
  t: CorrectionToolTexts;
  label: string;
  marks: number;
  pages: number;
  note: string;
  /**
   * Called at each keystroke, so `send` has to use the caller's latest remark: it gets no
   * argument.
   */
  setNote: (note: string) => void;
  send: () => Promise<Result>;
  sent: boolean;
  /** Leaves the dialog; the tool stays. */
  back: () => void;
  /** Leaves the tool, after the correction was sent. */
  close: () => void;
}

/** The last look before the student gets the work back. */
export function SendDialog({ t, label, marks, pages, note, setNote, send, sent, back, close }: Props) {
  const envoi = useEnvoi();
  // Only brings up a warning; sending stays possible. A remark of mere spaces counts as none.
  const empty = marks === 0 && !note.trim();

  // This return has to stay below `useEnvoi`, since hooks must run in the same order on each
  // render, whether `sent` is set or not.
  if (sent) {
    return (
      <Dialogue
        titre={label}
        fermer={back}
        pied={
          <button type="button" onClick={close} className={boutonPrincipal}>
            {t.close}
          </button>
        }
      >
        <Message ton="emerald">{t.sent}</Message>
      </Dialogue>
    );
  }
  return (
    <Dialogue
      titre={label}
      fermer={back}
      envoi={envoi}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          icone={<Send className="rtl:-scale-x-100" />}
          texte={label}
          texteOccupe={t.sending}
          onClick={() => void envoi.envoyer(send, { echec: 'Erreur' })}
        />
      }
    >
      <div className="flex flex-col gap-4">
        <p className="text-muted">
          {t.annotations(marks)} · {t.pages(pages)}
        </p>
        <ChampTexte
          libelle={t.noteLabel}
          placeholder={t.notePh}
          rows={2}
          value={note}
          onChange={(e) => setNote(e.target.value)}
        />
        {empty && <Message ton="amber">{t.sendEmptyConfirm}</Message>}
      </div>
    </Dialogue>
  );
}
