/*
 * Asks the native bridge regularly for the state of the app's update and, once a version is ready,
 * offers it in two ways: a notice on the device, raised once for that version, and a banner whose
 * button restarts the app. The notice depends on what was last announced, the banner only on the
 * latest state.
 */
import { Download } from 'lucide-react';
import { useCallback, useEffect, useState } from 'react';
import { keep, readKept } from '../../core/device-storage';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { LIEN_MISE_A_JOUR, pontNatif, type EtatMiseAJour } from '../../phone/pont-natif';
import { boutonPrincipal, carte } from '../../ui/classes';
import { useRegulierement } from '../../ui/use-regularly';

const PERIODE_MISE_A_JOUR = 300_000;
const CLE_ANNONCEE = 'appli_maj_notifiee';

let annonceeIci: string | null = null;

/** True the first time that a version is announced on this device. */
function aAnnoncer(version: string): boolean {
  // Memory comes before storage, so a version isn't announced twice in one run even where nothing
  // can be kept. Only the last version is remembered: after 1.4, 1.5 gives true, then false at the
  // next call.
  const annoncee = annonceeIci ?? readKept(CLE_ANNONCEE);
  annonceeIci = version; // for this run at least
  keep(CLE_ANNONCEE, version);
  return annoncee !== version;
}

/** A newer package of the app can be downloaded. */
export function BandeauMiseAJour() {
  const t = useTextesAppli();
  const [etat, setEtat] = useState<EtatMiseAJour | null>(null);
  const { majTitre, majCorpsAndroid } = t.appareil;
  const verifier = useCallback(async () => setEtat(await pontNatif.etatMiseAJour()), []);
  useRegulierement(verifier, PERIODE_MISE_A_JOUR, 'focus');

  // A plain string for the effect to depend on: each check may bring a new state object, but the
  // same version doesn't run the effect again.
  const prete = etat?.statut === 'prete' ? etat.version : null;
  useEffect(() => {
    if (!prete || !aAnnoncer(prete)) return;
    pontNatif.notifier({ titre: `${majTitre} ${prete}`, corps: majCorpsAndroid, lien: LIEN_MISE_A_JOUR });
  }, [prete, majTitre, majCorpsAndroid]);

  if (etat?.statut !== 'prete' || etat.enCours) return null;
  return (
    <section role="status" className={`${carte} flex flex-wrap items-center gap-3 p-4`}>
      <Download className="text-blue" />
      <p className="min-w-0 flex-1 basis-52 text-sm">
        <b className="block text-base">
          {t.maj.titreAndroid} <bdi>{etat.version}</bdi>
        </b>
        {t.maj.texteAndroid}
      </p>
      <button type="button" onClick={() => pontNatif.redemarrer()} className={boutonPrincipal}>
        {t.maj.boutonAndroid}
      </button>
    </section>
  );
}
