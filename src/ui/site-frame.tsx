import type { ReactNode } from 'react';
import { AuthUserOverride } from '../core/auth/auth-provider';
import type { AuthUser } from '../core/auth/auth-user';
import { LangProvider } from '../l10n/site/lang-provider';

/** The frame of everything that comes from the web site's pages; what is inside sees `identite` as the user. */
export function CadrePageDuSite({ identite, children }: { identite?: AuthUser; children: ReactNode }) {
  return (
    <div className="page-du-site">
      <LangProvider>
        {identite ? <AuthUserOverride user={identite}>{children}</AuthUserOverride> : children}
      </LangProvider>
    </div>
  );
}
