/**
 * Draws the brand as an inline SVG logo and as text in two scripts. Both parts are stateless and
 * take their size from the caller's class names.
 */
export function LogoAppli({ className = 'size-9' }: { className?: string }) {
  // A className replaces the default size-9 instead of adding to it, so it has to set the size as
  // well.
  return (
    <svg viewBox="0 0 64 64" role="img" aria-label="Nuvrel" className={className}>
      <rect width="64" height="64" rx="15" className="fill-night" />
      <g transform="translate(1.9 -1.7) scale(.94)">
        <path
          className="fill-white"
          d="M14.2 22.8c-2.5 3.8-3.7 8-3.7 12.7C10.5 47 19.5 55 32 55s21.5-8 21.5-19.5c0-4.7-1.2-8.9-3.7-12.7l-3.4 3.5c.9 2.2 1.3 4.3 1.3 6.5 0 2.9-1 5.5-2.9 7.6-5.2-.2-9.6 1.5-12.8 5.1-3.2-3.6-7.6-5.3-12.8-5.1-1.9-2.1-2.9-4.7-2.9-7.6 0-2.2.4-4.3 1.3-6.5z"
        />
        <path className="fill-gold" d="M32 16.5l7.8 7.8-7.8 7.8-7.8-7.8z" />
      </g>
    </svg>
  );
}

/** The brand name, in Arabic and in Latin letters; the caller sets sizes and order. */
export function NomMarque({ arabe = '', latin = '' }: { arabe?: string; latin?: string }) {
  // Each span states its own language and direction, so both names read correctly inside text of
  // either direction.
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
