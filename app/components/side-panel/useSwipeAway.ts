import { useMemo, useRef, useState } from 'react';
import { type GestureResponderEvent, Keyboard, PanResponder, type PanResponderGestureState } from 'react-native';

/** How far from the panel's left edge a swipe may begin. */
const EDGE_WIDTH = 30;
/** In points per millisecond. */
const FLING_VELOCITY = 0.08;
const SLOP = 5;

/** Follows a finger that pulls a panel to the right, and calls `onAway` when it lets go far or fast enough. */
export function useSwipeAway(width: number, onAway: () => void) {
  const [travel, setTravel] = useState<number | null>(null);
  const latest = useRef({ width, onAway });
  latest.current = { width, onAway };

  const { panHandlers } = useMemo(() => {
    const begins = ({ nativeEvent }: GestureResponderEvent, { dx, dy }: PanResponderGestureState) =>
      dx > Math.max(SLOP, Math.abs(dy)) && nativeEvent.pageX - dx <= EDGE_WIDTH;
    const end = () => {
      setTravel(null);
      Keyboard.dismiss();
    };
    return PanResponder.create({
      onMoveShouldSetPanResponderCapture: begins,
      onPanResponderMove: (_event, { dx }) => setTravel(Math.max(0, dx)),
      onPanResponderRelease: (_event, { dx, vx }) => {
        end();
        if (dx > latest.current.width / 2 || (dx > 0 && vx > FLING_VELOCITY)) latest.current.onAway();
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderTerminate: end,
    });
  }, []);
  return { travel, swipeHandlers: panHandlers };
}
