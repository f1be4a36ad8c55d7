import { BookOpenCheck, CalendarClock, GraduationCap, type LucideIcon, MessageSquareText } from 'lucide-react';
import { Suite } from '../../ui/sequence';
import { trackingLabel } from '../records/tracking-labels';
import type { TrackingV2 } from '../records/tracking-record';
import { buildTrackingSections, type TrackingLine, type TrackingSection } from '../records/tracking-sections';
import { Passage } from './passage';

const SIGNES: Record<Exclude<TrackingSection['partie'], 'general'>, [LucideIcon, string]> = {
  today: [BookOpenCheck, 'text-emerald-ink'],
  homework: [CalendarClock, 'text-amber-ink'],
  exam: [GraduationCap, 'text-blue-ink'],
  remarks: [MessageSquareText, 'text-muted'],
};

/** What a structured record says, to be read only; `rien` are the words for one that says nothing. */
export function SuiviLectureResume({ suivi, lang = 'fr', rien }: { suivi: TrackingV2; lang?: string; rien?: string }) {
  const sections = buildTrackingSections(suivi, lang);
  if (sections.length === 0) return <p className="text-muted">{rien ?? trackingLabel('nothing', lang)}</p>;
  return (
    <div className="flex flex-col gap-4">
      {sections.map(({ partie, section, lignes }) => {
        if (partie === 'general') return <Generalites key={partie} lignes={lignes} lang={lang} />;
        const [Signe, couleur] = SIGNES[partie];
        return (
          // What is to be done is what families look for.
          <section key={partie} className={partie === 'homework' ? '-mx-1 rounded-control bg-amber-soft p-3' : ''}>
            <h3 className="flex items-start gap-2 font-semibold">
              <Signe className={`mt-px ${couleur}`} />
              {section}
            </h3>
            {lignes.map((ligne, rang) => (
              <Ligne key={rang} ligne={ligne} lang={lang} />
            ))}
          </section>
        );
      })}
    </div>
  );
}

function Generalites({ lignes, lang }: { lignes: TrackingLine[]; lang: string }) {
  return (
    <dl className="flex flex-col gap-1">
      {lignes.map(({ titre, valeur, appreciation }) => (
        <div key={titre} className="flex flex-wrap gap-x-2">
          <dt className="text-muted">{titre}</dt>
          <dd className={appreciation ? 'font-semibold' : ''}>
            <Passage texte={valeur} lang={lang} />
          </dd>
        </div>
      ))}
    </dl>
  );
}

function Ligne({ ligne, lang }: { ligne: TrackingLine; lang: string }) {
  const { titre, valeur, parts, appreciation } = ligne;
  if (parts.length === 0 && !appreciation) {
    return (
      <p dir="auto" className="mt-1.5 whitespace-pre-line">
        {valeur}
      </p>
    );
  }
  return (
    <div className="mt-1.5">
      {titre && <p className="text-sm text-muted">{titre}</p>}
      <Suite
        parties={[
          ...parts.map((part) => <Passage key={part} texte={part} lang={lang} />),
          appreciation && <b>{appreciation.libelle}</b>,
        ]}
      />
    </div>
  );
}
