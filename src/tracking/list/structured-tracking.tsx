/*
 * Draws a structured record: buildTrackingSections turns it into sections of lines in the app's
 * language, and this code decides how each one looks. The general section becomes a list of
 * captions and values; the others get a heading with an icon and pass their lines to Ligne. The
 * caller's `mention` is handed down to both, so that marks look the same throughout a record.
 */
import { BookOpenCheck, CalendarClock, GraduationCap, type LucideIcon, MessageSquareText } from 'lucide-react';
import type { ReactNode } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import type { TrackingV2 } from '../records/tracking-record';
import { buildTrackingSections, type TrackingLine, type TrackingSection } from '../records/tracking-sections';
import { Passage } from './passage';

/**
 * Exclude leaves out only the part without a heading. A part added to TrackingSection won't
 * compile until it has an icon and a colour here.
 */
const SIGNES: Record<Exclude<TrackingSection['partie'], 'general'>, [LucideIcon, string]> = {
  today: [BookOpenCheck, 'text-emerald-ink'],
  homework: [CalendarClock, 'text-amber-ink'],
  exam: [GraduationCap, 'text-blue-ink'],
  remarks: [MessageSquareText, 'text-muted'],
};

type Mention = NonNullable<TrackingLine['appreciation']>;

interface Props {
  suivi: TrackingV2;
  /** The words for a record that says nothing. */
  rien: string;
  /** How a mark is drawn. */
  mention: (mention: Mention) => ReactNode;
}

/** What a structured record says, section by section, to be read. */
export function StructuredTracking({ suivi, rien, mention }: Props) {
  // The hook is called before the early return, so it runs on every render.
  const sections = buildTrackingSections(suivi, useLangueAppli());
  if (sections.length === 0) return <p className="text-muted">{rien}</p>;
  return (
    <div className="flex flex-col gap-4">
      {sections.map(({ partie, section, lignes }) => {
        // This test comes before SIGNES is read, as it narrows `partie` to the keys of that table.
        // Titles serve as keys here, so they must differ within the section.
        if (partie === 'general') {
          return (
            <dl key={partie} className="flex flex-col gap-1">
              {lignes.map(({ titre, valeur, appreciation }) => (
                <div key={titre} className="flex flex-wrap items-center gap-x-2">
                  <dt className="text-muted">{titre}</dt>
                  <dd>{appreciation ? mention(appreciation) : <Passage texte={valeur} />}</dd>
                </div>
              ))}
            </dl>
          );
        }
        const [Signe, couleur] = SIGNES[partie];
        return (
          // What is to be done is what families look for.
          <section key={partie} className={partie === 'homework' ? '-mx-1 rounded-control bg-amber-soft p-3' : ''}>
            <h3 className="flex items-start gap-2 font-semibold">
              <Signe className={`mt-px ${couleur}`} />
              {section}
            </h3>
            {lignes.map((ligne, rang) => (
              <Ligne key={rang} ligne={ligne} mention={mention} />
            ))}
          </section>
        );
      })}
    </div>
  );
}

/**
 * A line with neither parts nor a mark is free text: it keeps its line breaks and is drawn without
 * its title.
 */
function Ligne({ ligne, mention }: Pick<Props, 'mention'> & { ligne: TrackingLine }) {
  const { titre, valeur, parts, appreciation } = ligne;
  if (parts.length === 0 && !appreciation) {
    return (
      <p className="mt-1.5 whitespace-pre-line">
        <TexteLibre className="block">{valeur}</TexteLibre>
      </p>
    );
  }
  // From here on `valeur` isn't used: the parts come first and the mark last. Each part is its own
  // key, so the parts of a line must differ.
  return (
    <div className="mt-1.5">
      {titre && <p className="text-sm text-muted">{titre}</p>}
      <Suite
        parties={[...parts.map((part) => <Passage key={part} texte={part} />), appreciation && mention(appreciation)]}
      />
    </div>
  );
}
