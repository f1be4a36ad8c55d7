import { Camera, X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { surTelephone } from '../../phone/phone';
import { annoncer } from '../../ui/announce';
import { ApercuFichier, BoutonFichiers, useFichiers } from '../../ui/chosen-files';
import { boutonPrincipal, boutonSecond } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Chargement } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { PAGE_N } from '../../ui/stored-files';

const QUALITE = 0.88;
/** Nobody turns a page so fast, but a trembling hand taps twice: the teacher would get the page twice. */
const PAUSE_MS = 700;

interface Props {
  /** On the way to the phone's files. */
  texteFichiers: string;
  /** Hears of each photo: the phone may end the app before the last one. */
  suivre: (photos: readonly File[]) => void;
  /** Closed in whatever way, it gives the photos, in the order in which they were taken. */
  terminer: (photos: File[]) => void;
}

/** The app's own camera: one photo for each page, without leaving the app. */
export function HomeworkCamera({ texteFichiers, suivre, terminer }: Props) {
  const langue = useLangueAppli();
  const t = useTextesAppli().photo;
  const { image, etat } = useCamera();
  const { fichiers: photos, ajouter, retirer } = useFichiers();
  const [prise, setPrise] = useState(false);
  const noter = useEffectEvent(suivre);
  useEffect(() => noter(photos), [photos]);

  function prendre(nouvelles: File[]) {
    ajouter(nouvelles);
    if (nouvelles.length > 0) annoncer(PAGE_N[langue](photos.length + nouvelles.length));
  }

  async function photographier() {
    if (prise) return;
    setPrise(true);
    const photo = await photoDe(image.current!);
    setTimeout(() => setPrise(false), PAUSE_MS);
    if (photo) prendre([photo]);
  }

  const telephone = surTelephone(); // what refuses the app its camera refuses it the phone's, too
  const vide = photos.length === 0;
  const large = 'w-full sm:w-auto';
  return (
    <Dialogue
      plein
      titre={t.titre}
      sousTitre={t.conseil}
      fermer={() => terminer([...photos])}
      pied={
        <>
          {etat === 'refusee' ? (
            <BoutonFichiers
              photo={!telephone}
              accept="image/*"
              texte={telephone ? texteFichiers : vide ? t.declencher : t.encore}
              ajouter={prendre}
              className={`${vide ? boutonPrincipal : boutonSecond} ${large}`}
            />
          ) : (
            <button
              type="button"
              disabled={etat !== 'prete'}
              aria-disabled={prise} // keeps the focus for the next page
              onClick={photographier}
              className={`${vide ? boutonPrincipal : boutonSecond} ${large}`}
            >
              <Camera />
              {vide ? t.declencher : t.encore}
            </button>
          )}
          <button
            type="button"
            disabled={vide}
            onClick={() => terminer([...photos])}
            className={`${vide ? boutonSecond : boutonPrincipal} ${large}`}
          >
            {t.ajouter(photos.length)}
          </button>
        </>
      }
    >
      <div className="absolute inset-0 grid place-items-center bg-neutral-line">
        {etat === 'attente' && <Chargement />}
        {etat === 'refusee' ? (
          <div className="p-5">
            <Message ton="rose">{t.cameraRefusee}</Message>
          </div>
        ) : (
          <video ref={image} muted playsInline className="absolute inset-0 size-full object-contain" />
        )}
      </div>
      {!vide && (
        <ol className="absolute inset-x-0 bottom-0 flex gap-2 overflow-x-auto p-3">
          {photos.map((photo, i) => (
            <li key={photo.name} className="relative shrink-0 animate-pop">
              <ApercuFichier fichier={photo} className="h-20 w-15 rounded-mark border-2 border-surface" />
              <span className="absolute start-1 bottom-1 min-w-5 rounded-full bg-surface px-1 text-center text-xs font-semibold">
                {i + 1}
              </span>
              <button
                type="button"
                aria-label={`${t.retirer} : ${PAGE_N[langue](i + 1)}`}
                onClick={() => retirer(photo)}
                className="absolute end-0 top-0 grid size-11 place-items-start justify-items-end p-1"
              >
                <span className="grid size-5 place-items-center rounded-full bg-surface">
                  <X className="size-4" />
                </span>
              </button>
            </li>
          ))}
        </ol>
      )}
    </Dialogue>
  );
}

/** The picture of the camera at the back of the phone, for as long as the dialog is open. */
function useCamera() {
  const image = useRef<HTMLVideoElement>(null);
  const [etat, setEtat] = useState<'attente' | 'prete' | 'refusee'>('attente');

  useEffect(() => {
    let flux: MediaStream | null = null;
    let ferme = false;
    const arreter = () => flux?.getTracks().forEach((piste) => piste.stop());

    async function ouvrir() {
      flux = await navigator.mediaDevices.getUserMedia({
        video: { facingMode: 'environment', width: { ideal: 1920 } },
        audio: false,
      });
      if (ferme) return arreter(); // closed while the phone was asking for leave
      // The phone may take the camera away, for a call.
      flux.getVideoTracks()[0]?.addEventListener('ended', () => setEtat('refusee'));
      image.current!.srcObject = flux;
      await image.current!.play();
      setEtat('prete');
    }
    ouvrir().catch((panne: unknown) => {
      if (ferme) return;
      console.warn('[devoirs] caméra :', panne);
      arreter();
      setEtat('refusee');
    });
    return () => {
      ferme = true;
      arreter();
    };
  }, []);

  return { image, etat };
}

/** What the camera sees now, in full size. */
async function photoDe(image: HTMLVideoElement): Promise<File | null> {
  const { videoWidth: width, videoHeight: height } = image;
  if (!width) return null;
  const surface = Object.assign(document.createElement('canvas'), { width, height });
  surface.getContext('2d')!.drawImage(image, 0, 0);
  const jpeg = await new Promise<Blob | null>((suite) => surface.toBlob(suite, 'image/jpeg', QUALITE));
  return jpeg && new File([jpeg], `devoir-photo-${trueNow()}.jpg`, { type: 'image/jpeg' });
}
