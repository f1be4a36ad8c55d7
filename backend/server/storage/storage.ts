/*
 * Takes files in, keeps their bytes and metadata in database tables, and hands them out again over
 * HTTP. Bytes arrive through a slot that was issued beforehand, straight from the office, or from
 * server code that calls storeObject; these ways meet in keep, which checks the bucket's rules and
 * writes the row. Reading needs a public bucket or a signed address, and both end in answerFile.
 * Refusals are thrown at whatever depth they arise, and the exported service turns them into JSON
 * answers.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { contentTypeOf, endingOf, isKnown } from '../../../src/core/files/file-types';
import { sign, tokenHash, unsign } from '../auth/tokens';
import type { Caller, Context, Service } from '../context';
import type { Database, Queryable } from '../database';
import { json, readForm, Refusal } from '../http';
import { BUCKETS, checkFile } from './buckets';

/**
 * 7,200,000 ms, so a slot lives for two hours from its issue. The end is written into the slot's
 * row, and fillSlot compares it with the same clock.
 */
const SLOT_MS = 2 * 3_600_000;

export interface UploadSlot {
  bucket: string;
  path: string;
  /**
   * The table gets only tokenHash of this, so the caller holds the one plain copy and it can't be
   * looked up again later.
   */
  token: string;
  /** Takes one PUT of the bytes. */
  signedUrl: string;
  /** What the app stores. */
  publicUrl: string;
}

type Place = Pick<Context, 'clock' | 'origin'>;

/**
 * A place for one file: its path is made here, its ending follows from the type.
 * What the bucket doesn't take from this owner is thrown as a Refusal with status 415 or 413.
 */
export async function createUploadSlot(
  tx: Queryable,
  { clock, origin }: Place,
  { bucket, owner, ...file }: { bucket: string; owner: string; contentType: string; filename?: string; size?: number },
): Promise<UploadSlot> {
  // The path's ending and the bucket check both use this derived type, not the string that the
  // client sent.
  const type = contentTypeOf(file.contentType, file.filename);
  // A size that wasn't given counts as 0 here. The true length is checked in keep once the bytes
  // arrive.
  checkFile(bucket, { type, size: file.size ?? 0, fromStudent: await isStudent(tx, owner) });
  const path = newPath(owner, type);
  // 32 bytes give 43 characters of base64url, which go into a query string without escaping.
  const token = randomBytes(32).toString('base64url');
  await tx.query(
    'insert into storage.upload_slots (token, bucket_id, name, owner, expires_at) values ($1, $2, $3, $4, $5)',
    [tokenHash(token), bucket, path, owner, new Date(clock() + SLOT_MS)],
  );
  return {
    bucket,
    path,
    token,
    signedUrl: `${origin}/storage/v1/object/upload/sign/${bucket}/${path}?token=${token}`,
    publicUrl: publicUrl(origin, bucket, path),
  };
}

/**
 * Stores a file at once. Without a path it gets one as an upload slot would; with one (the office's own names) it
 * takes the place of an older file. Refuses with status 415 or 413.
 */
export async function storeObject(
  tx: Queryable,
  { origin }: Pick<Place, 'origin'>,
  file: SentFile & { bucket: string; owner?: string; filename?: string; path?: string },
): Promise<{ path: string; publicUrl: string }> {
  // Without a filename, the path serves as the name from which the type may be derived.
  const type = contentTypeOf(file.contentType, file.filename ?? file.path);
  // A file without an owner gets a folder of this fixed name, while its row stores null as the
  // owner.
  const path = file.path ?? newPath(file.owner ?? 'nuvrel', type);
  await keep(tx, { ...file, type, path, owner: file.owner ?? null });
  return { path, publicUrl: publicUrl(origin, file.bucket, path) };
}

/** The storage service: "/storage/v1/…". */
export const storage: Service = async (request, url, caller, context) => {
  try {
    // The await matters: without it a rejected promise would leave the function before the catch
    // could see it.
    return await serve(request, url, caller, context);
  } catch (error) {
    // Anything that isn't a Refusal goes on to the caller of the service unchanged.
    if (!(error instanceof Refusal)) throw error;
    // The HTTP status is 400 for each refusal, and the real one travels in the body: a missing
    // file answers 400 with statusCode "404".
    return json({ statusCode: String(error.status), error: error.code, message: error.message }, 400);
  }
};

async function serve(request: Request, url: URL, caller: Caller, context: Context): Promise<Response> {
  // "/storage/v1/object/public/photos/a/b.png" gives way "public/", bucket "photos" and encoded
  // "a/b.png". The way keeps its trailing slash, and is empty for a plain object address. An
  // address that doesn't match leaves all three empty.
  const [, way = '', bucket = '', encoded = ''] =
    /^\/storage\/v1\/object\/(public\/|sign\/|upload\/sign\/|)([^/]+)\/(.+)$/.exec(url.pathname) ?? [];
  // Decoded before any comparison, since the table and the signed claims hold plain paths.
  const path = decoded(encoded);
  const token = url.searchParams.get('token') ?? '';
  const reads = request.method === 'GET' || request.method === 'HEAD';

  // A bucket that isn't public falls through to the 404 at the end, the same answer as for a file
  // that doesn't exist.
  if (reads && way === 'public/' && BUCKETS[bucket]?.public) return answerFile(bucket, path, request, context.db);
  if (reads && way === 'sign/') {
    const claims = unsign(token, context.settings.secret, context.clock());
    // The claim must name exactly this bucket and path, so a token for one file doesn't open
    // another. Without claims the comparison fails as well.
    if (claims?.file !== `${bucket}/${path}`) throw new Refusal(400, 'InvalidJWT', 'Adresse expirée');
    const response = await answerFile(bucket, path, request, context.db);
    // A browser may keep the file for as long as its address opens it.
    const left = Math.floor(Number(claims.exp) - context.clock() / 1000);
    // Replaces the header that answerFile sets for a public bucket. An address signed for 3600
    // seconds and opened 600 seconds later gives max-age=3000.
    response.headers.set('cache-control', `private, max-age=${left}`);
    return response;
  }
  if (request.method === 'POST' && way === 'sign/') return signForReading(request, bucket, path, caller, context);
  if (request.method === 'PUT' && way === 'upload/sign/') {
    // The body is read completely before fillSlot asks for the database, so a slow upload doesn't
    // hold a transaction open.
    await fillSlot(token, bucket, path, await readFile(request), context);
    return json({ Key: `${bucket}/${path}` });
  }
  if ((request.method === 'POST' || request.method === 'PUT') && way === '') {
    // The bucket is looked at first, so a request for one that isn't public costs no query.
    const allowed = BUCKETS[bucket]?.public && (await isOffice(context.db, caller));
    if (!allowed) throw new Refusal(403, 'Unauthorized', 'Accès refusé');
    const file = await readFile(request);
    // No owner is passed, so keep doesn't apply the student rules, and a file already at this path
    // is replaced.
    await context.db.full((tx) => storeObject(tx, context, { bucket, path, ...file }));
    return json({ Key: `${bucket}/${path}` });
  }
  throw notFound();
}

/**
 * Reads with full database rights and checks no access itself, so a caller must have settled first
 * that this request may see the file. When the browser already holds the same etag, the query
 * leaves out the bytes and the answer is 304. The whole header is compared as one string, so a
 * list of etags counts as different and gets the full file.
 */
async function answerFile(bucket: string, path: string, request: Request, db: Database): Promise<Response> {
  const [file] = await db.full((tx) =>
    tx.query<{ content_type: string; etag: string; data: string | null }>(
      `select content_type, etag, case when etag <> $3 then encode(data, 'base64') end as data
       from storage.objects where bucket_id = $1 and name = $2`,
      [bucket, path, request.headers.get('if-none-match') ?? ''],
    ),
  );
  if (!file) throw notFound();
  const headers = new Headers({
    'content-type': file.content_type,
    'x-content-type-options': 'nosniff',
    etag: file.etag,
  });
  // The ! holds as long as each bucket with stored files stays in BUCKETS; for one taken out, this
  // line would throw.
  const { public: open, maxAge } = BUCKETS[bucket]!;
  // Without a maxAge the browser has to ask again each time, and the etag then keeps the answer
  // short.
  if (open) headers.set('cache-control', maxAge ? `public, max-age=${maxAge}` : 'no-cache');
  if (file.data === null) return new Response(null, { status: 304, headers });
  const bytes = Buffer.from(file.data, 'base64');
  headers.set('content-length', String(bytes.length));
  const download = new URL(request.url).searchParams.get('download');
  // Shown on the app's own address, a page or a drawing could run a script there.
  if (download !== null || !isKnown(file.content_type)) {
    // "?download=" with no value falls back to the last part of the path: "a/b.pdf" is saved as
    // "b.pdf".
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
  // Row access decides (schema/97-files.sql). A stranger doesn't learn which files there are.
  const seen =
    caller &&
    (await db.as(caller, (tx) =>
      tx.query('select from storage.objects where bucket_id = $1 and name = $2', [bucket, path]),
    ));
  // No caller, no such row and a row hidden from the caller all end here, with one and the same
  // answer.
  if (!seen?.length) throw notFound();
  // A missing body, broken JSON or a bare null all become an empty object, so the default below
  // applies.
  const { expiresIn } = ((await request.json().catch(() => null)) ?? {}) as { expiresIn?: unknown };
  // Text, zero and negative numbers count as not given and yield one hour.
  const seconds = typeof expiresIn === 'number' && expiresIn > 0 ? expiresIn : 3600;
  // The clock runs in milliseconds and exp in seconds: 10,500 ms plus 60 seconds gives 70.
  const token = sign({ file: `${bucket}/${path}`, exp: Math.floor(clock() / 1000 + seconds) }, settings.secret);
  // The address leaves out "/storage/v1", which has to be put in front before serve recognises it.
  return json({ signedURL: `/object/sign/${bucket}/${path}?token=${token}` });
}

async function fillSlot(
  token: string,
  bucket: string,
  path: string,
  file: SentFile,
  { db, clock }: Context,
): Promise<void> {
  await db.full(async (tx) => {
    // Token, bucket and path must all match one row that hasn't expired. The slot isn't deleted
    // after use; the stored object is what marks it as filled.
    const [slot] = await tx.query<{ owner: string; filled: boolean }>(
      `select owner, exists (select from storage.objects o where o.bucket_id = s.bucket_id and o.name = s.name) as filled
       from storage.upload_slots s where token = $1 and bucket_id = $2 and name = $3 and expires_at > $4`,
      [tokenHash(token), bucket, path, new Date(clock())],
    );
    if (!slot) throw new Refusal(400, 'InvalidJWT', 'Adresse expirée');
    if (slot.filled) throw new Refusal(409, 'Duplicate', 'The resource already exists');
    // "Image/PNG; charset=x" becomes "image/png".
    const type = file.contentType.split(';')[0]!.trim().toLowerCase(); // nobody guesses it from the name
    // The owner comes from the slot, so the limits follow the person it was issued to, whoever
    // sends the bytes.
    await keep(tx, { bucket, path, type, owner: slot.owner, bytes: file.bytes });
  });
}

/**
 * The one place that writes objects. The etag is a hash of the bytes, with the quotes that HTTP
 * wants around it, so equal content keeps an equal etag. When a file replaces another at the same
 * path, the row keeps its first owner.
 */
async function keep(
  tx: Queryable,
  file: { bucket: string; path: string; type: string; owner: string | null; bytes: Uint8Array },
): Promise<void> {
  const fromStudent = file.owner !== null && (await isStudent(tx, file.owner));
  checkFile(file.bucket, { type: file.type, size: file.bytes.length, fromStudent });
  // As base64: the database's own way with bytes takes a quarter of a minute for a file of 20 MiB.
  await tx.query(
    `insert into storage.objects (bucket_id, name, owner, content_type, size, etag, data)
     values ($1, $2, $3, $4, $5, $6, decode($7, 'base64'))
     on conflict (bucket_id, name) do update
     set content_type = excluded.content_type, size = excluded.size, etag = excluded.etag, data = excluded.data`,
    [
      file.bucket,
      file.path,
      file.owner,
      file.type,
      file.bytes.length,
      `"${createHash('sha256').update(file.bytes).digest('base64url')}"`,
      Buffer.from(file.bytes).toString('base64'),
    ],
  );
}

/**
 * contentType is as the client sent it: it may be empty or carry parameters.
 */
interface SentFile {
  contentType: string;
  bytes: Uint8Array;
}

/** The bare bytes, or a form with the file in one of its fields. */
async function readFile(request: Request): Promise<SentFile> {
  const contentType = request.headers.get('content-type') ?? '';
  if (!contentType.startsWith('multipart/form-data'))
    return { contentType, bytes: new Uint8Array(await request.arrayBuffer()) };
  // The first field that isn't text wins, whatever its name; further files are ignored.
  const file = [...(await readForm(request)).values()].find((field) => typeof field !== 'string');
  if (!file) throw new Refusal(400, 'InvalidRequest', 'Fichier manquant');
  return { contentType: file.type, bytes: new Uint8Array(await file.arrayBuffer()) };
}

async function isStudent(tx: Queryable, id: string): Promise<boolean> {
  const [profile] = await tx.query<{ role: string }>('select role from public.profiles where id = $1', [id]);
  // An id without a profile counts as a student, and so does a parent, so the student rules of
  // checkFile cover them too.
  return !profile || profile.role === 'student' || profile.role === 'parent';
}

async function isOffice(db: Database, caller: Caller): Promise<boolean> {
  if (!caller) return false;
  // Asked in the caller's own name, so that access.side() answers for that person.
  const [row] = await db.as(caller, (tx) => tx.query<{ side: string | null }>('select access.side() as side'));
  return row?.side === 'office';
}

function newPath(owner: string, type: string): string {
  // The random part keeps two uploads of one owner apart, even when their files had the same name.
  return `${owner}/${randomUUID()}.${endingOf(type)}`;
}

function publicUrl(origin: string, bucket: string, path: string): string {
  // encodeURI leaves the slashes alone: "a b/c.png" becomes "a%20b/c.png", which serve decodes
  // again.
  return `${origin}/storage/v1/object/public/${bucket}/${encodeURI(path)}`;
}

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    // A malformed escape such as "%zz" makes decodeURIComponent throw; the client then gets a 404,
    // not a server error.
    throw notFound();
  }
}

function notFound(): Refusal {
  return new Refusal(404, 'not_found', 'Fichier introuvable');
}
