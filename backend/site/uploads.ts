import { createUploadSlot, storeObject } from '../server/storage/storage';
import { checkTeacherOf } from './people';
import { refuse, text, type Routes, type Visit } from './route';

/** A place for one file of this person; the sizes and types that a bucket takes are the storage's to know. */
const slotOf = (visit: Visit, bucket: string, contentType = text(visit.body.contentType)) =>
  createUploadSlot(visit.tx, visit, {
    bucket,
    owner: visit.person.id,
    contentType,
    filename: text(visit.body.filename),
    size: Number(visit.body.size) || 0,
  });

// Phones give many photos one name: each call gets a place of its own.
export const uploadRoutes: Routes = {
  'POST homework/upload': {
    async everyTime(visit) {
      const { tx, person, file } = visit;
      const bucket = 'homework-submissions';
      if (!file) {
        const { path, token, publicUrl } = await slotOf(visit, bucket);
        return { bucket, path, token, publicUrl };
      }
      const { publicUrl } = await storeObject(tx, visit, {
        bucket,
        owner: person.id,
        contentType: file.type,
        filename: file.name,
        bytes: new Uint8Array(await file.arrayBuffer()),
      });
      return { url: publicUrl };
    },
  },

  'POST corrections/upload': {
    async everyTime(visit) {
      await checkTeacherOf(visit, text(visit.body.studentId) || refuse(400, 'Élève manquant'));
      const { bucket, path, token, publicUrl } = await slotOf(visit, 'corrections', 'application/pdf');
      return { bucket, path, token, publicUrl };
    },
  },

  'POST support/upload': {
    async everyTime(visit) {
      const { signedUrl, publicUrl } = await slotOf(visit, 'support-attachments');
      return { signedUrl, publicUrl };
    },
  },
};
