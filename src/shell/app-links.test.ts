/*
 * Pins down, with tables of links, how the app reads a path: as a section, a page of the site
 * shown in the app, or an address left to the site. Further tables cover the fallback for return
 * paths and the space to which a parent's notice leads.
 */
import { expect, it } from 'vitest';
import { lienDAvis, resolveAppLink, safeReturnPath } from './app-links';

// A prefix matches only as a whole or before a slash: /my-planning/week opens the planning,
// /my-planningweek does not. The focus is kept for /my-payments and /my-students but dropped for
// /my-rattrapages. In a parent's link it may stand inside `vers` or beside it. The tab
// "constructor" must find nothing, though plain objects inherit a property of that name.
it.each([
  ['https://site.test/ar/my-tracking?focus=7', { type: 'ecran', section: 'suivi' }],
  ['/my-planning/week', { type: 'ecran', section: 'planning' }],
  ['/my-planningweek', { type: 'site', chemin: '/my-planningweek' }],
  ['/my-payments?focus=7#bas', { type: 'page', chemin: '/my-payments', focus: '7' }],
  ['/my-students?focus=7', { type: 'page', chemin: '/my-students', focus: '7' }],
  ['/my-rattrapages?focus=7', { type: 'page', chemin: '/my-rattrapages' }],
  ['/my-payments/extra', { type: 'site', chemin: '/my-payments/extra' }],
  ['/my-boards?id=7', { type: 'site', chemin: '/my-boards?id=7' }],
  ['/en', { type: 'site', chemin: '/' }],
  ['', { type: 'site', chemin: '/' }],
  ['/parent-dashboard?enfant=e1&vers=/my-homework', { type: 'ecran', section: 'devoirs', enfantId: 'e1' }],
  [
    '/parent-dashboard?enfant=e1&vers=%2Fmy-payments%3Ffocus%3D7',
    { type: 'page', chemin: '/my-payments', enfantId: 'e1', focus: '7' },
  ],
  [
    '/parent-dashboard?enfant=e1&vers=/my-payments&focus=7',
    { type: 'page', chemin: '/my-payments', enfantId: 'e1', focus: '7' },
  ],
  ['/parent-dashboard?enfant=e1&vers=/my-requests', { type: 'page', chemin: '/my-rattrapages', enfantId: 'e1' }],
  ['/parent-dashboard?enfant=e1&vers=//ailleurs.test', { type: 'ecran', section: 'accueil', enfantId: 'e1' }],
  ['/parent-dashboard?enfant=e1#bas', { type: 'ecran', section: 'accueil', enfantId: 'e1' }],
  ['/parent-dashboard?enfant=e1&vers=/my-boards', { type: 'page', chemin: '/parent-dashboard' }],
  ['/parent-dashboard?tab=planning', { type: 'ecran', section: 'planning' }],
  ['/parent-dashboard?tab=constructor', { type: 'page', chemin: '/parent-dashboard' }],
])('%s', (lien, cible) => {
  expect(resolveAppLink(lien, 'student')).toEqual(cible);
});

it.each([
  ['teacher', '/my-requests'],
  ['student', '/my-rattrapages'],
  ['parent', '/my-rattrapages'],
] as const)('an answer to a request leads a %s to %s', (role, chemin) => {
  // The language prefix goes for everyone, but only a teacher keeps /my-requests. The focus is
  // lost because neither page is among those that use one.
  expect(resolveAppLink('/fr/my-requests?focus=7', role)).toEqual({ type: 'page', chemin });
});

// An accepted path comes back trimmed, with its query. One with two leading slashes is refused
// because a browser would take what follows them for a host.
it.each([
  [' /my-payments/receipt?id=7 ', '/my-payments/receipt?id=7'],
  ['/my-paymentsreceipt', '/dashboard'],
  ['/my-students', '/dashboard'],
  ['//my-payments', '/dashboard'],
  ['   ', '/dashboard'],
  [null, '/dashboard'],
])('returns from %j to %s', (chemin, sur) => {
  expect(safeReturnPath(chemin)).toBe(sur);
});

/**
 * "moi" has to equal the id of the parent below, whose own space these links open.
 */
const CHEZ_SOI = '/parent-dashboard?enfant=moi&vers=';
const CHEZ_UN_ENFANT = '/parent-dashboard?enfant=e1&vers=/my-payments';

// Own links gain the wrapper with the path encoded inside `vers`. A link that already names a
// child, or one outside the student routes, comes back unchanged.
it.each([
  ['the own bill', '/fr/my-payments?focus=7', null, `${CHEZ_SOI}%2Fmy-payments%3Ffocus%3D7`],
  ['the own lesson’s record', '/my-tracking', { focus_id: 's1' }, `${CHEZ_SOI}%2Fmy-tracking%3Ffocus%3Ds1`],
  ['an answer to an own request', '/my-requests', null, `${CHEZ_SOI}%2Fmy-rattrapages`],
  ['a child’s bill', CHEZ_UN_ENFANT, null, CHEZ_UN_ENFANT],
  ['what belongs to no space', '/my-info-messages', null, '/my-info-messages'],
  ['nothing', null, null, null],
])('a notice of %s leads a parent who studies there, whichever space is open', (_, link, metadata, lien) => {
  const parent = { id: 'moi', role: 'parent', alsoStudent: true } as const;
  expect(lienDAvis({ link, metadata }, parent)).toBe(lien);
  // The same parent without own lessons gets the plain link, since there is no own space to open.
  expect(lienDAvis({ link: '/my-payments', metadata: null }, { ...parent, alsoStudent: false })).toBe('/my-payments');
});
