/*
 * Lists the files handed out to a student and sends one of them as a download. Both routes leave
 * it to `actedFor` to settle which student the `eleve` parameter may stand for, and then query by
 * that student's id.
 */
import { actedFor } from './people';
import { refuse, type Routes } from './route';

/** What teachers have handed out in the virtual classroom, for the student or a parent. */
export const classroomFileRoutes: Routes = {
  'GET didazoz/fichiers': async (visit) => ({
    fichiers: await visit.tx.query(
      `select id, name as "nomFichier", type as "typeMime", length(data) as taille, received_at as "recuLe",
         viewed_at as "vuLe", teacher as professeur, lesson as "coursTitre"
       from site.classroom_files where student_id = $1 order by received_at desc`,
      [await actedFor(visit, visit.url.searchParams.get('eleve'))],
    ),
  }),

  'GET didazoz/fichiers/*': async (visit) => {
    // Marks and reads in one statement; coalesce keeps the time of the first opening. A file of
    // another student matches no row and gets the same 404 as an unknown one.
    const [file] = await visit.tx.query<{ type: string; data: string }>(
      `update site.classroom_files set viewed_at = coalesce(viewed_at, $3) where id = $1 and student_id = $2
       returning type, encode(data, 'base64') as data`,
      [visit.rest, await actedFor(visit, visit.url.searchParams.get('eleve')), new Date(visit.clock())],
    );
    if (!file) return refuse(404, 'Fichier introuvable');
    // Whatever a teacher hands out never runs on this address.
    const headers = {
      'content-type': file.type,
      'content-disposition': 'attachment',
      'x-content-type-options': 'nosniff',
    };
    return new Response(Buffer.from(file.data, 'base64'), { headers });
  },
};
