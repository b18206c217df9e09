import { StyleSheet, View } from 'react-native';

/** Wet fingers and a moving rider need this much. */
export const MIN_TOUCH_SIDE = 44;

/** Inside a smaller pressable: takes presses around it, so that the whole can be hit. Draws nothing. */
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
