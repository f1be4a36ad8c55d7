/*
 * Shows a form in which a student, or a parent signed in for one, asks for a certificate and says
 * why. What is typed lives in a draft kept per user, and the type and language that are shown and
 * sent are worked out from it at each render, so a choice that isn't offered can't be sent. Each
 * edit gives the draft a new id, while sending the same words again keeps the old one; the service
 * relies on this to recognise a repeated request. A successful send empties the two texts, and a
 * failed one has the parent load its data again.
 */
import { FilePlus2, Send } from 'lucide-react';
import type { AuthUser } from '../../core/auth/auth-user';
import { newUuid } from '../../core/client/query';
import { nomDe } from '../../core/people/full-name';
import { type Langue, NOMS_LANGUES } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { ChoixDecrits, Segments } from '../../ui/choice';
import { boutonPrincipal } from '../../ui/classes';
import { LuEnFamille } from '../../ui/family-reads';
import { ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { MotifFacultatif } from '../../ui/optional-reason';
import { useBrouillon } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import {
  ATTESTATION_LANGUAGES,
  type AttestationLanguage,
  attestationTypeLabel,
  type TypeDemandable,
  TYPES_DEMANDABLES,
} from './attestation-types';
import { createAttestationRequest, type RefusDAttestation } from './attestations-service';
import { MY_ATTESTATIONS_TEXTS } from './my-attestations-texts';

/**
 * Leads from a refusal code of the service to the key of its text. The "satisfies" clause makes a
 * newly added code a type error here until it has an entry.
 */
const REFUS = {
  already_pending: 'alreadyPending',
  motif_required: 'motifRequired',
  niveau_non_acquis: 'niveauNonAcquis',
} as const satisfies Record<RefusDAttestation, string>;

/** In which language a document is mostly wanted by who reads the app in this one. */
const LANGUE_VOULUE: Record<Langue, AttestationLanguage> = { fr: 'fr', en: 'en', ar: 'ar', ru: 'en', es: 'fr' };

/**
 * Holds for the reason and for the message. The fields alone enforce it: the service trims the
 * texts but doesn't measure them.
 */
const LONGUEUR_MAX = 500;

/**
 * A null language means that none was chosen, so the form goes on following the language of the
 * app. The type starts as the one that is offered to everybody.
 */
const VIDE = { type: 'etudes' as TypeDemandable, language: null as AttestationLanguage | null, motif: '', message: '' };
/** These words have one id, however often they are sent. */
const brouillonDe = (ecrit: Partial<typeof VIDE> = {}) => ({ ...VIDE, ...ecrit, id: newUuid() });

interface Props {
  user: AuthUser;
  /** Null while nobody knows. */
  niveauxAcquis: number | null;
  /**
   * Called after a send that failed, to read the lists and levels again.
   */
  recharger: () => void;
}

/** Asks the office for a certificate: of studies, or of a level once one is acquired. */
export function AttestationRequestForm({ user, niveauxAcquis, recharger }: Props) {
  const langue = useLangueAppli();
  const t = MY_ATTESTATIONS_TEXTS[langue];
  // The key holds the user's id, so that two accounts on one device don't share a draft.
  const [brouillon, modifier, oublier] = useBrouillon(`attestation:${user.id}`, brouillonDe);
  const { occupe, message, envoyer } = useEnvoi();

  // While nobody knows, what was chosen stays, and nothing is sent.
  const inconnus = niveauxAcquis === null;
  // With 0 levels only "etudes" is offered, with 2 both types are. While the number is null,
  // "niveau" is offered only if the draft already has it.
  const offerts = TYPES_DEMANDABLES.filter(
    (type) => type !== 'niveau' || niveauxAcquis || (inconnus && brouillon.type === type),
  );
  // The draft keeps "niveau" even when the form falls back to "etudes", so the choice shows again
  // if a level turns up.
  const type = offerts.includes(brouillon.type) ? brouillon.type : 'etudes';
  // With the app in Spanish and nothing chosen this gives "fr"; a language that was chosen wins
  // over the table.
  const language = brouillon.language ?? LANGUE_VOULUE[langue];
  // Blanks alone don't count as a reason, just as in the service.
  const manque = !brouillon.motif.trim();
  // The old id is in the spread too, but brouillonDe sets a fresh one last, so changed words never
  // travel under the id of earlier ones.
  const ecrire = (change: Partial<typeof VIDE>) => modifier(brouillonDe({ ...brouillon, ...change }));

  async function demander() {
    // The type and language worked out above come last and replace those of the draft, whose
    // language may still be null.
    const demande = { ...brouillon, studentId: user.id, studentName: nomDe(user), type, language };
    const { success } = await envoyer(() => createAttestationRequest(demande), {
      dit: t.sent,
      // Type and language stay chosen for a next request; emptying the texts also brings a new id,
      // so that request isn't taken for the one just sent.
      reussi: () => {
        ecrire({ motif: '', message: '' });
        oublier();
      },
      // A code without an entry in REFUS, such as that of a failed connection, gets the general
      // text.
      echec: ({ code }) => t[REFUS[code as RefusDAttestation] ?? 'sendError'],
    });
    if (!success) recharger(); // what stands in the way may be news
  }

  return (
    <SectionCard title={t.request} icon={FilePlus2} headerAccent="blue">
      <Formulaire envoyer={demander}>
        <fieldset disabled={occupe} className="flex min-w-0 flex-col gap-4">
          <div className="flex flex-col gap-2">
            <ChoixDecrits
              libelle={t.typeLabel}
              options={offerts.map((valeur) => ({ valeur, texte: <DescriptionDuType type={valeur} /> }))}
              valeur={type}
              changer={(valeur) => ecrire({ type: valeur })}
            />
            {!offerts.includes('niveau') && (
              <div className="grid *:[grid-area:1/1]">
                {/* Its place is free until the levels are known: nothing moves below. */}
                <div className="invisible border px-4 py-3">
                  <DescriptionDuType type="niveau" />
                </div>
                {!inconnus && (
                  <p className="flex items-center rounded-card border border-dashed border-edge px-4 py-3 text-sm text-muted">
                    {t.niveauIndisponible}
                  </p>
                )}
              </div>
            )}
          </div>
          <Segments
            libelle={t.langLabel}
            options={ATTESTATION_LANGUAGES.map((valeur) => ({ valeur, texte: NOMS_LANGUES[valeur] }))}
            valeur={language}
            changer={(valeur) => ecrire({ language: valeur })}
          />
          <LuEnFamille eleve={user.id} />
          <ChampTexte
            libelle={`${t.motifLabel} *`}
            required
            rows={2}
            maxLength={LONGUEUR_MAX}
            placeholder={t.motifPh}
            value={brouillon.motif}
            onChange={(e) => ecrire({ motif: e.target.value })}
          />
          <MotifFacultatif
            libelle={t.messageLabel}
            maxLength={LONGUEUR_MAX}
            placeholder={t.messagePh}
            value={brouillon.message}
            onChange={(e) => ecrire({ message: e.target.value })}
          />
          {message ?? (manque && <p className="text-sm text-muted">{t.motifRequired}</p>)}
          <BoutonOccupe
            occupe={occupe}
            disabled={manque || inconnus}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={t.send}
            texteOccupe={t.sending}
            className={`${boutonPrincipal} sm:self-start`}
          />
        </fieldset>
      </Formulaire>
    </SectionCard>
  );
}

/**
 * Also fills the invisible box that holds the place of the level choice, which therefore takes the
 * height of the real text.
 */
function DescriptionDuType({ type }: { type: TypeDemandable }) {
  const langue = useLangueAppli();
  return (
    <>
      <b className="block">{attestationTypeLabel(type, langue)}</b>
      <span className="block text-sm">{MY_ATTESTATIONS_TEXTS[langue].types[type]}</span>
    </>
  );
}
