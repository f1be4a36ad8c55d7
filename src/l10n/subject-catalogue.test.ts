import { afterAll, expect, it, vi } from 'vitest';

// The backend client asks for a socket as soon as it is loaded, and loading it takes longer than a test may.
vi.stubGlobal('WebSocket', class {});
const { loadSubjectsOnce } = await import('./subject-catalogue');

afterAll(() => vi.unstubAllGlobals());

it('reads the catalogue once, and again after a read that failed', async () => {
  const reponses = [
    () => Response.json({ message: 'down' }, { status: 500 }),
    () => Response.json([{ id: '1', key: 'hifz', name_fr: 'Mémorisation', name_en: null }]),
  ];
  const reseau = vi.fn(async () => reponses.shift()!());
  vi.stubGlobal('fetch', reseau);
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});

  expect(await loadSubjectsOnce()).toEqual([]);
  const [premier, second] = await Promise.all([loadSubjectsOnce(), loadSubjectsOnce()]);
  expect(premier).toMatchObject([
    { key: 'hifz', nameFr: 'Mémorisation', nameEn: '', durationMin: 30, isActive: false },
  ]);
  expect(second).toBe(premier);
  expect(reseau).toHaveBeenCalledTimes(2);
});
