/*
 * Edits a person's testimonial as a draft that is laid over the stored one. When the stored one
 * changes, the draft is merged with it field by field; the photo is kept apart, as a choice that
 * is uploaded only on sending. Saving passes along the testimonial that this form has seen, so
 * that a change made elsewhere comes back as a conflict instead of being covered. A published
 * testimonial is shown with its stored values, and its fields are disabled.
 */
import { Trash2, UserRound, X } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { newUuid } from '../../core/client/query';
import { uploadHomeworkFile } from '../../core/files/upload';
import { mergedSince } from '../../core/offline/since-filled-in';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Puces } from '../../ui/choice';
import { ApercuFichier, BoutonFichiers, type Fichier } from '../../ui/chosen-files';
import { boutonIcone, boutonSecondPetit, boutonTexte, carte } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { CaseACocher, Champ, ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { MessageEnVue } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import type { Envoi } from '../../ui/use-envoi';
import { StarRatingInput } from '../ratings/star-rating-input';
import { COURT_MAX, probleme, TEMOIGNAGE_MAX } from './testimonial-form';
import { deleteTestimonial, saveTestimonial, type Testimonial } from './testimonial-service';
import { TESTIMONIAL_TEXTS } from './testimonial-texts';

const MERCI_MS = 4_000;

interface Props {
  user: AuthUser;
  temoignage: Testimonial | null;
  recharger: () => Promise<void>;
  /** Another phone has changed it: this is what is true now. */
  suivre: (temoignage: Testimonial | null) => void;
  envoi: Envoi;
}

export function TestimonialEditor({ user, temoignage, recharger, suivre, envoi }: Props) {
  const t = TESTIMONIAL_TEXTS[useLangueAppli()];
  // Any other value, or none, counts as male; it is only the start value, and the choice below can
  // change it.
  const genre = user.gender === 'female' ? 'female' : 'male';
  // The stored fields, or the start values where there are none. `??` keeps an empty text that was
  // stored on purpose, so a cleared name isn't filled in again from the account. A rating of null
  // becomes 0, which stands for no stars in the form.
  const stocke = {
    authorName: temoignage?.authorName ?? `${user.firstName} ${user.lastName}`.trim(),
    location: temoignage?.location ?? '',
    quote: temoignage?.quote ?? '',
    gender: temoignage?.gender ?? genre,
    rating: temoignage?.rating ?? 0,
    title: temoignage?.title ?? '',
    consent: temoignage?.consent ?? false,
  };
  // Besides the fields the draft carries an id, made once so that a repeated first sending uses
  // the same one, and `depuis`, the stored state on which it was begun. Without that base nobody
  // could tell a field changed here from one changed elsewhere.
  const [brouillon, ecrire, oublier] = useBrouillon('temoignage', () => ({ ...stocke, id: newUuid(), depuis: stocke }));
  // A text, because `stocke` is a new object at each render: as an object it would set off the
  // effect below every time.
  const version = JSON.stringify(stocke);
  // What was written on another phone meanwhile holds, but for the fields that were changed here.
  const reprendre = useEffectEvent(() => {
    // The draft already rests on this state, so there is nothing to merge.
    if (JSON.stringify(brouillon.depuis) === version) return;
    // For example, the draft was begun with quote A and no title. Here the quote became B,
    // elsewhere the title became "Merci": the result has B and "Merci".
    const { merged } = mergedSince<typeof stocke>(brouillon.depuis, brouillon, stocke);
    // The base moves along with the merge; otherwise the same difference would be found again at
    // the next reading.
    ecrire({ ...merged, depuis: stocke });
  });
  // Only after a reading: two tabs of a browser that have read different things would take turns for ever.
  useEffect(() => reprendre(), [version]);
  // Three cases: undefined is untouched, null is taken away, and a file is newly chosen.
  const [choisie, choisirPhoto] = useState<Fichier | null>();
  // Only an untouched choice falls back on the stored photo. With `??` on the choice itself, a
  // removed photo would come back.
  const photo = choisie === undefined ? (temoignage?.photoUrl ?? null) : choisie;
  const [autre, montrerAutre] = useState('');
  const [essaye, setEssaye] = useState(false);
  const publie = temoignage?.status === 'approved';
  // The stored fields are spread last and win over a draft that was left from before the
  // publication. The draft's id stays, as they have none.
  const dit = publie ? { ...brouillon, ...stocke } : brouillon;
  const manque = essaye ? probleme(dit) : null;

  function recommencer() {
    oublier();
    // Undefined and not null, which would mean that the photo is to be removed.
    choisirPhoto(undefined);
    setEssaye(false);
  }

  async function envoyer() {
    setEssaye(true);
    // Worked out again, since `manque` is still null during the first attempt: `essaye` becomes
    // true only at the next render.
    const faute = probleme(dit);
    if (faute) return envoi.dire('rose', t[faute.texte]);
    montrerAutre('');
    const res = await envoi.envoyer(
      async () => {
        // A stored photo is an address and goes along as it is; only a new file is uploaded.
        const envoyee = photo instanceof File ? await uploadHomeworkFile(photo) : null;
        // A failed upload ends the sending before anything is saved, and the draft and the chosen
        // file stay for another attempt.
        if (envoyee && !envoyee.success) return { ...envoyee, error: envoyee.error || t.photoFailed };
        const photoUrl = envoyee ? envoyee.url : (photo as string | null);
        // `vu` is what the stored testimonial was when this form last learnt of it, or null for
        // none.
        return saveTestimonial({ ...dit, photoUrl }, { userId: user.id, id: dit.id, vu: temoignage });
      },
      {
        reussi: async () => {
          // The draft goes before the new reading, so that the form then starts from what was
          // stored. The thanks come last, and their four seconds begin when the new state is on
          // view.
          recommencer();
          await recharger();
          envoi.dire('emerald', t.submittedMsg, MERCI_MS);
        },
        entreTemps: (maintenant: Testimonial | null) => {
          suivre(maintenant); // a second tap then means it
          // Shows the other text beside the one typed here, so that both can be compared; the form
          // leaves it out where they are equal.
          montrerAutre(maintenant?.quote ?? '');
        },
      },
    );
    if (!res.success) void recharger(); // the office may have decided
  }

  // Takes the testimonial as an argument because the prop may be null; the button exists only when
  // there is one.
  async function supprimer({ id }: Testimonial) {
    if (!(await confirmer({ titre: t.deleteConfirm, bouton: t.delete }))) return;
    const res = await envoi.envoyer(() => deleteTestimonial({ id, userId: user.id }), {
      reussi: () => {
        recommencer();
        return recharger();
      },
    });
    // The refusal may come from a state that has changed meanwhile, such as a publication, so the
    // page is read again.
    if (!res.success) void recharger();
  }

  function ajouterPhoto([fichier]: File[]) {
    // Closing the file picker without a choice gives an empty list, and the photo stays as it was.
    if (!fichier) return;
    // `accept` on the button is only a hint to the browser, so the type is checked here too. A
    // file whose type is unknown has an empty one and is refused.
    if (!fichier.type.startsWith('image/')) return envoi.dire('rose', t.photoOnly);
    choisirPhoto(fichier);
  }

  // The name has to be the key that `probleme` reports, since the form marks its fields by it.
  const champ = (nom: 'authorName' | 'location' | 'title') => ({
    name: nom,
    value: dit[nom],
    maxLength: COURT_MAX,
    onChange: (e: { target: { value: string } }) => ecrire({ [nom]: e.target.value }),
  });
  return (
    <Formulaire envoyer={envoyer} marques={manque?.champs ?? []}>
      <fieldset disabled={publie} className={`${carte} flex min-w-0 flex-col gap-4 p-4`}>
        <Champ libelle={t.nameLabel} placeholder={t.namePlaceholder} {...champ('authorName')} />
        <Champ libelle={t.locationLabel} placeholder={t.locationPlaceholder} {...champ('location')} />
        <Puces
          libelle={t.genderLabel}
          options={(['male', 'female'] as const).map((valeur) => ({ valeur, texte: t[valeur] }))}
          valeur={dit.gender}
          changer={(gender) => ecrire({ gender })}
        />
        <StarRatingInput
          label={t.ratingLabel}
          value={dit.rating}
          onChange={(rating) => ecrire({ rating })}
          facultative
        />
        <Champ libelle={t.titleLabel} placeholder={t.titlePlaceholder} {...champ('title')} />
        <ChampTexte
          name="quote"
          libelle={t.quoteLabel}
          placeholder={t.quotePlaceholder}
          aide={`${dit.quote.length}/${TEMOIGNAGE_MAX}`}
          rows={5}
          maxLength={TEMOIGNAGE_MAX}
          value={dit.quote}
          onChange={(e) => ecrire({ quote: e.target.value })}
        />
        <div>
          <p className="mb-1.5 text-sm font-semibold">{t.photoLabel}</p>
          <div className="flex flex-wrap items-center gap-3">
            {photo ? (
              <ApercuFichier fichier={photo} className="size-14 rounded-full" />
            ) : (
              <span className="grid size-14 place-items-center rounded-full bg-neutral-soft text-neutral-ink">
                <UserRound />
              </span>
            )}
            {!publie && (
              <BoutonFichiers
                texte={t.photoChoose}
                accept="image/*"
                unSeul
                ajouter={ajouterPhoto}
                className={boutonSecondPetit}
              />
            )}
            {photo && !publie && (
              <button
                type="button"
                aria-label={t.photoRemove}
                onClick={() => choisirPhoto(null)}
                className={boutonIcone}
              >
                <X />
              </button>
            )}
          </div>
        </div>
        <CaseACocher
          name="consent"
          libelle={t.consentLabel}
          checked={dit.consent}
          onChange={(e) => ecrire({ consent: e.target.checked })}
        />
        {autre && autre !== dit.quote && (
          <p dir="auto" className="text-sm">
            « {autre} »
          </p>
        )}
        <MessageEnVue message={envoi.message} />
        {!publie && (
          <div className="flex flex-col gap-2 sm:flex-row-reverse sm:justify-start">
            <BoutonOccupe occupe={envoi.occupe} texte={temoignage ? t.update : t.submit} texteOccupe={t.saving} />
            {temoignage && (
              <button
                type="button"
                disabled={envoi.occupe}
                onClick={() => supprimer(temoignage)}
                className={`${boutonTexte} justify-center`}
              >
                <Trash2 />
                {t.delete}
              </button>
            )}
          </div>
        )}
      </fieldset>
    </Formulaire>
  );
}
