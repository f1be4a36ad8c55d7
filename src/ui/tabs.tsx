import { Check } from 'lucide-react';
import { useId, type KeyboardEvent, type ReactNode } from 'react';
import type { Langue } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';

interface Onglet<T> {
  cle: T;
  texte: ReactNode;
  ferme?: boolean;
}

interface Props<T> {
  /** What the tabs choose from; read out, not drawn. */
  libelle: string;
  ouvert: T | null;
  ouvrir: (cle: T) => void;
  /** What the open tab shows. */
  children: ReactNode;
}

/** The tabs of a page, or the filters of a list. On narrow screens they scroll sideways. */
export function Onglets<T extends string>({ onglets, ...props }: Props<T> & { onglets: readonly Onglet<T>[] }) {
  return <Bande {...props} onglets={onglets} onglet="px-2.5 font-medium whitespace-nowrap text-muted" />;
}

export interface Jour {
  cle: string;
  /** "lun.", "الخميس"; drawn without its article: seven with it don't fit. */
  nom: string;
  /** "22/12" */
  date?: string;
  /** Free times, the chosen time, or nothing free… */
  etat?: 'libre' | 'choisi' | 'complet';
  /** …or a sign of another kind in their place, such as a number. */
  signe?: ReactNode;
  /** Can't be opened. */
  ferme?: boolean;
}

/** A row of days, one open. For the usual "a day, then one of its hours" see `HeuresParJour`. */
export function BandeJours({ jours, ...props }: Props<string> & { jours: readonly Jour[] }) {
  const etats = ETATS[useLangueAppli()];
  return (
    <Bande
      {...props}
      rangee="-mx-4"
      onglet="min-w-11 flex-[1_0_auto] flex-col gap-0.5 px-0.5 pb-2.5 text-sm"
      onglets={jours.map(({ cle, nom, date, etat, signe, ferme }) => ({
        cle,
        ferme,
        texte: (
          <>
            <span className="font-semibold">{nom.replace(/^ال/, '')}</span>
            {date && <bdi dir="ltr">{date}</bdi>}
            <span className="grid min-h-4 place-items-center">
              {etat === 'libre' && <span className="size-2 rounded-full bg-emerald-fill" />}
              {etat === 'choisi' && <Check className="size-4 rounded-full bg-blue stroke-3 p-0.75 text-white" />}
              {etat === 'complet' && (
                <span aria-hidden className="leading-4">
                  —
                </span>
              )}
              {etat && <span className="sr-only">{etats[etat]}</span>}
              {signe}
            </span>
          </>
        ),
      }))}
    />
  );
}

const ETATS: Record<Langue, Record<NonNullable<Jour['etat']>, string>> = {
  fr: { libre: 'créneaux libres', choisi: 'créneau choisi', complet: 'rien de libre' },
  en: { libre: 'free times', choisi: 'chosen time', complet: 'nothing free' },
  ar: { libre: 'مواعيد متاحة', choisi: 'الموعد المختار', complet: 'لا موعد متاح' },
  ru: { libre: 'есть свободное время', choisi: 'выбранное время', complet: 'нет свободного времени' },
  es: { libre: 'horas libres', choisi: 'hora elegida', complet: 'nada libre' },
};

interface BandeProps<T> extends Props<T> {
  onglets: readonly Onglet<T>[];
  rangee?: string;
  onglet: string;
}

function Bande<T extends string>({ libelle, onglets, ouvert, ouvrir, children, rangee = '', onglet }: BandeProps<T>) {
  const id = useId();
  const atteint = ouvert ?? onglets.find(({ ferme }) => !ferme)?.cle;
  return (
    <>
      <div
        role="tablist"
        aria-label={libelle}
        onKeyDown={deplacer}
        className={`flex overflow-x-auto border-b border-line ${rangee}`}
      >
        {onglets.map(({ cle, texte, ferme }) => (
          <button
            key={cle}
            id={`${id}-${cle}`}
            type="button"
            role="tab"
            aria-selected={cle === ouvert}
            aria-controls={cle === ouvert ? id : undefined}
            tabIndex={cle === atteint ? 0 : -1}
            disabled={ferme}
            onClick={(e) => {
              e.currentTarget.scrollIntoView({ block: 'nearest', inline: 'nearest' });
              ouvrir(cle);
            }}
            className={`relative flex min-h-11 items-center justify-center -outline-offset-3 after:absolute after:inset-x-1.5 after:bottom-0 after:h-0.75 after:rounded-t-full disabled:text-muted aria-selected:font-semibold aria-selected:text-blue aria-selected:after:bg-gold ${onglet}`}
          >
            {texte}
          </button>
        ))}
      </div>
      <div id={id} role="tabpanel" aria-labelledby={ouvert === null ? undefined : `${id}-${ouvert}`}>
        {children}
      </div>
    </>
  );
}

/** The arrow keys open the next tab in their direction, also from right to left. */
function deplacer(e: KeyboardEvent<HTMLElement>): void {
  const sens = { ArrowRight: 1, ArrowLeft: -1 }[e.key];
  if (!sens) return;
  const onglets = [...e.currentTarget.querySelectorAll<HTMLElement>('[role=tab]:enabled')];
  const pas = getComputedStyle(e.currentTarget).direction === 'rtl' ? -sens : sens;
  const suivant = onglets.at((onglets.indexOf(document.activeElement as HTMLElement) + pas) % onglets.length);
  suivant?.focus();
  suivant?.click();
}
