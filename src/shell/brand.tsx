import logo from '../ui/logo.svg';

export function LogoAppli({ className = 'size-9' }: { className?: string }) {
  return <img src={logo} alt="Nuvrel" draggable={false} className={className} />;
}

/** The brand name, in Arabic and in Latin letters; the caller sets sizes and order. */
export function NomMarque({ arabe = '', latin = '' }: { arabe?: string; latin?: string }) {
  return (
    <>
      <span lang="fr" dir="ltr" className={`tracking-widest ${latin}`}>
        NUVREL
      </span>
      <span lang="ar" dir="rtl" className={arabe}>
        مَركَزُ نوفريل
      </span>
    </>
  );
}
