import { Send } from 'lucide-react';
import { useState } from 'react';
import type { Result } from '../../core/client/query';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { ChampTexte } from '../../ui/field';
import { Message } from '../../ui/message';
import type { CorrectionToolTexts } from './correction-tool-texts';

interface Props {
  t: CorrectionToolTexts;
  label: string;
  marks: number;
  pages: number;
  note: string;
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
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const empty = marks === 0 && !note.trim();

  async function submit() {
    setBusy(true);
    setError(null);
    const result = await send();
    setBusy(false);
    if (!result.success) setError(result.error || 'Erreur');
  }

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
      occupe={busy}
      message={error && <Message ton="rose">{error}</Message>}
      pied={
        <BoutonOccupe
          type="button"
          occupe={busy}
          icone={<Send className="rtl:-scale-x-100" />}
          texte={label}
          texteOccupe={t.sending}
          onClick={() => void submit()}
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
          disabled={busy}
          value={note}
          onChange={(e) => setNote(e.target.value)}
        />
        {empty && <Message ton="amber">{t.sendEmptyConfirm}</Message>}
      </div>
    </Dialogue>
  );
}
