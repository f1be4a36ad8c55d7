/*
 * Checks suivreLien in a table: a place, a link's target and a role must give the expected place.
 * Expected places are spread from earlier ones, so a row spells out what the link changes. Since
 * the whole place is compared, a field that moved unasked fails the test too.
 */
import { expect, it } from 'vitest';
import { LIEU_INITIAL, ouvrirSection, suivreLien, type Lieu } from './place';
import { SECTIONS_ELEVE, SECTIONS_PROFESSEUR } from './sections';

/**
 * Parent and student have the same sections here and differ in the flag alone. A link with
 * enfantId 'e1' sets personne for the first and is ignored for the second.
 */
const PARENT = { parent: true, sections: SECTIONS_ELEVE };
const ELEVE = { parent: false, sections: SECTIONS_ELEVE };
const PROFESSEUR = { parent: false, sections: SECTIONS_PROFESSEUR };

const planning = ouvrirSection(LIEU_INITIAL, 'planning');
/**
 * The payments page opened from planning: retour holds the section to go back to.
 */
const paiements: Lieu = { ...planning, section: 'page', page: '/my-payments', retour: 'planning' };
const suivi = { type: 'ecran', section: 'suivi' } as const;

it.each([
  ['a page remembers where it was opened', planning, { type: 'page', chemin: '/my-payments' }, ELEVE, paiements],
  [
    'a page from a page keeps the way back',
    paiements,
    { type: 'page', chemin: '/my-profile' },
    ELEVE,
    { ...paiements, page: '/my-profile' },
  ],
  [
    'a section closes the page, and leads back past it',
    paiements,
    suivi,
    ELEVE,
    { ...planning, section: 'suivi', retour: 'planning' },
  ],
  [
    'the way back from a section never leads to itself',
    { ...paiements, retour: 'suivi' },
    suivi,
    ELEVE,
    { ...LIEU_INITIAL, section: 'suivi' },
  ],
  [
    'a section that the role lacks is the home',
    planning,
    suivi,
    PROFESSEUR,
    { ...planning, section: 'accueil', retour: 'planning' },
  ],
  [
    'a parent follows into the space of the child',
    LIEU_INITIAL,
    { ...suivi, enfantId: 'e1' },
    PARENT,
    { ...LIEU_INITIAL, section: 'suivi', personne: 'e1' },
  ],
  [
    'nobody else does',
    planning,
    { ...suivi, enfantId: 'e1' },
    ELEVE,
    { ...planning, section: 'suivi', retour: 'planning' },
  ],
] as const)('%s', (_cas, avant, cible, role, apres) => {
  expect(suivreLien(avant, cible, role)).toEqual(apres);
});
