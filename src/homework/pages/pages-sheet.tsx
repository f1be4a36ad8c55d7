import { Send } from 'lucide-react';
import { useEffect, useRef, useState, type ReactNode } from 'react';
import type { Result } from '../../core/client/query';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import type { Fichier } from '../../ui/chosen-files';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { useMessage } from '../../ui/message';
import { HomeworkCamera } from './homework-camera';
import { keepPages, readKeptPages } from './kept-pages';
import { PagesAEnvoyer } from './pages-to-send';
import { confirmerPerte } from './pages-texts';
import { usePages } from './use-pages';

interface Props {
  /** Tells this form from all others: its pages outlive the app until they are sent or given up. */
  nom: string;
  titre: string;
  /** Under the title, for so many pages. */
  sousTitre?: (nombre: number) => string;
  /** The way back to the choice before. */
  retour?: () => void;
  /** The stored addresses of pages that were sent before. */
  envoyees?: readonly string[];
  /** Files chosen just now. */
  choisies?: readonly File[];
  /** The app's own camera takes the photos; "ouverte": it comes first. Else the phone's own. */
  camera?: 'ouverte' | 'prete';
  textePhoto?: string;
  texteFichiers: string;
  texteEnvoyer: string;
  /** Above the button while there is no page. */
  sansPage: string;
  /** What is to be known of the pages, below them. */
  aide?: string;
  /** What else is missing, above the button; the field that it speaks of is marked after a tap on the button. */
  manque?: { texte: string; champ: string } | null;
  /** Hands in the pages by their stored addresses. `at` is the same for all tries. */
  remettre: (pages: string[], at: string) => Promise<Result>;
  /** It is done, with so many pages. */
  remis: (nombre: number) => void;
  fermer: () => void;
  /** Further fields. */
  children?: ReactNode;
}

const nouvellesDe = (pages: readonly Fichier[]) => pages.filter((page) => typeof page !== 'string');

/** A sheet that photographs pages and hands them in. After a failure everything is still there. */
export function FeuilleDePages(props: Props) {
  const { nom, envoyees = [], choisies = [] } = props;
  const [gardees, setGardees] = useState<File[] | null>(null);
  useEffect(() => void readKeptPages(nom).then(setGardees), [nom]);
  return gardees && <Feuille {...props} debut={[...envoyees, ...gardees, ...choisies]} />;
}

function Feuille(props: Props & { debut: readonly Fichier[] }) {
  const { nom, titre, sousTitre, debut, camera, texteEnvoyer, sansPage, aide, manque } = props;
  const { remettre, remis, fermer, retour, children } = props;
  const { mdp } = useTextesAppli();
  const langue = useLangueAppli();
  const pages = usePages(debut);
  const [enPhoto, setEnPhoto] = useState(false);
  const [occupe, setOccupe] = useState(false);
  const [essaye, setEssaye] = useState(false);
  const [message, dire] = useMessage();
  const premierEssai = useRef<string>(null);

  useEffect(() => setEnPhoto(camera === 'ouverte'), [camera]); // once the sheet stands: the last one opened is on top

  useEffect(() => void keepPages(nom, nouvellesDe(pages.pages)), [nom, pages.pages]);

  const vide = pages.pages.length === 0;
  const consigne = manque?.texte ?? (vide ? sansPage : null);

  async function envoyer() {
    setEssaye(true);
    if (consigne) return;
    dire(null);
    setOccupe(true);
    const envoi = await pages.envoyer();
    premierEssai.current ??= new Date().toISOString();
    const remise = envoi.success ? await remettre(envoi.urls, premierEssai.current) : envoi;
    if (remise.success) {
      void keepPages(nom, []);
      return remis(pages.pages.length);
    }
    setOccupe(false);
    dire('rose', remise.error);
  }

  async function quitter(aller: () => void) {
    if (nouvellesDe(pages.pages).length > 0 && !(await confirmerPerte(langue))) return;
    void keepPages(nom, []);
    aller();
  }

  return (
    <Formulaire envoyer={envoyer} marques={essaye && manque ? [manque.champ] : []}>
      <Dialogue
        titre={titre}
        sousTitre={sousTitre?.(pages.pages.length)}
        fermer={() => quitter(fermer)}
        retour={retour && (() => quitter(retour))}
        occupe={occupe}
        message={consigne ? <p className="text-center text-sm text-muted">{consigne}</p> : message}
        pied={
          <BoutonOccupe
            occupe={occupe}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={texteEnvoyer}
            texteOccupe={mdp.sending}
            className={boutonPrincipal}
          />
        }
      >
        <fieldset disabled={occupe} className="flex min-w-0 flex-col gap-5">
          <div className="flex flex-col gap-1">
            <PagesAEnvoyer
              pages={pages}
              photographier={camera && (() => setEnPhoto(true))}
              textePhoto={props.textePhoto}
              texteFichiers={props.texteFichiers}
              occupe={occupe}
            />
            {aide && !vide && <p className="text-sm text-muted">{aide}</p>}
          </div>
          {children}
        </fieldset>
        {enPhoto && (
          <HomeworkCamera
            fermer={() => setEnPhoto(false)}
            terminer={(photos) => {
              pages.ajouter(photos);
              setEnPhoto(false);
            }}
          />
        )}
      </Dialogue>
    </Formulaire>
  );
}
