/*
 * Checks where kept pages turn up again: which form is continued at a work (`formeDe`), and which
 * forms stand in a student's list of new work (`formesNouvelles`). Each row of the table gives the
 * forms, the form expected at each work and the names expected in the list, and runs against the
 * same four works.
 */
import { expect, it, vi } from 'vitest';
import type { StudentHomework } from '../records/homework';
import { type FormeEnAttente, formeDe, formesNouvelles } from './waiting-pages';

// The app's client looks for one as soon as it is loaded.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

const travail = (id: string, rendues?: string[]) =>
  ({ id, mySubmission: rendues ? { attachmentUrls: rendues } : null }) as StudentHomework;

const examen = travail('examen');
const autre = travail('autre');
const remis = travail('remis', ['ailleurs']);
const entame = travail('entamé', ['page 1']);
/**
 * An undefined address is a page that has not been sent. The default has one, so such a form can't
 * be tied to a work by its addresses.
 */
const forme = (name: string, nomme: StudentHomework | null = null, addresses: (string | undefined)[] = [undefined]) =>
  ({ name, id: `id de ${name}`, student: { id: 'adam', name: 'Adam' }, addresses, examen: nomme }) as FormeEnAttente;

it.each<[string, FormeEnAttente[], Record<string, string>, string[]]>([
  ['of homework', [forme('autre')], { autre: 'autre' }, []],
  ['of new work', [forme('nouveau 1')], {}, ['nouveau 1']],
  ['that name an exam', [forme('nouveau 1', examen)], { examen: 'nouveau 1' }, ['nouveau 1']],
  ['that name one handed in elsewhere', [forme('nouveau 1', remis)], { remis: 'nouveau 1' }, ['nouveau 1']],
  [
    'that name the same exam',
    [forme('nouveau 1', examen), forme('nouveau 2', examen)],
    { examen: 'nouveau 1' },
    ['nouveau 2', 'nouveau 1'],
  ],
  ['that have arrived in part', [forme('nouveau 1', null, ['page 1', undefined])], { entamé: 'nouveau 1' }, []],
])(
  'pages %s are continued at their work, and in the list while they may be for another',
  (_case, formes, la, liste) => {
    const travaux = [examen, autre, remis, entame];
    // `toEqual` takes an undefined property as absent, so a work left out of `la` must have no
    // form.
    expect(Object.fromEntries(travaux.map((un) => [un.id, formeDe(un, formes)?.name]))).toEqual(la);
    expect(formesNouvelles(formes, 'adam', travaux).map(({ name }) => name)).toEqual(liste);
    expect(formesNouvelles(formes, 'lina', travaux)).toEqual([]);
  },
);
