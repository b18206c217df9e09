import { followSwipe } from '@platform/touch/followSwipe';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Keyboard, type View } from 'react-native';

/** How far from the panel's left edge a swipe may begin. */
const EDGE_WIDTH = 30;
/** In points per second. */
const FLING_VELOCITY = 80;

export interface SwipeAwayOptions {
  readonly width: number;
  readonly isPrevented: boolean;
  readonly onAway: () => void;
}

/** How far a finger has pulled the panel to the right; null while there is none. */
export function useSwipeAway(panel: RefObject<View | null>, options: SwipeAwayOptions): number | null {
  const [travel, setTravel] = useState<number | null>(null);
  const latest = useRef(options);
  latest.current = options;
  useEffect(() => {
    const end = () => {
      setTravel(null);
      Keyboard.dismiss();
    };
    return followSwipe(panel.current, {
      isStart: (x) => x <= EDGE_WIDTH && !latest.current.isPrevented,
      onMove: (distance) => setTravel(Math.max(0, distance)),
      onRelease: (distance, velocity) => {
        end();
        const { width, onAway } = latest.current;
        if (distance > width / 2 || (distance > 0 && velocity > FLING_VELOCITY)) onAway();
      },
      onCancel: end,
    });
  }, [panel]);
  return travel;
}
