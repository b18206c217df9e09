import type { CSSProperties } from 'react';

export interface PictureProps {
  readonly uri: string;
  readonly width: number;
  readonly height: number;
  readonly fit: 'cover' | 'fill';
  readonly backgroundColor?: string;
}

/** A decorative image as a single element. React Native Web's `Image` renders three, and preloads its source first. */
export function Picture({ uri, width, height, fit, backgroundColor }: PictureProps) {
  const style: CSSProperties = { width, height, objectFit: fit, backgroundColor, pointerEvents: 'none' };
  return <img src={uri} alt="" decoding="async" draggable={false} style={style} />;
}
