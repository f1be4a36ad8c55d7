/*
 * Lists the files a student has received and lets them open or download each one. Both buttons of
 * a row lead to the same function on the page, which fetches one file at a time and keeps its id
 * in state, so that the rows can show progress and block further clicks. After a successful fetch
 * the list is amended in place with the viewing time, and the badge for new files goes without a
 * reload. A failed load and a failed fetch are reported separately.
 */
import { Download, FileText, Image, LoaderCircle, Paperclip, RotateCw } from 'lucide-react';
import { useState } from 'react';
import { failureOf } from '../../core/client/failure';
import { formatTaille } from '../../core/files/file-size';
import { trueNow } from '../../core/time/true-time';
import { dateFormat } from '../../l10n/dates';
import { langueDonnees, textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { boutonIcone, boutonSecondPetit, carreIcone, carte, ligne } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlypheFichier } from '../../ui/glyphs';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { useMessage } from '../../ui/message';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Suite } from '../../ui/sequence';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { MY_FILES_TEXTS } from './my-files-texts';
import { fetchReceivedFiles, openReceivedFile, type ReceivedFile } from './received-files-service';

/**
 * Built once for the module; the language is given at each call.
 */
const formatReception = dateFormat({
  day: 'numeric',
  month: 'long',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/** The files that teachers have handed out in the virtual classroom. */
export default pourEleves(function MyFilesPage({ user: { id: studentId } }) {
  const t = textPicker(MY_FILES_TEXTS, useLangueAppli());
  const etat = useDonnees(() => fetchReceivedFiles(studentId), [studentId]);
  const [enCours, setEnCours] = useState<string | null>(null);
  const [message, dire] = useMessage();
  // No list yet, an empty list and a filled one are told apart below. The error line is tested
  // separately from the list, so the two can stand together.
  const fichiers = etat.donnees;

  // `garder` is false when the row itself is clicked and true for the download button.
  async function prendre(fichier: ReceivedFile, garder: boolean) {
    dire(null);
    // Set before the first wait, so that the buttons are blocked while the file is on its way.
    setEnCours(fichier.id);
    try {
      await openReceivedFile(fichier, studentId, garder);
      // The first viewing time is kept: opening a file again does not move it.
      const vuLe = fichier.vuLe ?? new Date(trueNow()).toISOString();
      // The row is found by object identity, which holds because `fichier` comes from this same
      // list. A copied object would match nothing and its badge would stay. The other entries are
      // passed on unchanged.
      if (fichiers) etat.anticiper(fichiers.map((autre) => (autre === fichier ? { ...autre, vuLe } : autre)));
    } catch (panne) {
      // With `||`, an empty error text also gives way to the general one.
      dire('rose', failureOf(panne).error || t.erreurFichier);
    }
    // Reached after success and failure alike, since the catch does not rethrow. Without it every
    // button would stay disabled.
    setEnCours(null);
  }

  return (
    <div className="mx-auto flex w-full max-w-2xl flex-col gap-4">
      <PageHeader
        kicker={t.kicker}
        title={t.titre}
        subtitle={t.sousTitre}
        icon={GlypheFichier}
        actions={
          <button type="button" data-actualiser-fichiers="1" onClick={etat.recharger} className={boutonSecondPetit}>
            <RotateCw className="size-4" />
            {t.actualiser}
          </button>
        }
      />
      {etat.erreur && <LigneErreur texte={t.erreur} recharger={etat.recharger} />}
      {message}
      {!fichiers && !etat.erreur && <Chargement texte={t.chargement} />}
      {fichiers?.length === 0 && <EmptyState icon={Paperclip} title={t.vide} description={t.videAide} />}
      {fichiers && fichiers.length > 0 && (
        <ul data-fichiers-recus={fichiers.length} className={`${carte} divide-y divide-line overflow-hidden`}>
          {fichiers.map((fichier) => (
            <Fichier key={fichier.id} fichier={fichier} enCours={enCours} prendre={prendre} />
          ))}
        </ul>
      )}
    </div>
  );
});

interface FichierProps {
  fichier: ReceivedFile;
  /** The id of the file that is being fetched. */
  enCours: string | null;
  /**
   * The row does not wait for a result; it learns of the progress through `enCours`.
   */
  prendre: (fichier: ReceivedFile, garder: boolean) => void;
}

/**
 * Any running fetch disables both buttons of each row. The file being fetched shows a spinner,
 * while the other rows are dimmed.
 */
function Fichier({ fichier, enCours, prendre }: FichierProps) {
  const langue = langueDonnees(useLangueAppli()); // dates as in the texts
  const t = MY_FILES_TEXTS[langue];
  // For display the size is raised to at least 1024: 300 is formatted as 1024, and 5000 as it is.
  const { id, nomFichier: nom, typeMime, taille, recuLe, vuLe, professeur, coursTitre } = fichier;
  // Judged by the declared type and not by the file name: `image/png` counts as an image,
  // `application/pdf` does not.
  const image = typeMime.startsWith('image/');
  // The spinner is tested first, so it replaces the icon of either kind during the fetch.
  const Signe = enCours === id ? LoaderCircle : image ? Image : FileText;
  return (
    <li data-fichier-recu={nom} className="flex items-center pe-2">
      <button
        type="button"
        data-ouvrir-fichier={nom}
        disabled={enCours !== null}
        onClick={() => prendre(fichier, false)}
        className={`${ligne} min-w-0 flex-1 -outline-offset-3 ${enCours && enCours !== id ? 'opacity-50' : ''}`}
      >
        <span className={`${carreIcone} ${image ? FOND.blue : FOND.rose}`}>
          <Signe className={enCours === id ? 'animate-spin' : ''} />
        </span>
        <span className="min-w-0 flex-1">
          <span className="sr-only">{t.ouvrir} : </span>
          <bdi className="font-semibold wrap-anywhere">{nom}</bdi>{' '}
          {!vuLe && (
            <span data-nouveau="1">
              <Badge color="success">{t.nouveau}</Badge>
            </span>
          )}
          <Suite
            className="text-sm text-muted"
            parties={[
              coursTitre && (
                <span key="cours" data-cours-fichier={coursTitre}>
                  {t.cours} : <bdi>{coursTitre}</bdi>
                </span>
              ),
              professeur && (
                <span key="de">
                  {t.de} <bdi>{professeur}</bdi>
                </span>
              ),
              `${t.recuLe} ${formatReception(recuLe, langue)}`,
              // Small files are told in whole kilobytes too.
              <bdi key="taille">{formatTaille(Math.max(1024, taille))}</bdi>,
            ]}
          />
        </span>
      </button>
      <button
        type="button"
        data-telecharger-fichier={nom}
        aria-label={`${t.telecharger} : ${nom}`}
        disabled={enCours !== null}
        onClick={() => prendre(fichier, true)}
        className={`${boutonIcone} disabled:opacity-50`}
      >
        <Download />
      </button>
    </li>
  );
}
