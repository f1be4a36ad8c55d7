import { spawn } from 'node:child_process';
import { installPackages, root } from './install.mjs';

installPackages();
const app = spawn(process.execPath, ['--import', 'tsx', 'scripts/serve.ts'], { cwd: root, stdio: 'inherit' });
// The terminal sends Ctrl+C to both: the app ends in its own time, and this process after it.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => signal === 'SIGTERM' && app.kill(signal));
app.on('exit', (code) => process.exit(code ?? 1));
