import { type ReactNode, useState } from 'react';
import { BandeJours, type Jour } from './tabs';

export interface Heure {
  cle: string;
  /** "17:30", or "17:30 → 18:30" */
  texte: string;
  ferme?: boolean;
}

interface Choix {
  /** Keys of hours, of whatever day. */
  choisies: readonly string[];
  /** A tap on an hour, also on a chosen one. */
  choisir: (cle: string) => void;
}

const heure =
  'min-h-11 rounded-control border border-emerald-line bg-emerald-soft px-1 text-sm font-semibold text-emerald-ink aria-pressed:border-blue aria-pressed:bg-blue aria-pressed:text-white disabled:opacity-50';

/** Free times as buttons, as many in a row as fit. */
export function Heures({ heures, choisies, choisir }: Choix & { heures: readonly Heure[] }) {
  const lettres = Math.max(...heures.map(({ texte }) => texte.length));
  return (
    <div
      className="grid gap-2"
      style={{ gridTemplateColumns: `repeat(auto-fill, minmax(${2.65 + lettres * 0.3}rem, 1fr))` }}
    >
      {heures.map(({ cle, texte, ferme }) => (
        <button
          key={cle}
          type="button"
          aria-pressed={choisies.includes(cle)}
          disabled={ferme}
          onClick={() => choisir(cle)}
          className={heure}
        >
          <bdi dir="ltr">{texte}</bdi>
        </button>
      ))}
    </div>
  );
}

export interface JourLibre extends Pick<Jour, 'cle' | 'nom' | 'date'> {
  heures: readonly Heure[];
}

/**
 * The free times of some days: on phones a row of days with the hours of the open one, from tablets up a column for
 * each day (in a `large` dialog). It opens on the chosen time, else on the first day with free times.
 */
export function HeuresParJour({ libelle, jours, ...choix }: Choix & { libelle: string; jours: readonly JourLibre[] }) {
  const [demande, setDemande] = useState<string | null>(null);
  const aChoisi = ({ heures }: JourLibre) => heures.some(({ cle }) => choix.choisies.includes(cle));
  const libres = jours.filter(({ heures }) => heures.length > 0);
  const ouvert = libres.find(({ cle }) => cle === demande) ?? libres.find(aChoisi) ?? libres[0];
  const rien = <p className="py-3 text-center text-muted">—</p>;
  return (
    <>
      <div className="sm:hidden">
        <BandeJours
          libelle={libelle}
          ouvert={ouvert?.cle ?? null}
          ouvrir={setDemande}
          jours={jours.map((jour) => ({
            ...jour,
            etat: aChoisi(jour) ? 'choisi' : jour.heures.length > 0 ? 'libre' : 'complet',
            ferme: jour.heures.length === 0,
          }))}
        >
          <div className="pt-4">{ouvert ? <Heures {...choix} heures={ouvert.heures} /> : rien}</div>
        </BandeJours>
      </div>
      <div className="hidden auto-cols-fr grid-flow-col gap-2 sm:grid">
        {jours.map(({ cle, nom, date, heures }) => (
          <section key={cle}>
            <h3 className="mb-2 text-center text-sm">
              <b>{nom}</b> <bdi dir="ltr">{date}</bdi>
            </h3>
            {heures.length > 0 ? <Heures {...choix} heures={heures} /> : rien}
          </section>
        ))}
      </div>
    </>
  );
}

/** What a colour of the hours means. */
export function Legende({ couleur, children }: { couleur: string; children: ReactNode }) {
  return (
    <span className="flex items-center gap-1.5">
      <span className={`size-3.5 rounded-mark border ${couleur}`} />
      {children}
    </span>
  );
}
