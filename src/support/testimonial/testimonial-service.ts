import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { type Failure, mayBeDone, refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { readNow, writeNow } from '../../core/client/write-now';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { type SiteNotice, tellOfRow, writeAndTell } from '../../core/notifications/kept-notices';
import { sameValue } from '../../core/offline/merge';
import { type Overtaken, overtaken } from '../../core/offline/since-filled-in';

/** What its author says in it. */
export interface TestimonialText {
  authorName: string;
  location: string;
  quote: string;
  gender: 'male' | 'female';
  /** From 1 to 5. */
  rating: number | null;
  title: string | null;
  photoUrl: string | null;
  consent: boolean;
}

export interface Testimonial extends TestimonialText {
  id: string;
  status: 'pending' | 'approved' | 'rejected';
  adminNote: string | null;
}

function mapTestimonial(row: Row<'student_testimonials'>): Testimonial {
  return {
    id: row.id,
    authorName: row.author_name,
    location: row.location ?? '',
    quote: row.quote,
    gender: row.gender,
    rating: row.rating,
    title: row.title,
    photoUrl: row.photo_url,
    consent: row.consent,
    status: row.status,
    adminNote: row.admin_note,
  };
}

const table = () => backendClient.from('student_testimonials');

/** The user's own testimonial, null without one. Rejects when it could not be read. */
export async function fetchMyTestimonial(userId: string): Promise<Testimonial | null> {
  const [row] = await lignesOuEchec(table().select('*').eq('user_id', userId));
  return row ? mapTestimonial(row) : null;
}

const PUBLIE = enFrancais(
  'Ce témoignage est publié : il ne peut plus être modifié. Pour toute demande, écrivez au support.',
  'too_late',
);

async function lireMaintenant(userId: string) {
  const res = await readNow(table().select('*').eq('user_id', userId));
  if (!res.success) return res;
  const [row] = res.data ?? [];
  return { success: true as const, data: row ? mapTestimonial(row) : null };
}

/** A refusal in the user's words: the office, or another phone, was faster. */
async function expliquer(echec: Failure, userId: string): Promise<Failure | Overtaken<Testimonial | null>> {
  const maintenant = mayBeDone(echec) ? null : await lireMaintenant(userId);
  if (!maintenant?.success) return echec;
  return maintenant.data?.status === 'approved' ? refusal(PUBLIE) : overtaken(maintenant.data);
}

/** The text as it is stored. */
function colonnes(dit: TestimonialText) {
  return {
    author_name: dit.authorName.trim(),
    location: dit.location.trim() || null,
    quote: dit.quote.trim(),
    gender: dit.gender,
    rating: dit.rating || null,
    title: dit.title?.trim() || null,
    photo_url: dit.photoUrl || null,
    consent: dit.consent,
  };
}

/** What was last sent from here: it may have arrived although no answer came. */
let tente: ReturnType<typeof colonnes> | null = null;

interface Envoi {
  userId: string;
  /** Of a first testimonial: the same for all tries. */
  id: string;
  /** What the form was filled in for. */
  vu: Testimonial | null;
}

/** Has the office review a testimonial, a new one or one that was changed; the office is told unless it has one to review. */
export async function saveTestimonial(
  dit: TestimonialText,
  { userId, id, vu }: Envoi,
): Promise<Result | Overtaken<Testimonial | null>> {
  const lu = await lireMaintenant(userId);
  if (!lu.success) return lu;
  const avant = lu.data;
  if (avant?.status === 'approved') return refusal(PUBLIE);
  // Its author has yet to read why.
  if (avant?.status === 'rejected' && vu?.status !== 'rejected') return overtaken(avant);

  const texte = colonnes(dit);
  const connus = [texte, tente, vu && colonnes(vu)];
  if (avant && !connus.some((un) => sameValue(un, colonnes(avant)))) return overtaken(avant); // by another phone
  tente = texte;

  const row = { ...texte, status: 'pending', reviewed_at: null, reviewed_by: null } as const;
  const ecrire = () =>
    writeNow(
      avant
        ? table().update(row).eq('id', avant.id).select('id').single()
        : table()
            .insert({ ...row, id, user_id: userId })
            .select('id')
            .single(),
    );
  const rowId = avant?.id ?? id;
  const dejaSignale = avant?.status === 'pending';
  const res = dejaSignale
    ? await ecrire()
    : await writeAndTell(
        { table: 'student_testimonials', id: rowId, status: 'pending' },
        avisAuxAdmins(row.author_name, row.rating, userId, rowId),
        ecrire,
      );
  if (!res.success) return expliquer(res, userId);
  if (dejaSignale) tellOfRow(rowId); // of an earlier try whose answer was lost
  return { success: true };
}

function avisAuxAdmins(nom: string, note: number | null, userId: string, rowId: string): SiteNotice {
  const payload = {
    category: 'general',
    severity: 'info',
    title: '💬 Nouveau témoignage à valider',
    body: `${nom} a soumis un témoignage${note ? ` (${note}★)` : ''}.`,
    link: withFocus('/fr/testimonials-admin', rowId),
    metadata: withFocusMeta({ testimonial_user: userId }, rowId, 'testimonial'),
  };
  return { path: '/api/notify/create', body: { roles: ['admin'], payload } };
}

/** Takes a testimonial back, unless the office has published it meanwhile. */
export async function deleteTestimonial({
  id,
  userId,
}: {
  id: string;
  userId: string;
}): Promise<Result | Overtaken<Testimonial | null>> {
  const res = await writeNow(table().delete().eq('id', id).select('id'));
  if (!res.success) return expliquer(res, userId);
  if (res.data?.length) return { success: true };
  const reste = await lireMaintenant(userId);
  if (!reste.success) return reste;
  return reste.data?.id === id ? refusal(PUBLIE) : { success: true };
}
