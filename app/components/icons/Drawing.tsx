import { Image, StyleSheet } from 'react-native';

interface DrawingProps {
  readonly width: number;
  readonly height: number;
  /** SVG elements, in a box of that width and height. */
  readonly shapes: string;
}

/** A fixed drawing that fills its parent. As an image it needs no SVG library, which the first screen then goes without. */
export function Drawing({ width, height, shapes }: DrawingProps) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${shapes}</svg>`;
  const source = { uri: `data:image/svg+xml,${encodeURIComponent(svg)}` };
  return (
    <Image aria-hidden source={source} defaultSource={source} resizeMode="contain" style={StyleSheet.absoluteFill} />
  );
}
