import './ui/style.css';
import { chargerPremiersTextes } from './l10n/shell/langue-courante';

// Asked for first, so that the texts are fetched beside the app's code and not after it.
void chargerPremiersTextes();
void import('./app');
