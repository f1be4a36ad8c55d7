import { ArrowLeft } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte } from '../../ui/classes';

/** The way back from a page, always in view. The page's title stands here once its own has scrolled away. */
export function BarreRetour({ titre, revenir }: { titre: string | null; revenir: () => void }) {
  const t = useTextesAppli();
  const barre = useRef<HTMLDivElement>(null);
  const [titreParti, setTitreParti] = useState(false);

  useEffect(() => {
    const regarder = () => {
      const titreDePage = document.querySelector('main h1')?.getBoundingClientRect();
      const bas = barre.current?.getBoundingClientRect().bottom ?? 0; // none while the page is being left
      setTitreParti(Boolean(titreDePage) && titreDePage!.bottom < bas);
    };
    window.addEventListener('scroll', regarder, { passive: true });
    return () => window.removeEventListener('scroll', regarder);
  }, []);

  return (
    <div
      ref={barre}
      className="sticky top-[env(safe-area-inset-top)] z-5 -mx-4 -mt-4 flex items-center gap-3 border-b border-line bg-ground px-2 py-1"
    >
      <button type="button" onClick={revenir} className={`${boutonTexte} shrink-0`}>
        <ArrowLeft className="rtl:-scale-x-100" />
        {t.retour}
      </button>
      {titreParti && titre && <p className="min-w-0 animate-fade truncate text-sm text-muted">{titre}</p>}
    </div>
  );
}
