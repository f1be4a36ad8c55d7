import { Send } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { useAuth } from '../../core/auth/auth-context';
import type { Result } from '../../core/client/query';
import { forgetForm, type KeptPages, keepPages, noPages, readKeptPages, studentOf } from '../../core/files/kept-pages';
import { addressOf } from '../../core/files/upload';
import { isBrowserOffline } from '../../core/offline/offline-status';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { SansPlace } from '../../ui/no-room';
import { useEnvoi } from '../../ui/use-envoi';
import { HomeworkCamera } from './homework-camera';
import { confirmerPerte, GARDEES } from './pages-texts';
import { PagesAEnvoyer } from './pages-to-send';
import { usePages } from './use-pages';

interface Props {
  /** Tells this form from all others, like its draft: its pages outlive the app until they are sent or given up. */
  nom: string;
  titre: string;
  /** Under the title, for so many pages: whose they are, where the title doesn't say so. */
  sousTitre: (nombre: number) => string;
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
  /** Hands in the pages by their stored addresses. The id and the time of the first try are the same for all tries. */
  remettre: (pages: string[], essai: { id: string; at: string }) => Promise<Result>;
  /** It is done, with so many pages. The sheet stays as it is until a promise that this returns is kept. */
  remis: (nombre: number) => void | Promise<void>;
  fermer: () => void;
  /** Further fields. */
  children?: ReactNode;
}

/** A sheet that photographs pages and hands them in. After a failure, or the app's end, everything is still there. */
export function FeuilleDePages(props: Props) {
  const { nom, envoyees = [] } = props;
  const [garde, setGarde] = useState<KeptPages | null>(null);
  const reprendre = useEffectEvent((lu: KeptPages | null) => {
    // Some may have arrived before the others were added.
    const pages = lu?.pages.filter((page) => !envoyees.includes(addressOf(page) ?? '')) ?? [];
    setGarde(lu && pages.length > 0 ? { ...lu, pages } : noPages());
  });
  useEffect(() => void readKeptPages(nom).then((lu) => reprendre(lu)), [nom]);
  return garde && <Feuille {...props} garde={garde} />;
}

function Feuille(props: Props & { garde: KeptPages }) {
  const { nom, titre, sousTitre, garde, camera, texteEnvoyer, sansPage, aide, manque } = props;
  const { envoyees = [], choisies = [], remettre, remis, fermer, retour, children } = props;
  const { user } = useAuth();
  const { mdp } = useTextesAppli();
  const langue = useLangueAppli();
  const pages = usePages([...envoyees, ...garde.pages, ...choisies]);
  const [enPhoto, setEnPhoto] = useState(false);
  /** In the camera that is still open. */
  const [prises, suivre] = useState<readonly File[]>([]);
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  const { occupe } = envoi;

  // Once the sheet stands: the last one opened is on top.
  useEffect(() => setEnPhoto(camera === 'ouverte'), [camera]);

  const essai = useRef({ id: garde.id, at: garde.at, student: studentOf(user) });
  const nouvelles = pages.pages.filter((page) => typeof page !== 'string');
  const gardees = useRef(Promise.resolve(false));
  const [perdables, direPerdables] = useState(false);
  const garder = useEffectEvent(() => {
    gardees.current = keepPages(nom, { ...essai.current, pages: [...nouvelles, ...prises] });
    void gardees.current.then((oui) => direPerdables(!oui));
  });
  useEffect(() => garder(), [pages.pages, prises]);

  const vide = pages.pages.length === 0;
  const consigne = manque?.texte ?? (vide ? sansPage : null);

  async function envoyer() {
    setEssaye(true);
    if (consigne) return;
    await envoi.envoyer(
      async () => {
        const arrivees = await pages.envoyer();
        if (!arrivees.success) return arrivees;
        const { id } = essai.current;
        const at = (essai.current.at ??= new Date(trueNow()).toISOString());
        await keepPages(nom, { ...essai.current, pages: nouvelles });
        const remise = await remettre(arrivees.urls, { id, at });
        if (remise.success) await forgetForm(nom);
        return remise;
      },
      { reussi: () => remis(pages.pages.length) },
    );
  }

  function quitterCamera(photos: File[]) {
    pages.ajouter(photos);
    suivre([]);
    setEnPhoto(false);
  }

  /** Pages wait until they are sent or given up, whoever uses the device meanwhile. */
  async function quitter(aller: () => void) {
    const aGarder = nouvelles.length > 0;
    // The device may have been full, and have room again.
    const attendent =
      aGarder && ((await gardees.current) || (await keepPages(nom, { ...essai.current, pages: nouvelles })));
    if (aGarder && !attendent && !(await confirmerPerte(langue))) return;
    if (!attendent) void forgetForm(nom);
    else if (isBrowserOffline()) afficherAlerte(GARDEES.texte, { title: GARDEES.titre[langue] });
    aller();
  }

  return (
    <Formulaire envoyer={envoyer} marques={essaye && manque ? [manque.champ] : []}>
      <Dialogue
        titre={titre}
        sousTitre={sousTitre(pages.pages.length)}
        fermer={() => quitter(fermer)}
        retour={retour && (() => quitter(retour))}
        envoi={envoi}
        message={consigne && <p className="text-center text-sm text-muted">{consigne}</p>}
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
            {perdables && <SansPlace />}
          </div>
          {children}
        </fieldset>
        {enPhoto && <HomeworkCamera texteFichiers={props.texteFichiers} suivre={suivre} terminer={quitterCamera} />}
      </Dialogue>
    </Formulaire>
  );
}
