import './ui/style.css';
import { sansRelache } from './core/client/essential-code';
import { chargerPremiereLangue } from './l10n/shell/langue-courante';

// The texts are fetched beside the app's code and not after it.
const langue = chargerPremiereLangue();
void sansRelache(() => import('./app'))().then(async ({ ouvrir }) => ouvrir(await langue));
