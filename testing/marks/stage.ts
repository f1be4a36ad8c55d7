import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import { build, type Rolldown } from 'vite';

/** The drawing layer on a page of its own, without the app around it. */
export async function markStage(): Promise<string> {
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'error',
    plugins: [tailwindcss()],
    // As built for users, also inside a test.
    oxc: { jsx: { development: false } },
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: fileURLToPath(new URL('stage-page.tsx', import.meta.url)), formats: ['iife'], name: 'stage' },
    },
  })) as Rolldown.RolldownOutput[];
  const text = (ending: string) =>
    bundle!.output
      .map((file) => (file.fileName.endsWith(ending) ? (file.type === 'chunk' ? file.code : file.source) : ''))
      .join('');
  return `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
    <style>${text('.css')}</style><body><script>${text('.js').replaceAll('</script', '<\\/script')}</script>`;
}
