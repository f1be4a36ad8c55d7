/*
 * Draws line icons on a 24 by 24 grid, each exported as a component that takes nothing but an
 * optional `className`. One factory wraps every drawing in the same `svg`, so size, box and
 * accessibility are settled in one place. The drawings are built once, when the module loads, and
 * every use of an icon shares its elements. Within a drawing, later shapes lie over earlier ones,
 * so their order matters.
 */
import type { ReactNode } from 'react';

export type Glyphe = ({ className }: { className?: string }) => ReactNode;

/**
 * `dessin` must stay static and free of ids, since one page may show the same drawing many times.
 * Without `trait`, React writes no inline stroke width and the inherited or stylesheet one holds;
 * with it, the inline value wins over a class. Screen readers skip the result, so a button holding
 * just a glyph needs a label of its own.
 */
function glyphe(dessin: ReactNode, trait?: number): Glyphe {
  return ({ className = '' }) => (
    <svg viewBox="0 0 24 24" className={`glyph ${className}`} style={{ strokeWidth: trait }} aria-hidden="true">
      {dessin}
    </svg>
  );
}

export const GlyphePlanning = glyphe(
  <>
    <rect x="3.5" y="5" width="17" height="15.5" rx="3" />
    <path d="M3.5 9.8h17M8 3v3.6M16 3v3.6M14 14.8h3" />
    <rect className="f" x="7" y="12.7" width="4.2" height="4.2" rx="1.1" />
  </>,
);

/**
 * The circles sit on the bends of the line, whose steps are relative: 4 + 4.6 and 15.8 - 4.5 give
 * 8.6, 11.3, then 4 and 2.9 more give 12.6, 14.2. Move a bend and its circle has to follow.
 */
export const GlypheSuivi = glyphe(
  <>
    <path d="M3.5 20.5h17M4 15.8l4.6-4.5 4 2.9 6.9-7.5M15.5 6.3h4.1v4.1" />
    <circle className="f" cx="8.6" cy="11.3" r="1.5" />
    <circle className="f" cx="12.6" cy="14.2" r="1.5" />
  </>,
);

/**
 * After `z` the pen is back at 12, 6.6, so `V20` draws the spine from there.
 */
export const GlypheLivre = glyphe(
  <>
    <path className="f" stroke="none" d="M12 6.6c2-1.5 5-1.9 8.5-1.7v13.3c-3.5-.2-6.5.2-8.5 1.8z" />
    <path d="M12 6.6C10 5.1 7 4.7 3.5 4.9v13.3c3.5-.2 6.5.2 8.5 1.8 2-1.6 5-2 8.5-1.8V4.9C17 4.7 14 5.1 12 6.6zV20M6.4 9c1 0 1.9.2 2.8.5M6.4 12.3c1 0 1.9.2 2.8.5" />
  </>,
);

export const GlypheCarte = glyphe(
  <>
    <rect x="2.8" y="5" width="18.4" height="14" rx="3" />
    <path className="f" d="M2.8 8.7h18.4v3H2.8z" />
    <path d="M6.4 15.5h3.2M12.4 15.5h1.8" />
  </>,
);

/**
 * The outline is left open at the top from x 8.5 to 15.5, just the width of the clip (8.5 + 7), so
 * no line runs through it.
 */
export const GlypheDevoir = glyphe(
  <>
    <path d="M8.5 4.9H7.2a2.6 2.6 0 0 0-2.6 2.6v10.7a2.6 2.6 0 0 0 2.6 2.6h9.6a2.6 2.6 0 0 0 2.6-2.6V7.5a2.6 2.6 0 0 0-2.6-2.6h-1.3M8.8 13.7l2.2 2.2 4.2-4.6" />
    <rect className="f" x="8.5" y="3.1" width="7" height="3.7" rx="1.4" />
  </>,
);

export const GlypheAttestation = glyphe(
  <>
    <path d="M10.5 20.8H6.6A2.6 2.6 0 0 1 4 18.2V5.6A2.6 2.6 0 0 1 6.6 3h6.9L18 7.5v2M13.5 3v4.5H18M7.5 10h4M7.5 13.3h2.7M14.4 17.2l-.8 4.3 2.6-1.4 2.6 1.4-.8-4.3" />
    <circle className="f" cx="16.2" cy="14.6" r="3.1" />
  </>,
);

export const GlypheFichier = glyphe(
  <>
    <path d="M10.5 21H7.6A2.6 2.6 0 0 1 5 18.4V5.6A2.6 2.6 0 0 1 7.6 3H14l5 5v2.5M14 3v5h5M20.8 15.6l-4 4a2.4 2.4 0 0 1-3.4-3.4l4-4a1.6 1.6 0 0 1 2.3 2.3l-3.9 3.9" />
  </>,
);

export const GlypheDemandes = glyphe(
  <>
    <rect className="f" x="3.4" y="4" width="6" height="6" rx="1.7" />
    <rect className="f" x="3.4" y="14" width="6" height="6" rx="1.7" />
    <path d="M5.3 7l.9.9 1.5-1.8M5.3 17l.9.9 1.5-1.8M13 5.7h7.5M13 8.7h4.6M13 15.7h7.5M13 18.7h4.6" />
  </>,
  1.6,
);

/**
 * The last stroke is 0.01 long: it shows as a dot only with round or square line caps.
 */
export const GlypheAlerte = glyphe(
  <>
    <path
      className="f"
      d="M10.6 4.7L3 17.6A1.6 1.6 0 0 0 4.4 20h15.2a1.6 1.6 0 0 0 1.4-2.4L13.4 4.7a1.6 1.6 0 0 0-2.8 0z"
    />
    <path d="M12 9.8v3.9M12 16.8v.01" />
  </>,
  1.9,
);

export const GlyphePersonnes = glyphe(
  <>
    <circle className="f" cx="9" cy="8.2" r="3.2" />
    <path className="f" d="M3 19.6C3 16.2 5.7 14 9 14s6 2.2 6 5.6z" />
    <path d="M15.3 5.1a3.2 3.2 0 0 1 0 6.2M17.3 14.4c2.2.7 3.7 2.6 3.7 5.2" />
  </>,
);

/**
 * The tick has a fixed dark colour because its disc takes the text colour; it must come after the
 * disc to be seen.
 */
export const GlypheValidation = glyphe(
  <>
    <path d="M10 21H7.6A2.6 2.6 0 0 1 5 18.4V5.6A2.6 2.6 0 0 1 7.6 3H14l5 5v2M14 3v5h5M8.5 12h3" />
    <circle cx="16.4" cy="16.6" r="4.4" fill="currentColor" stroke="none" />
    <path stroke="#0f172a" d="M14.5 16.7l1.4 1.4 2.5-2.8" />
  </>,
);

export const GlypheCloche = glyphe(
  <>
    <path d="M6 10a6 6 0 0 1 12 0c0 4.6 1.7 6 2.3 6.6H3.7C4.3 16 6 14.6 6 10z" />
    <path className="f" d="M9.7 19.3a2.5 2.5 0 0 0 4.6 0z" />
  </>,
);

export const GlypheProfil = glyphe(
  <>
    <rect x="2.8" y="4.5" width="18.4" height="15" rx="3" />
    <circle className="f" cx="8.4" cy="10" r="2" />
    <path className="f" d="M5.2 16c0-1.9 1.4-3 3.2-3s3.2 1.1 3.2 3z" />
    <path d="M14.5 9h3.7M14.5 12.2h3.7M14.5 15.4h2.2" />
  </>,
);

export const GlypheAnnonce = glyphe(
  <>
    <path className="f" d="M4.6 9.5h3.2l6.7-4v13l-6.7-4H4.6A1.6 1.6 0 0 1 3 12.9v-1.8a1.6 1.6 0 0 1 1.6-1.6z" />
    <path d="M8.2 14.8l1 4.4h2.3l-.9-2.9M17.2 9.7a3.4 3.4 0 0 1 0 4.6M19.4 7.4a6.6 6.6 0 0 1 0 9.2" />
  </>,
);

export const GlyphePriere = glyphe(
  <>
    <path className="f" d="M13.2 3.8a6.4 6.4 0 1 0 5.6 9.4 5.2 5.2 0 0 1-5.6-9.4z" />
    <path d="M3.5 20.5h17M18 4.3l.8 1.7 1.7.8-1.7.8-.8 1.7-.8-1.7-1.7-.8 1.7-.8z" />
  </>,
);

export const GlypheMessage = glyphe(
  <>
    <path d="M6.5 4.5h11a3 3 0 0 1 3 3v6.3a3 3 0 0 1-3 3h-5.7l-4.5 3.5v-3.5h-.8a3 3 0 0 1-3-3V7.5a3 3 0 0 1 3-3zM8 9.2h8M8 12.3h5" />
  </>,
);
