/*
 * Lists new work whose pages wait on this device, with one button to go on and one to give it up.
 * A row is named after its exam, or after what the kept draft says, followed by the number of
 * pages. Going on only hands the form's name to the parent. Giving up asks first, then erases the
 * form, then has the parent read the list again.
 */
import { X } from 'lucide-react';
import { draftKey, readDraft } from '../../core/client/kept-drafts';
import { draftOf, forgetForm } from '../../core/files/kept-pages';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { boutonIcone, boutonPrincipal, boutonSecond } from '../../ui/classes';
import { TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { TEXTES_MES_EXAMENS } from '../exams/my-exams-texts';
import { confirmerPerte, REPRENDRE } from '../pages/pages-texts';
import { type FormeEnAttente, MotPages } from '../pages/waiting-pages';
import { titreDevoir } from '../records/titles';
import type { NouveauTravail } from './hand-in-sheet';

interface Props {
  /**
   * The names must differ, since they serve as row keys and tell the parent which form to open.
   */
  formes: readonly FormeEnAttente[];
  continuer: (nom: string) => void;
  /** Once pages were given up. */
  relire: () => void;
}

/** New work whose pages wait on this device, each with its own way to go on. The first is the one most likely meant. */
export function TravauxEnAttente({ formes, continuer, relire }: Props) {
  const langue = useLangueAppli();
  return (
    <ul className="-mt-2 mb-3 flex w-full flex-col gap-1 sm:w-auto">
      {formes.map((forme, rang) => (
        <TravailEnAttente
          key={forme.name}
          forme={forme}
          className={rang === 0 ? boutonPrincipal : boutonSecond}
          continuer={() => continuer(forme.name)}
          supprimer={async () => {
            // Nothing is erased unless the student confirms.
            if (!(await confirmerPerte(langue))) return;
            // Awaited, or `relire` could still find the pages and bring the row back.
            await forgetForm(forme.name);
            relire();
          }}
        />
      ))}
    </ul>
  );
}

interface TravailProps {
  forme: FormeEnAttente;
  className: string;
  continuer: () => void;
  supprimer: () => void;
}

function TravailEnAttente({ forme, className, continuer, supprimer }: TravailProps) {
  const langue = useLangueAppli();
  const { photo } = useTextesAppli();
  const nomDe = useSubjectLabel();
  // The draft is looked up by a key made from the form's name. Where none was kept, title and
  // subject are both missing and the page count alone names the work.
  const { title, matiere } = readDraft<NouveauTravail>(draftKey(draftOf(forme.name))) ?? {};
  const quoi = forme.examen
    ? [titreDevoir(forme.examen, langue)]
    : [title?.trim() ?? '', matiere ? nomDe(matiere) : ''];
  // Empty parts drop out, so a draft with a subject but no title gives two parts, not three with a
  // stray separator.
  const parties = [...quoi, TEXTES_MES_EXAMENS[langue].pages(forme.addresses.length)].filter(Boolean);
  // The same parts as plain text, for the labels of both buttons: without it, those of several
  // rows would sound alike.
  const travail = parties.join(' · ');
  return (
    <li>
      <div className="flex items-center">
        <Suite
          className="flex-1 py-1 text-sm"
          parties={parties.map((partie) => (
            <TexteLibre key={partie}>{partie}</TexteLibre>
          ))}
        />
        <button type="button" aria-label={`${photo.retirer} : ${travail}`} onClick={supprimer} className={boutonIcone}>
          <X />
        </button>
      </div>
      <button
        type="button"
        aria-label={`${REPRENDRE[langue]} (${travail})`}
        onClick={continuer}
        className={`${className} w-full wrap-anywhere`}
      >
        <MotPages attendent>{photo.prendre}</MotPages>
      </button>
    </li>
  );
}
