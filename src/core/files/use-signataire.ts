import { useEffect, useState } from 'react';
import { estUrlPrivee, SIGNATURE_TTL_S, urlSignee } from './signed-files';

/** A screen stays open longer than an address is valid: it takes a new one this early. */
const MARGE_MS = 5 * 60_000;

export type Resolveur = (adresse: string | null | undefined) => string;

/** What one screen knows of the private files it shows. */
export class Signataire {
  private readonly connues = new Map<string, { adresse: string; jusqua: number }>();
  private readonly aSigner = new Set<string>();
  private readonly enCours = new Set<string>();

  /** The address to show now; one that has to be signed first is noted. */
  readonly resoudre: Resolveur = (stockee) => {
    const texte = stockee ?? '';
    if (!estUrlPrivee(texte)) return texte;
    const connue = this.connues.get(texte);
    if (!(connue && connue.jusqua > Date.now()) && !this.enCours.has(texte)) this.aSigner.add(texte);
    return connue?.adresse ?? texte;
  };

  /** Signs what was noted, all at once; true when there is something new to show. */
  async signer(): Promise<boolean> {
    const lot = [...this.aSigner];
    if (lot.length === 0) return false;
    this.aSigner.clear();
    lot.forEach((texte) => this.enCours.add(texte));
    const jusqua = Date.now() + SIGNATURE_TTL_S * 1000 - MARGE_MS;
    const signees = await Promise.all(lot.map((texte) => urlSignee(texte)));
    lot.forEach((texte, rang) => {
      const adresse = signees[rang] ?? texte;
      // What can't be signed is not asked for again while the screen lives.
      this.connues.set(texte, { adresse, jusqua: adresse === texte ? Infinity : jusqua });
      this.enCours.delete(texte);
    });
    return true;
  }
}

/** Gives a screen the addresses of its files: the stored one first, the signed one as soon as it is there. */
export function useSignataire(): Resolveur {
  const [signataire] = useState(() => new Signataire());
  const [resoudre, setResoudre] = useState<Resolveur>(() => signataire.resoudre);
  useEffect(() => {
    void signataire.signer().then((nouvelles) => {
      // A new function, so that parts of the screen that depend on it are drawn again.
      if (nouvelles) setResoudre(() => (adresse: string | null | undefined) => signataire.resoudre(adresse));
    });
  });
  return resoudre;
}
