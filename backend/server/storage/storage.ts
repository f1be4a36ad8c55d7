import { randomBytes, randomUUID } from 'node:crypto';
import { sign, tokenHash, unsign } from '../auth/tokens';
import type { Caller, Context, Service } from '../context';
import type { Database, Queryable } from '../database';
import { json, Refusal } from '../http';
import { BUCKETS, checkFile, contentTypeOf, extensionOf } from './buckets';
import { readsItsAddress } from './addresses';

const SLOT_MS = 2 * 3_600_000;

export interface UploadSlot {
  bucket: string;
  path: string;
  token: string;
  /** Takes one PUT of the bytes. */
  signedUrl: string;
  /** What the app stores. */
  publicUrl: string;
}

interface NewFile {
  bucket: string;
  owner: string;
  contentType: string;
  /** Tells the type when `contentType` doesn't. */
  filename?: string;
}

/**
 * A place for one file: its path is made here, its ending follows from the type.
 * A type that the bucket doesn't take from this owner is thrown as a Refusal with status 415.
 */
export async function createUploadSlot(context: Context, file: NewFile): Promise<UploadSlot> {
  const { db, clock, origin } = context;
  const type = contentTypeOf(file.contentType, file.filename);
  const path = newPath(file.owner, type);
  const token = randomBytes(32).toString('base64url');
  await db.full(async (tx) => {
    checkFile(file.bucket, { type, size: 0, fromStudent: await isStudent(tx, file.owner) });
    await tx.query(
      'insert into storage.upload_slots (token, bucket, name, owner, expires_at) values ($1, $2, $3, $4, $5)',
      [tokenHash(token), file.bucket, path, file.owner, new Date(clock() + SLOT_MS)],
    );
  });
  return {
    bucket: file.bucket,
    path,
    token,
    signedUrl: `${origin}/storage/v1/object/upload/sign/${file.bucket}/${path}?token=${token}`,
    publicUrl: publicUrl(origin, file.bucket, path),
  };
}

/**
 * Stores a file at once. Without a path it gets one as an upload slot would; with one (the office's own names) it
 * takes the place of an older file. Refuses with status 415 or 413.
 */
export async function storeObject(
  context: Context,
  file: Partial<Pick<NewFile, 'owner' | 'filename'>> & SentFile & { bucket: string; path?: string },
): Promise<{ path: string; publicUrl: string }> {
  const type = contentTypeOf(file.contentType, file.filename ?? file.path);
  const path = file.path ?? newPath(file.owner ?? 'nuvrel', type);
  await context.db.full((tx) => keep(tx, { ...file, type, path, owner: file.owner ?? null }));
  return { path, publicUrl: publicUrl(context.origin, file.bucket, path) };
}

/** The storage service: "/storage/v1/…". */
export const storage: Service = async (request, url, caller, context) => {
  try {
    return await serve(request, url, caller, context);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return json({ statusCode: String(error.status), error: error.code, message: error.message }, 400);
  }
};

async function serve(request: Request, url: URL, caller: Caller, context: Context): Promise<Response> {
  const [, way = '', bucket = '', encoded = ''] =
    /^\/storage\/v1\/object\/(public\/|sign\/|upload\/sign\/|)([^/]+)\/(.+)$/.exec(url.pathname) ?? [];
  const path = decoded(encoded);
  const token = url.searchParams.get('token') ?? '';
  const reads = request.method === 'GET' || request.method === 'HEAD';

  if (reads && way === 'public/' && BUCKETS[bucket]?.public) return answerFile(bucket, path, url, context.db);
  if (reads && way === 'sign/') {
    const claims = unsign(token, context.settings.secret, context.clock());
    if (claims?.file !== `${bucket}/${path}`) throw new Refusal(400, 'InvalidJWT', 'Adresse expirée');
    return answerFile(bucket, path, url, context.db);
  }
  if (request.method === 'POST' && way === 'sign/') return signForReading(request, bucket, path, caller, context);
  if (request.method === 'PUT' && way === 'upload/sign/') {
    await fillSlot(token, bucket, path, await readFile(request), context);
    return json({ Key: `${bucket}/${path}` });
  }
  if ((request.method === 'POST' || request.method === 'PUT') && way === '') {
    const allowed = BUCKETS[bucket]?.public && (await isOffice(context.db, caller));
    if (!allowed) throw new Refusal(403, 'Unauthorized', 'Accès refusé');
    await storeObject(context, { bucket, path, ...(await readFile(request)) });
    return json({ Key: `${bucket}/${path}` });
  }
  throw notFound();
}

async function answerFile(bucket: string, path: string, url: URL, db: Database): Promise<Response> {
  const [file] = await db.full((tx) =>
    tx.query<{ content_type: string; data: string }>(
      `select content_type, encode(data, 'base64') as data from storage.objects where bucket = $1 and name = $2`,
      [bucket, path],
    ),
  );
  if (!file) throw notFound();
  const bytes = Buffer.from(file.data, 'base64');
  const headers = new Headers({
    'content-type': file.content_type,
    'content-length': String(bytes.length),
    'x-content-type-options': 'nosniff',
  });
  const download = url.searchParams.get('download');
  if (download !== null) {
    const name = encodeURIComponent(download || path.split('/').pop()!);
    headers.set('content-disposition', `attachment; filename*=UTF-8''${name}`);
  }
  return new Response(bytes, { headers });
}

async function signForReading(
  request: Request,
  bucket: string,
  path: string,
  caller: Caller,
  { db, clock, settings }: Context,
): Promise<Response> {
  const [file] = await db.full((tx) =>
    tx.query<{ owner: string | null }>('select owner from storage.objects where bucket = $1 and name = $2', [
      bucket,
      path,
    ]),
  );
  const allowed = file && caller && (file.owner === caller.sub || (await readsItsAddress(db, caller, bucket, path)));
  // The same answer for both: a stranger doesn't learn which files there are.
  if (!allowed) throw notFound();
  const { expiresIn } = (await request.json().catch(() => ({}))) as { expiresIn?: unknown };
  const seconds = typeof expiresIn === 'number' && expiresIn > 0 ? expiresIn : 3600;
  const token = sign({ file: `${bucket}/${path}`, exp: Math.floor(clock() / 1000 + seconds) }, settings.secret);
  return json({ signedURL: `/object/sign/${bucket}/${path}?token=${token}` });
}

async function fillSlot(
  token: string,
  bucket: string,
  path: string,
  file: SentFile,
  { db, clock }: Context,
): Promise<void> {
  // One transaction: a file that is refused leaves the slot open for another try.
  await db.full(async (tx) => {
    const [slot] = await tx.query<{ owner: string }>(
      `update storage.upload_slots set used_at = now()
       where token = $1 and bucket = $2 and name = $3 and used_at is null and expires_at > $4
       returning owner`,
      [tokenHash(token), bucket, path, new Date(clock())],
    );
    if (!slot) throw new Refusal(400, 'InvalidJWT', 'Adresse expirée ou déjà utilisée');
    const type = contentTypeOf(file.contentType, path);
    await keep(tx, { bucket, path, type, owner: slot.owner, bytes: file.bytes });
  });
}

async function keep(
  tx: Queryable,
  file: { bucket: string; path: string; type: string; owner: string | null; bytes: Uint8Array },
): Promise<void> {
  const fromStudent = file.owner !== null && (await isStudent(tx, file.owner));
  checkFile(file.bucket, { type: file.type, size: file.bytes.length, fromStudent });
  // As base64: the database's own way with bytes takes a quarter of a minute for a file of 20 MiB.
  await tx.query(
    `insert into storage.objects (bucket, name, owner, content_type, size, data) values ($1, $2, $3, $4, $5, decode($6, 'base64'))
     on conflict (bucket, name) do update set content_type = excluded.content_type, size = excluded.size, data = excluded.data`,
    [file.bucket, file.path, file.owner, file.type, file.bytes.length, Buffer.from(file.bytes).toString('base64')],
  );
}

interface SentFile {
  contentType: string;
  bytes: Uint8Array;
}

/** The bare bytes, or a form with the file in one of its fields. */
async function readFile(request: Request): Promise<SentFile> {
  const contentType = request.headers.get('content-type') ?? '';
  if (!contentType.startsWith('multipart/form-data'))
    return { contentType, bytes: new Uint8Array(await request.arrayBuffer()) };
  const file = [...(await request.formData()).values()].find((field) => typeof field !== 'string');
  if (!file) throw new Refusal(400, 'InvalidRequest', 'Fichier manquant');
  return { contentType: file.type, bytes: new Uint8Array(await file.arrayBuffer()) };
}

async function isStudent(tx: Queryable, id: string): Promise<boolean> {
  const [profile] = await tx.query<{ role: string }>('select role from public.profiles where id = $1', [id]);
  return !profile || profile.role === 'student' || profile.role === 'parent';
}

async function isOffice(db: Database, caller: Caller): Promise<boolean> {
  if (!caller) return false;
  const office = await db.full((tx) =>
    tx.query(`select 1 from public.profiles where id = $1 and role in ('admin', 'agent_male', 'agent_female')`, [
      caller.sub,
    ]),
  );
  return office.length > 0;
}

function newPath(owner: string, type: string): string {
  return `${owner}/${randomUUID()}.${extensionOf(type)}`;
}

function publicUrl(origin: string, bucket: string, path: string): string {
  return `${origin}/storage/v1/object/public/${bucket}/${encodeURI(path)}`;
}

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    throw notFound();
  }
}

function notFound(): Refusal {
  return new Refusal(404, 'not_found', 'Fichier introuvable');
}
