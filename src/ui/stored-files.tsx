import { ExternalLink, FileText } from 'lucide-react';
import type { ReactNode } from 'react';
import { estImage, estUrlPrivee } from '../core/files/signed-files';
import { useSignataire } from '../core/files/use-signataire';
import { webAddress } from '../core/text/web-address';
import { urlTelechargement } from '../l10n/exams';
import type { Langue } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { ApercuFichier } from './chosen-files';
import { boutonTexte } from './classes';

/** "Page 2": a page that waits to be sent. */
export const PAGE_N: Record<Langue, (rang: number) => string> = {
  fr: (rang) => `Page ${rang}`,
  en: (rang) => `Page ${rang}`,
  ar: (rang) => `صفحة ${rang}`,
  ru: (rang) => `Страница ${rang}`,
  es: (rang) => `Página ${rang}`,
};

interface OuvrirProps {
  adresse: string;
  /** Under which a phone keeps it; else its stored name. */
  fichier?: string;
  /** What is read out, where no words stand inside. */
  nom?: string;
  className: string;
  children: ReactNode;
}

/** Browsers can't show office files, and read Arabic text as Latin letters. */
const A_ENREGISTRER = /\.(docx?|odt|rtf|txt|xlsx?|pptx?)$/i;

/** A link to a stored file, which opens in a tab of its own; what a browser can't show is saved under its name. */
export function Ouvrir({ adresse, fichier, nom, className, children }: OuvrirProps) {
  const resoudre = useSignataire();
  const cible = webAddress(resoudre(adresse));
  const enregistrer = estUrlPrivee(adresse) && A_ENREGISTRER.test(cible?.pathname ?? '');
  return (
    <a
      href={enregistrer ? urlTelechargement(cible?.href, fichier ?? '') : cible?.href}
      target="_blank" // without network, the browser's own page would take the app's place
      rel="noopener noreferrer"
      aria-label={nom}
      data-nom={fichier}
      className={className}
    >
      {children}
    </a>
  );
}

/** A stored file by its name, in a line of text. A tap opens it. */
export function LienFichier({ adresse, nom }: { adresse: string; nom: string }) {
  return (
    <Ouvrir adresse={adresse} fichier={nom} className={`${boutonTexte} -ms-2 max-w-full`}>
      <FileText className="size-4" />
      <bdi className="min-w-0 wrap-anywhere">{nom}</bdi>
    </Ouvrir>
  );
}

interface TuileProps {
  adresse: string;
  rang: number;
  /** What is read out of a picture; "Page 2" unless told. */
  nom?: string;
}

/** One page of what was handed in: the picture, or the kind of file. A tap opens it. The width is the caller's. */
export function TuileFichier({ adresse, rang, nom }: TuileProps) {
  const page = PAGE_N[useLangueAppli()](rang);
  const image = estImage(adresse);
  const genre = /\.(\w{1,5})(?:\?|$)/.exec(adresse)?.[1]?.toUpperCase();
  return (
    <Ouvrir
      adresse={adresse}
      nom={image ? (nom ?? page) : undefined}
      fichier={nom ?? page}
      className="block overflow-hidden rounded-control border border-line"
    >
      {image ? (
        <ApercuFichier fichier={adresse} className="aspect-3/4 w-full" />
      ) : (
        <span className="flex aspect-3/4 flex-col items-center justify-center gap-2 text-xs font-semibold text-muted">
          <ExternalLink className="rtl:-scale-x-100" />
          <bdi>{genre ? `${genre} ${rang}` : page}</bdi>
        </span>
      )}
    </Ouvrir>
  );
}
