import './ui/style.css';
import { sansRelache } from './core/client/essential-code';
import { chargerPremiereLangue } from './l10n/shell/langue-courante';

// The texts and letters are fetched beside the app's code and not after it.
const langue = chargerPremiereLangue();
void document.fonts.load('1em "Commissioner Variable"', 'a');
void document.fonts.load('1em "Vazirmatn Nuvrel"', 'ن');
void sansRelache(() => import('./app'))().then(async ({ ouvrir }) => ouvrir(await langue));
