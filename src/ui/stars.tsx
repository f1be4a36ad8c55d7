import { Star } from 'lucide-react';

interface Props {
  /** From 0 to 5. */
  note: number;
  /** Of one star. */
  taille?: string;
  /** The figure stands beside them. */
  muettes?: boolean;
}

/** A mark as five stars, filled to the tenth. For choosing one see `StarRatingInput`. */
export function EtoilesNote({ note, taille = 'size-5', muettes = false }: Props) {
  return (
    <span
      role="img"
      aria-hidden={muettes}
      aria-label={`${note}/5`}
      dir="ltr"
      className="inline-flex shrink-0 text-gold-fill"
    >
      {[0, 1, 2, 3, 4].map((avant) => (
        <span key={avant} className={`relative ${taille}`}>
          <Star className={taille} />
          <span
            className="absolute inset-0 overflow-hidden"
            style={{ width: `${Math.min(Math.max(note - avant, 0), 1) * 100}%` }}
          >
            <Star className={`${taille} max-w-none fill-gold`} />
          </span>
        </span>
      ))}
    </span>
  );
}
