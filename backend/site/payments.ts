import { notBuilt, type Routes } from './route';

export const paymentRoutes: Routes = {
  'POST stripe/checkout': notBuilt,
  'POST paypal/checkout': notBuilt,
  'POST wise/instructions': notBuilt,
  'POST stripe/portal': notBuilt,
  'POST stripe/subscription/checkout': notBuilt,
  'POST sessions/payer/subscribe-checkout': notBuilt,
  'GET receipt/*': notBuilt,
};
