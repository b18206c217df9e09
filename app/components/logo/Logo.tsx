import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Drawing } from '../icons/Drawing';
import { colors } from '../theme/colors';
import { artwork } from './artwork';

export interface LogoProps {
  readonly type?: keyof typeof artwork;
  /** The largest width; the logo fills a narrower parent. */
  readonly size?: number;
  /** A colour value, not a name of the palette. */
  readonly color?: string;
  readonly style?: StyleProp<ViewStyle>;
}

export function Logo({ type, size, color = colors.white, style }: LogoProps) {
  const art = type && artwork[type];
  if (!art) return <View testID="logo" style={style} />;
  const { width, height, path } = art;
  const box: ViewStyle = {
    // The drawing has no size of its own, so a share of a parent that fits its content would be nothing.
    width: size ?? '100%',
    maxWidth: '100%',
    aspectRatio: width / height,
    zIndex: type === 'wordmark' ? 1 : undefined,
  };
  return (
    <View testID="logo" accessible role="img" aria-label="Velantor" style={[box, style]}>
      <Drawing width={width} height={height} shapes={`<path d="${path}" fill="${color}" fill-rule="evenodd"/>`} />
    </View>
  );
}
