/*
 * Puts a bar with a back button and the page's menu label above a hosted web site page. Going back
 * is left to the caller through revenir, and the optional identity is passed on unchanged to the
 * page.
 */
import { ArrowLeft } from 'lucide-react';
import type { AuthUser } from '../../core/auth/auth-user';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte } from '../../ui/classes';
import { menuLabelFor } from '../home/menus';
import { PageDuSite } from './page-host';

/** A hosted page with the way back above it. */
export function HostedPageScreen(props: { chemin: string; identite?: AuthUser; revenir: () => void }) {
  const { chemin, identite, revenir } = props;
  const t = useTextesAppli();
  // Null for a path that is in no menu; the bar then holds the back button alone.
  const titre = menuLabelFor(chemin, useLangueAppli());
  return (
    <>
      <div className="-mt-2 mb-4 flex items-center gap-3 border-b border-line pb-1">
        <button type="button" onClick={revenir} className={`${boutonTexte} -ms-2 shrink-0`}>
          <ArrowLeft className="rtl:-scale-x-100" />
          {t.retour}
        </button>
        {titre && <p className="min-w-0 truncate text-sm text-muted">{titre}</p>}
      </div>
      <PageDuSite chemin={chemin} identite={identite} />
    </>
  );
}
