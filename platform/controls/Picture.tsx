import type { CSSProperties } from 'react';

export interface PictureProps {
  readonly uri: string;
  readonly width: number;
  readonly height: number;
  readonly fit: 'cover' | 'fill';
  readonly backgroundColor?: string;
}

/** A decorative image as one element. The toolkit's takes three, and loads its source before it shows it. */
export function Picture({ uri, width, height, fit, backgroundColor }: PictureProps) {
  const style: CSSProperties = { width, height, objectFit: fit, backgroundColor, pointerEvents: 'none' };
  return <img src={uri} alt="" decoding="async" draggable={false} style={style} />;
}
