import { BookOpenCheck, CalendarClock, type LucideIcon, MessageSquareText } from 'lucide-react';
import { Badge } from '../../ui/badge';
import { Suite } from '../../ui/sequence';
import { trackingLabel } from '../records/tracking-labels';
import type { TrackingV2 } from '../records/tracking-record';
import { buildTrackingSections, type TrackingLine } from '../records/tracking-sections';

type Mot = Parameters<typeof trackingLabel>[0];
const SIGNES: readonly { titres: readonly Mot[]; icone: LucideIcon; ton: string; bloc?: string }[] = [
  { titres: ['remarks'], icone: MessageSquareText, ton: 'text-muted' },
  {
    titres: ['homeworkArabe', 'homeworkCoran'],
    icone: CalendarClock,
    ton: 'text-amber-ink',
    bloc: '-mx-1 rounded-control bg-amber-soft p-3',
  },
];

/** What a structured record says, to be read. */
export function SuiviLectureResume({ suivi, lang = 'fr' }: { suivi: TrackingV2; lang?: string }) {
  const sections = buildTrackingSections(suivi, lang);
  if (sections.length === 0) return <p className="text-muted">{trackingLabel('nothing', lang)}</p>;
  return (
    <div lang={lang} dir={lang === 'ar' ? 'rtl' : 'ltr'} className="flex flex-col gap-4">
      {sections.map(({ section, lignes }) => {
        const signe = SIGNES.find(({ titres }) => titres.some((mot) => trackingLabel(mot, lang) === section));
        const Icone = signe?.icone ?? BookOpenCheck;
        return (
          <section key={section} className={`flex flex-col gap-2 ${signe?.bloc ?? ''}`}>
            {section && (
              <h3 className="flex items-center gap-2 font-semibold">
                <Icone className={signe?.ton ?? 'text-emerald-ink'} />
                {section}
              </h3>
            )}
            {lignes.map((ligne, rang) => (
              <Ligne key={rang} ligne={ligne} lang={lang} />
            ))}
          </section>
        );
      })}
    </div>
  );
}

const COULEURS: Partial<Record<string, Parameters<typeof Badge>[0]['color']>> = {
  excellent: 'success',
  very_good: 'success',
  good: 'blue',
  average: 'warning',
  insufficient: 'danger',
};

function Ligne({ ligne: { titre, valeur, parts, appreciation }, lang }: { ligne: TrackingLine; lang: string }) {
  if (!titre && parts.length === 0 && !appreciation) {
    return (
      <p dir="auto" className="whitespace-pre-line">
        {valeur}
      </p>
    );
  }
  return (
    <div>
      <p className="text-sm text-muted">{titre}</p>
      <Suite
        parties={[
          ...parts.map((partie) => <NomsArabes key={partie} texte={partie} lang={lang} />),
          appreciation && <Badge color={COULEURS[appreciation.cle]}>{appreciation.libelle}</Badge>,
        ]}
      />
    </div>
  );
}

/** "Sourate : النبأ (78)": in another language the name alone runs from right to left; in Arabic the arrows turn. */
function NomsArabes({ texte, lang }: { texte: string; lang: string }) {
  if (lang === 'ar') return texte.replaceAll('→', '←');
  return texte
    .split(/(\p{Script=Arabic}(?:[\p{Script=Arabic}\s]*\p{Script=Arabic})?)/u)
    .map((morceau, rang) => (rang % 2 === 1 ? <bdi key={rang}>{morceau}</bdi> : morceau));
}
