import { expect, it, vi } from 'vitest';
import { estPanneReseau } from './network-failure';
import { safeQuery } from './query';

it('a query that nobody answers in time was not refused: what it asked for may have been done', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const result = await safeQuery(new Promise<never>(() => {}), { label: 'silence', timeoutMs: 1 });
  expect(!result.success && estPanneReseau(result.error)).toBe(true);
});
