/*
 * Runs an operation and, when a rule refuses it, lets the user of a host page force that rule and
 * runs it again. Each refusal is read, matched with its rule and shown to the host by a window
 * event; a yes is turned into an authorisation by the backend, and the next run carries all those
 * gathered so far. At the end their group is closed and a second event reports the outcome. The
 * rules read and the mark of a running loop are shared by the whole module.
 */
import { afficherAlerte } from '../alerts';
// No screen of the app offers the dialog of a forced operation yet: without it, every refusal stands.
import { backendClient } from '../backend-client';
import { equiperRequetesDeLaPage, lireBlocage, sousForcage, type Blocage } from '../client/forcing';
import { writeNow } from '../client/write-now';

export interface RegleForcable {
  code: string;
  /** "faible", "eleve" or another level. */
  niveau: string | null;
  /**
   * Not enough alone: the refusal itself must say so too.
   */
  forcable: boolean;
}

export interface ContexteForcage {
  operation: string;
  entiteType?: string | null;
  entiteId?: string | null;
  entiteLabel?: string | null;
}

export interface ReponseForcage {
  motif?: string | null;
  motTape?: string | null;
}

/** Detail of "nuvrel:forcage-demande": the host asks its user and answers once. */
export interface DemandeForcage {
  blocage: Blocage;
  regle: RegleForcable | null;
  contexte: ContexteForcage;
  /**
   * Settles the promise that the operation waits for, so the host must call it also when its
   * dialog is closed. Null declines, and only the first call counts.
   */
  repondre: (reponse: ReponseForcage | null) => void;
}

/** Detail of "nuvrel:forcage-rapport". */
export interface RapportForcage {
  groupe: string;
  ok: boolean;
  erreur: string | null;
  regles: string[];
  lignesModifiees: number;
  integrite: unknown[];
  operation: string;
}

/**
 * Refusals are tested for truth: an empty string from `erreurDe` counts as a success, like null.
 */
export interface OptionsForcage<T> {
  /** The refusal inside a result, null for a success; without it only raised errors count. */
  erreurDe?: (resultat: T) => unknown;
}

/**
 * Runs in all, the plain one included: after five forced rules, the sixth run is the last that can
 * succeed.
 */
const PASSAGES_MAX = 6;

/**
 * Kept until the page is loaded again, but only once it holds a rule: after an empty or failed
 * reading, the next refusal reads again.
 */
let reglesConnues: Map<string, RegleForcable> | null = null;
let lectureDesRegles: Promise<Map<string, RegleForcable>> | null = null;

async function lireRegles(): Promise<Map<string, RegleForcable>> {
  const { data } = await backendClient.from('regles_forcables').select('*');
  const regles = new Map(((data ?? []) as RegleForcable[]).map((regle) => [regle.code, regle]));
  if (regles.size > 0) reglesConnues = regles;
  return regles;
}

async function regleDeCode(code: string): Promise<RegleForcable | null> {
  if (reglesConnues) return reglesConnues.get(code) ?? null;
  // Refusals that come during a reading wait for the same one.
  lectureDesRegles ??= lireRegles().finally(() => (lectureDesRegles = null));
  return (await lectureDesRegles).get(code) ?? null;
}

function demanderALHote(demande: Omit<DemandeForcage, 'repondre'>): Promise<ReponseForcage | null> {
  // Nobody would answer the event without a host, and the operation would wait forever.
  if (!(window as { __forcageHote?: unknown }).__forcageHote) return Promise.resolve(null);
  return new Promise((repondre) => {
    const detail: DemandeForcage = { ...demande, repondre };
    window.dispatchEvent(new CustomEvent('nuvrel:forcage-demande', { detail }));
  });
}

/**
 * The typed word counts only at other levels than these two: " oui " is sent as "OUI", nothing
 * typed as an empty string.
 */
function motDeConfirmation(niveau: string | null, motTape: string | null | undefined): string {
  if (niveau === 'faible') return 'CONFIRME';
  if (niveau === 'eleve') return 'CONSEQUENCES_LUES';
  return (motTape ?? '').trim().toUpperCase();
}

function texteDErreur(refus: unknown): string | null {
  if (typeof refus === 'string') return refus || null;
  const { error, message } = (refus ?? {}) as { error?: unknown; message?: unknown };
  return error || message ? String(error || message) : null;
}

/** Closes the group of authorisations of one operation and tells the page how it went. */
export async function terminerForcage(fin: {
  groupe: string;
  ok: boolean;
  erreur: unknown;
  regles: string[];
  operation: string;
}): Promise<void> {
  const { groupe, ok, regles, operation } = fin;
  const erreur = ok ? null : texteDErreur(fin.erreur);
  // A failure to close the group is swallowed: the operation has already ended, and its own
  // outcome must reach the caller. The report then shows 0 lines and no integrity entries.
  const { data } = await backendClient
    .rpc('rpc_forcage_termine', { p_groupe: groupe, p_ok: ok, p_resultat: { regles }, p_erreur: erreur })
    .then(
      (reponse) => reponse,
      () => ({ data: null }),
    );
  const bilan = (data ?? {}) as { lignes_modifiees?: unknown; integrite?: unknown };
  const detail: RapportForcage = {
    groupe,
    ok,
    erreur,
    regles,
    lignesModifiees: Number(bilan.lignes_modifiees) || 0,
    integrite: Array.isArray(bilan.integrite) ? bilan.integrite : [],
    operation,
  };
  window.dispatchEvent(new CustomEvent('nuvrel:forcage-rapport', { detail }));
}

/**
 * The first rule is sent with a null group and the backend names one; later rules of the same
 * operation pass it on. Null means not authorised, and the user has been told.
 */
async function autoriser(
  regle: RegleForcable,
  blocage: Blocage,
  contexte: ContexteForcage,
  reponse: ReponseForcage,
  groupe: string | null,
): Promise<{ id: string; groupe: string } | null> {
  const demande = backendClient.rpc('rpc_autoriser_forcage', {
    p_regle: regle.code,
    p_message: blocage.message || null,
    p_operation: contexte.operation,
    p_entite_type: contexte.entiteType ?? null,
    p_entite_id: contexte.entiteId ?? null,
    p_entite_label: contexte.entiteLabel ?? null,
    p_motif: reponse.motif || null,
    p_confirmation: motDeConfirmation(regle.niveau, reponse.motTape),
    p_groupe: groupe,
  });
  const permis = await writeNow(demande);
  const { id, groupe: donne } = (permis.success && permis.data) || {};
  if (id && donne) return { id, groupe: donne };
  afficherAlerte((!permis.success && permis.error) || "Le forçage n'a pas pu être autorisé.", {
    title: 'Forçage refusé',
    kind: 'error',
  });
  return null;
}

/**
 * `refus` decides whether to go on, `leve` how to end. They are apart because code can throw
 * undefined: that still has to count as a refusal.
 */
type Issue<T> = { resultat: T; refus: unknown } | { leve: unknown; refus: unknown };

/** Runs the operation again for each rule that the user chooses to force. */
export async function boucleForcage<T>(
  operation: () => Promise<T>,
  contexte: ContexteForcage,
  { erreurDe }: OptionsForcage<T> = {},
): Promise<T> {
  equiperRequetesDeLaPage();
  const ids: string[] = [];
  const regles: string[] = [];
  let groupe: string | null = null;

  const essayer = async (): Promise<Issue<T>> => {
    try {
      // The whole operation starts afresh under the authorisations, so whatever it did before it
      // was refused is done again.
      const resultat = await (ids.length === 0 ? operation() : sousForcage(ids, regles, operation));
      return { resultat, refus: erreurDe?.(resultat) ?? null };
    } catch (leve) {
      return { leve, refus: leve ?? new Error('Erreur') };
    }
  };

  /** True once one more rule may be broken. */
  const forcer = async (refus: unknown): Promise<boolean> => {
    const blocage = lireBlocage(refus);
    // A rule that refuses again although it was forced ends the loop; asking once more would
    // change nothing.
    if (!blocage || regles.includes(blocage.regle)) return false;
    const regle = await regleDeCode(blocage.regle);
    // The host is asked also for a rule that can't be forced, so that it can say why.
    const reponse = await demanderALHote({ blocage, regle, contexte });
    if (!reponse || !regle?.forcable || !blocage.forcable) return false;
    const autorisation = await autoriser(regle, blocage, contexte, reponse, groupe);
    if (!autorisation) return false;
    ids.push(autorisation.id);
    regles.push(regle.code);
    groupe ??= autorisation.groupe;
    return true;
  };

  for (let passage = 0; passage < PASSAGES_MAX; passage++) {
    const issue = await essayer();
    if (issue.refus && (await forcer(issue.refus))) continue;
    // Without an authorisation there is no group, and so no report: a plain success or a declined
    // refusal passes silently.
    if (groupe) {
      await terminerForcage({ groupe, ok: !issue.refus, erreur: issue.refus, regles, operation: contexte.operation });
    }
    // The caller gets the last outcome in its own form: what was raised is raised again, a refusal
    // inside a result is returned with it.
    if ('leve' in issue) throw issue.leve;
    return issue.resultat;
  }
  throw new Error('Trop de règles successives à forcer : opération interrompue.');
}

let boucleEnCours = false;

/** Lets office staff force the rules that refuse an operation, where a host page offers the dialog. */
export async function avecForcage<T>(
  operation: () => Promise<T>,
  contexte: ContexteForcage,
  options?: OptionsForcage<T>,
): Promise<T> {
  // An operation inside a forced one shares its authorisations.
  if (boucleEnCours || typeof window === 'undefined') return operation();
  // Set with no `await` since the test above, so two calls can't both start a loop.
  boucleEnCours = true;
  try {
    // The `await` matters: without it, `finally` would clear the mark while the loop is still
    // running.
    return await boucleForcage(operation, contexte, options);
  } finally {
    boucleEnCours = false;
  }
}
