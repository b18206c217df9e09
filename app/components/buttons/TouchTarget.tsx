import { StyleSheet, View } from 'react-native';

/** The smallest touch target, in points, that a moving rider with wet fingers can hit. */
export const MIN_TOUCH_SIDE = 44;

/** Put this inside a small pressable to enlarge its touch area to the minimum. It is invisible. */
export function TouchTarget() {
  return <View style={styles.target} />;
}

const styles = StyleSheet.create({
  target: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: '100%',
    height: '100%',
    minWidth: MIN_TOUCH_SIDE,
    minHeight: MIN_TOUCH_SIDE,
    transform: [{ translateX: '-50%' }, { translateY: '-50%' }],
  },
});
