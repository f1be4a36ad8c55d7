import { Plus } from 'lucide-react';
import { type KeyboardEvent, type KeyboardEventHandler, type ReactNode, useMemo } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { PROGRAM_LEVELS, SAFF_LEVELS, trackingLevelLabel } from '../../programme/levels/program-levels';
import { Appreciation } from '../../ui/choice';
import { boutonTexte } from '../../ui/classes';
import { Champ, ChampListe } from '../../ui/field';
import { APPRECIATION_LEVELS } from '../records/appreciation';
import { trackingLabel } from '../records/tracking-labels';

/** Gives the words of a record, in the language of its form. */
export function useMots() {
  const langue = useLangueAppli();
  return (cle: Parameters<typeof trackingLabel>[0]) => trackingLabel(cle, langue);
}

interface CadreProps {
  /** Everything is shown, and nothing can be changed. */
  readOnly?: boolean;
  children: ReactNode;
}

/** Around the fields of a lesson's record, whatever its form. */
export function CadreEditeur({ readOnly, children }: CadreProps) {
  const langue = useLangueAppli();
  return (
    <fieldset
      disabled={readOnly}
      lang={langue}
      dir={langue === 'ar' ? 'rtl' : 'ltr'}
      onKeyDown={champSuivant}
      className="group/editeur flex min-w-0 flex-col gap-4"
    >
      {children}
    </fieldset>
  );
}

/** "Next" on the keyboard goes to the next field that is typed in, and never sends the form around them. */
function champSuivant(e: KeyboardEvent<HTMLFieldSetElement>): void {
  const champ = e.target;
  if (e.key !== 'Enter' || !(champ instanceof HTMLInputElement)) return;
  e.preventDefault();
  const champs = [...e.currentTarget.querySelectorAll<HTMLInputElement>('input[enterkeyhint=next]')];
  const suivant = champs[champs.indexOf(champ) + 1];
  if (!champs.includes(champ)) return;
  champ.blur();
  suivant?.focus();
  suivant?.select();
}

/** For what adds and removes: it goes where the record is only read. */
export const siModifiable = 'group-disabled/editeur:hidden';

/** The heading of a part of the record, with the button that adds a line to it. */
export function TeteDeBloc(props: { titre: string; detail?: ReactNode; ajouter: () => void; texteAjouter: string }) {
  const { titre, detail, ajouter, texteAjouter } = props;
  return (
    <div className="flex min-h-11 flex-wrap items-center gap-x-3">
      <h3 className="font-semibold">{titre}</h3>
      {detail}
      <button type="button" onClick={ajouter} className={`${boutonTexte} ms-auto -me-2 ${siModifiable}`}>
        <Plus className="size-4" />
        {texteAjouter}
      </button>
    </div>
  );
}

interface NombreProps {
  /** Read out. */
  libelle: string;
  /** In the field, before the number. */
  avant?: string;
  placeholder?: string;
  valeur: string | number | null | undefined;
  changer: (valeur: string) => void;
  invalide?: boolean;
  decritPar?: string;
  autoFocus?: boolean;
  onKeyDown?: KeyboardEventHandler;
}

/** A verse or a page. */
export function Nombre({ valeur, changer, ...reste }: NombreProps) {
  return (
    <Champ
      {...reste}
      type="number"
      libelleCache
      enterKeyHint="next"
      value={valeur ?? ''}
      onChange={(e) => changer(e.target.value)}
      className="flex-1 basis-19"
    />
  );
}

interface ListeProps {
  libelle: string;
  libelleCache?: boolean;
  avant?: string;
  /** The same list each time: long ones aren't drawn anew with every letter typed. */
  options: readonly { valeur: string; texte: string }[];
  /** The empty choice, where it has words of its own. */
  aucune?: string;
  /** The words for a stored value that isn't among them. */
  nommer?: (valeur: string) => string;
  valeur: string | number | null | undefined;
  /** Undefined when the choice is taken back. */
  changer: (valeur: string | undefined) => void;
  className?: string;
}

/** One of the known values, or the one that an older record holds. */
export function Liste({ options, aucune, nommer, valeur, changer, ...reste }: ListeProps) {
  const mot = useMots();
  const choisie = String(valeur ?? '');
  const connues = useMemo(
    () =>
      options.map((option) => (
        <option key={option.valeur} value={option.valeur}>
          {option.texte}
        </option>
      )),
    [options],
  );
  const inconnue = choisie !== '' && !options.some((option) => option.valeur === choisie);
  return (
    <ChampListe {...reste} value={choisie} onChange={(e) => changer(e.target.value || undefined)}>
      <option value="">{aucune ?? mot('choose')}</option>
      {inconnue && <option value={choisie}>{nommer?.(choisie) ?? choisie}</option>}
      {connues}
    </ChampListe>
  );
}

const NIVEAUX = PROGRAM_LEVELS.map(({ value }) => String(value)).filter((niveau) => niveau !== '13');

/** The levels of the centre's programme, or the half-years of the children's. */
export function ListeNiveaux({ enfants, ...reste }: Omit<ListeProps, 'options' | 'nommer'> & { enfants?: boolean }) {
  const langue = useLangueAppli();
  const nommer = (niveau: string) => trackingLevelLabel(niveau, langue);
  const niveaux = enfants ? SAFF_LEVELS.map(({ key }) => key) : NIVEAUX;
  return (
    <Liste {...reste} options={niveaux.map((niveau) => ({ valeur: niveau, texte: nommer(niveau) }))} nommer={nommer} />
  );
}

interface AppreciationProps {
  libelle: string;
  libelleCache?: boolean;
  valeur: string | null | undefined;
  changer: (valeur: string | undefined) => void;
}

/** One of the five marks; a second tap takes it back. */
export function AppreciationPicker({ valeur, changer, ...reste }: AppreciationProps) {
  const langue = useLangueAppli();
  return (
    <Appreciation<string>
      {...reste}
      options={APPRECIATION_LEVELS.map(({ cle, fr, en, ar }) => ({
        valeur: cle,
        texte: textPicker<string>({ fr, en, ar }, langue),
      }))}
      valeur={valeur ?? null}
      changer={(choisie) => changer(choisie ?? undefined)}
    />
  );
}
