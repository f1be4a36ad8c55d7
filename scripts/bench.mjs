import { findChromium, installPackages, run } from './install.mjs';

installPackages();
run(process.execPath, ['--import', 'tsx', 'bench/bench.ts'], { env: { CHROMIUM_PATH: findChromium() } });
