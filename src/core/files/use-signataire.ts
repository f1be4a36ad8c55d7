import { useEffect, useState } from 'react';
import { adresseDuCentre, cheminDepuisUrl, estActuelle, estUrlPrivee, signer } from './signed-files';

/** A screen stays open longer than an address is valid: it takes a new one this early. */
const MARGE_MS = 5 * 60_000;
/** On a bad network, or where too many ask at once, it tries again after this time. */
const REESSAI_MS = 15_000;

export type Resolveur = (adresse: string | null | undefined) => string;

/** What one screen knows of the private files it shows. */
export class Signataire {
  /** Without a time: refused, and not asked for again while the screen lives. */
  private readonly connues = new Map<string, { adresse: string; depuis?: number }>();
  private readonly aSigner = new Set<string>();
  private readonly enCours = new Set<string>();
  private readonly manquees = new Set<string>();

  /** The address to show now; one that has to be signed first is noted. */
  readonly resoudre: Resolveur = (stockee) => {
    const texte = adresseDuCentre(stockee ?? '');
    if (!estUrlPrivee(texte)) return texte;
    const connue = this.connues.get(texte);
    const attendue = this.enCours.has(texte) || this.manquees.has(texte);
    const actuelle = connue && (connue.depuis === undefined || estActuelle(connue.depuis, MARGE_MS));
    if (!actuelle && !attendue) this.aSigner.add(texte);
    return connue?.adresse ?? texte;
  };

  /** Signs what was noted, all at once; true when there is something new to show. */
  async signer(): Promise<boolean> {
    const lot = [...this.aSigner];
    if (lot.length === 0) return false;
    this.aSigner.clear();
    lot.forEach((texte) => this.enCours.add(texte));
    const depuis = Date.now();
    await Promise.all(
      lot.map(async (texte) => {
        try {
          const adresse = await signer(cheminDepuisUrl(texte)!);
          this.connues.set(texte, adresse ? { adresse, depuis } : { adresse: texte });
        } catch {
          this.manquees.add(texte);
        }
      }),
    );
    // All at once: a part drawn earlier would ask for the others again.
    lot.forEach((texte) => this.enCours.delete(texte));
    return true;
  }

  /** Lets the next drawing ask again for what nobody could sign; true when there is something. */
  reessayer(): boolean {
    const restent = this.manquees.size > 0;
    this.manquees.clear();
    return restent;
  }
}

/** A new function each time, so that parts of the screen that depend on it are drawn again. */
const resolveurDe =
  (signataire: Signataire): Resolveur =>
  (adresse) =>
    signataire.resoudre(adresse);

/** Gives a screen the addresses of its files: the stored one first, the signed one as soon as it is there. */
export function useSignataire(): Resolveur {
  const [signataire] = useState(() => new Signataire());
  const [resoudre, setResoudre] = useState<Resolveur>(() => signataire.resoudre);
  useEffect(() => {
    void signataire.signer().then((nouvelles) => nouvelles && setResoudre(() => resolveurDe(signataire)));
  });
  useEffect(() => {
    const reessayer = () => signataire.reessayer() && setResoudre(() => resolveurDe(signataire));
    const minuteur = setInterval(reessayer, REESSAI_MS);
    return () => clearInterval(minuteur);
  }, [signataire]);
  return resoudre;
}

/** The address that shows one file; null until it is signed. */
export function useAdresseSignee(stockee: string | null | undefined): string | null {
  const adresse = useSignataire()(stockee);
  return estUrlPrivee(adresse) && adresse === adresseDuCentre(stockee ?? '') ? null : adresse || null;
}
