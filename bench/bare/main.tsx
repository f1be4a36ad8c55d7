// The least that a page with a sign-in can be: React, the client library and one form. The app is measured against it.
import { createClient } from '@supabase/supabase-js';
import { createRoot } from 'react-dom/client';

const client = createClient(location.origin, 'local-public-key');

function signIn(form: FormData) {
  void client.auth.signInWithPassword({ email: String(form.get('email')), password: String(form.get('password')) });
}

createRoot(document.getElementById('racine')!).render(
  <form action={signIn}>
    <input name="email" type="email" />
    <input name="password" type="password" />
    <button>Sign in</button>
  </form>,
);
