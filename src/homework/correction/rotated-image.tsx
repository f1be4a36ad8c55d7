import { useState } from 'react';

interface Props {
  src: string;
  alt: string;
  /** 0, 90, 180 or 270 degrees clockwise. */
  rotation: number;
  className?: string;
  imgClassName?: string;
  loading?: 'eager' | 'lazy';
}

/** A picture turned by quarters; it fills the width of its place whichever way up it is. */
export function RotatedImage({ src, alt, rotation, className = '', imgClassName = '', loading }: Props) {
  const [proportion, setProportion] = useState<number | null>(null);
  const lies = rotation % 180 !== 0;
  const placed = proportion !== null;
  return (
    <span
      data-rotation={rotation}
      // The picture lies over the middle of its place, also where it is wider than that before its turn.
      className={`grid w-full grid-cols-1 grid-rows-1 place-items-center overflow-hidden ${className}`}
      style={placed ? { aspectRatio: lies ? 1 / proportion : proportion } : undefined}
    >
      <img
        src={src}
        alt={alt}
        loading={loading}
        decoding="async"
        draggable={false}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => setProportion(naturalWidth / naturalHeight)}
        className={`max-w-none ${imgClassName}`}
        style={placed ? { width: lies ? `${proportion * 100}%` : '100%', rotate: `${rotation}deg` } : { width: '100%' }}
      />
    </span>
  );
}
