/*
 * Takes a student from the printable test to its uploaded pages. Pages kept on the device are read
 * first, and the form appears once they are there; from then on each change of the list is stored
 * again. Handing in uploads the files, then sends their addresses with the message. The kept pages
 * are not dropped here but by the card around the form, as soon as it sees the test as sent.
 */
import { ClipboardPen, Download, Send } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import { keepPages, readKeptPages, studentOf } from '../../core/files/kept-pages';
import { uploadHomeworkFiles } from '../../core/files/upload';
import { fetchMyChildren } from '../../core/parents/parent-service';
import { nomDe } from '../../core/people/full-name';
import { webAddress } from '../../core/text/web-address';
import { isoler } from '../../l10n/direction';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { BoutonFichiers, FichiersChoisis, useFichiers } from '../../ui/chosen-files';
import { boutonPrincipal, boutonSecond } from '../../ui/classes';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { SansPlace } from '../../ui/no-room';
import { MotifFacultatif } from '../../ui/optional-reason';
import { Etapes } from '../../ui/steps';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { type PlacementTest, sendPlacementTest } from './placement-service';
import { PLACEMENT_TEXTS } from './placement-texts';

/**
 * Given to the file list as its limit; at exactly this number the button for adding is disabled
 * and the hint asks to remove a file first.
 */
const EVAL_MAX_FILES = 20;
const LONGUEUR_MAX = 2000;

interface Props {
  test: PlacementTest;
  recharger: () => void;
  /** The office has it, with so many files. */
  remis: (nombre: number) => void;
}

/**
 * Names both the kept pages and the draft of the message. It works as a storage key: with other
 * wording, what a device already holds would no longer be found.
 */
const nomDuTest = (studentId: string | null) => `test d'évaluation ${studentId ?? ''}`;

/** The test was handed in, if by another phone: the pages that were chosen for it here need no room any more. */
export const oublierPages = (studentId: string | null) => keepPages(nomDuTest(studentId), null);

/** From the test to print to its photographed pages. What was chosen and written is there again after the app's end. */
export function HandInForm(props: Props) {
  const nom = nomDuTest(props.test.studentId);
  // Null means not read yet, an empty list means that nothing was kept. The form waits for the
  // difference.
  const [gardees, setGardees] = useState<readonly File[] | null>(null);
  useEffect(() => void readKeptPages(nom).then((lu) => setGardees(lu?.pages ?? [])), [nom]);
  // The form stores its list as soon as it is mounted. Mounted before the reading is done, it
  // would write an empty list over the kept pages. An empty array is truthy, so a student without
  // kept pages does get the form.
  return gardees && <Rendre key={nom} {...props} gardees={gardees} />;
}

/** Whose test it is: a parent who studies too finds a child's in the own space. */
function useEleve(studentId: string | null) {
  const { user } = useAuth();
  // An id only if the signed-in user is not the student; otherwise null, and no children are
  // fetched.
  const parent = user && studentId && studentId !== user.id ? user.id : null;
  const enfants = useDonnees(async () => (parent ? fetchMyChildren(parent) : []), [parent], ['parent_children']);
  // For a parent this is null until the children are loaded, or if none of them matches, so the
  // parent's own name is not shown on a child's test.
  return parent ? (enfants.donnees?.find(({ id }) => id === studentId) ?? null) : user;
}

function Rendre({ test, recharger, remis, gardees }: Props & { gardees: readonly File[] }) {
  const langue = useLangueAppli();
  const t = PLACEMENT_TEXTS[langue];
  const { mdp } = useTextesAppli();
  const eleve = useEleve(test.studentId);
  const nom = nomDuTest(test.studentId);
  const { fichiers, ajouter, retirer } = useFichiers(EVAL_MAX_FILES, gardees);
  const [{ mot }, ecrire, oublier] = useBrouillon(nom, () => ({ mot: '' }));
  // True when the last try to keep the pages failed; the form then shows a notice below the chosen
  // files.
  const [perdables, direPerdables] = useState(false);
  // Runs again when a page is added or removed, and also when the student's name arrives later
  // than the first pages, so that the stored entry gets it.
  useEffect(() => {
    void keepPages(nom, { id: nom, at: null, student: studentOf(eleve), pages: fichiers }).then((gardes) =>
      direPerdables(!gardes),
    );
  }, [nom, fichiers, eleve]);
  const { occupe, message, dire, envoyer } = useEnvoi();

  async function remettre() {
    if (fichiers.length === 0) return dire('rose', t.noFile);
    const { success } = await envoyer(
      async () => {
        // Uploads come first because the site is given addresses, not files. The addresses keep
        // the order of the list, which is the order of the pages.
        const envoi = await uploadHomeworkFiles(fichiers);
        // A failed upload is passed on unchanged and nothing is handed in. The name it may carry
        // tells the failure handler which file to speak of.
        if (!envoi.success) return envoi;
        return sendPlacementTest(
          test.studentId,
          envoi.files.map(({ url }) => url),
          mot,
        );
      },
      {
        // Clears the draft of the message before the parent is told, since that takes this form
        // off the screen.
        reussi: () => {
          oublier();
          remis(fichiers.length);
        },
        // With a file name, the reason goes on a second line, set apart for its own writing
        // direction. Without one, the general sentence stands in place of the raw error, which may
        // be a mere code.
        echec: ({ error, name }: { error: string; name?: string }) =>
          name ? `${t.fileFailed(name)}\n${isoler(error, langue)}` : t.sendFailed,
      },
    );
    if (!success) recharger(); // it may have been handed in from another phone
  }

  // While sending, the disabled fieldset locks files and message, so what is shown stays what is
  // being sent. An unconfirmed payment only adds a notice and doesn't stop the hand-in. The
  // download link needs an address that webAddress accepts; else a notice takes its place.
  return (
    <SectionCard
      title={t.handInTitle}
      icon={ClipboardPen}
      headerAccent="blue"
      action={eleve && <bdi className="text-sm text-muted">{nomDe(eleve)}</bdi>}
    >
      <Formulaire envoyer={remettre}>
        <fieldset disabled={occupe} className="flex min-w-0 flex-col gap-4">
          <p>{t.handInText}</p>
          {!test.paid && <Message ton="amber">{t.unpaid}</Message>}
          <Etapes etapes={t.steps} />
          {webAddress(test.testUrl) ? (
            <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
              <a href={test.testUrl!} target="_blank" rel="noopener noreferrer" className={boutonSecond}>
                <Download />
                {t.download}
              </a>
              <span className="text-sm text-muted">
                <bdi>{test.testTitle ?? t.toPrint}</bdi>
              </span>
            </div>
          ) : (
            <Message ton="amber">{t.notReady}</Message>
          )}
          <div className="flex flex-col gap-2">
            <BoutonFichiers
              texte={t.files}
              ajouter={(choisis) => {
                // Takes away an earlier message, such as the one that no file was chosen, before
                // the new files come in.
                dire(null);
                ajouter(choisis);
              }}
              disabled={fichiers.length === EVAL_MAX_FILES}
              className={`${boutonSecond} sm:self-start`}
            />
            <p className="text-sm text-muted">
              {fichiers.length === EVAL_MAX_FILES ? t.filesFull : t.filesHint(EVAL_MAX_FILES)}
            </p>
            {fichiers.length > 0 && <p className="font-semibold">{t.filesReady(fichiers.length)}</p>}
            <FichiersChoisis fichiers={fichiers} retirer={retirer} occupe={occupe} />
            {perdables && <SansPlace />}
          </div>
          <MotifFacultatif
            libelle={t.message}
            rows={2}
            maxLength={LONGUEUR_MAX}
            value={mot}
            onChange={(e) => ecrire({ mot: e.target.value })}
          />
          {message}
          <BoutonOccupe
            occupe={occupe}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={t.send}
            texteOccupe={mdp.sending}
            className={`${boutonPrincipal} sm:self-start`}
          />
        </fieldset>
      </Formulaire>
    </SectionCard>
  );
}
