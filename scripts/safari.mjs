/*
 * Installs missing packages, then runs `e2e/safari.ts` through tsx.
 */
import { installPackages, run } from './install.mjs';

installPackages();
run(process.execPath, ['--import', 'tsx', 'e2e/safari.ts']);
