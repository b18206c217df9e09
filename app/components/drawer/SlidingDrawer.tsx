import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { type GestureResponderEvent, PanResponder, type PanResponderGestureState, Pressable, StyleSheet, View } from 'react-native';
import { easeOut, transition } from '../layers/motion';
import { useLayerFocus } from '../layers/useLayerFocus';
import { colors } from '../theme/colors';

export interface SlidingDrawerRef {
  openDrawer(): void;
  closeDrawer(): void;
}

export interface SlidingDrawerProps {
  readonly ref?: Ref<SlidingDrawerRef>;
  readonly drawer: ReactNode;
  readonly children: ReactNode;
  readonly width: number;
  /** How far from the left edge a swipe may begin. */
  readonly edgeWidth: number;
  readonly minSwipeDistance?: number;
  /** Keeps swipes from opening it; the reference still does. */
  readonly isLocked: boolean;
  /** A layer lies over everything here: neither keyboard nor screen reader reach it. */
  readonly isCovered?: boolean;
  readonly closeLabel: string;
  /** It counts as open while more than half of it is out, also in the middle of a swipe. */
  readonly onOpenChange?: (isOpen: boolean) => void;
}

/** In points per millisecond. */
const FLING_VELOCITY = 0.3;
const DURATION = 220;

/** A drawer at the left edge that pushes the screen aside. */
export function SlidingDrawer(props: SlidingDrawerProps) {
  const { drawer, children, width, isCovered, closeLabel } = props;
  const { isOpen, pulled, open, close, panHandlers } = useDrawer(props);
  const menu = useRef<View>(null);
  useLayerFocus(menu, isOpen);
  useImperativeHandle(props.ref, () => ({ openDrawer: open, closeDrawer: close }), [open, close]);

  const isClosed = !isOpen && pulled === null;
  const out = pulled ?? (isOpen ? width : 0);
  const slide = (from: number) => [pulled === null && moving, { transform: [{ translateX: from + out }] }];
  return (
    <View style={styles.fill} inert={isCovered} {...panHandlers}>
      <View style={[styles.fill, slide(0)]}>
        <View style={styles.fill} inert={isOpen}>
          {children}
        </View>
        {isOpen && <Pressable aria-label={closeLabel} role="button" style={styles.screen} onPress={close} />}
      </View>
      <View ref={menu} tabIndex={-1} style={[styles.drawer, { width }, slide(-width), isClosed && styles.closed]}>
        {drawer}
      </View>
    </View>
  );
}

function useDrawer(props: SlidingDrawerProps) {
  const [isOpen, setIsOpen] = useState(false);
  /** How much of the drawer a finger has pulled out. */
  const [pulled, setPulled] = useState<number | null>(null);
  const latest = useRef({ ...props, isOpen });
  latest.current = { ...props, isOpen };

  const motion = useMemo(() => {
    const settle = (shouldOpen: boolean) => {
      setPulled(null);
      setIsOpen(shouldOpen);
      latest.current.onOpenChange?.(shouldOpen);
    };
    const begins = ({ nativeEvent }: GestureResponderEvent, { dx, dy }: PanResponderGestureState) => {
      const { isLocked, edgeWidth, minSwipeDistance = 5 } = latest.current;
      if (Math.abs(dx) <= Math.max(minSwipeDistance, Math.abs(dy))) return false;
      return latest.current.isOpen ? dx < 0 : dx > 0 && !isLocked && nativeEvent.pageX - dx <= edgeWidth;
    };
    const widthAt = ({ dx }: PanResponderGestureState) => {
      const { width } = latest.current;
      return Math.min(width, Math.max(0, (latest.current.isOpen ? width : 0) + dx));
    };
    const isHalfOut = (gesture: PanResponderGestureState) => widthAt(gesture) > latest.current.width / 2;
    const release = (_event: GestureResponderEvent, gesture: PanResponderGestureState) => {
      const isFling = Math.abs(gesture.vx) > FLING_VELOCITY;
      settle(isFling ? gesture.vx > 0 : isHalfOut(gesture));
    };
    const { panHandlers } = PanResponder.create({
      onMoveShouldSetPanResponderCapture: begins,
      onPanResponderMove: (_event, gesture) => {
        setPulled(widthAt(gesture));
        latest.current.onOpenChange?.(isHalfOut(gesture));
      },
      onPanResponderRelease: release,
      onPanResponderTerminate: release,
    });
    return { open: () => settle(true), close: () => settle(false), panHandlers };
  }, []);
  return { isOpen, pulled, ...motion };
}

const moving = transition('transform', DURATION, easeOut);

const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  screen: { ...StyleSheet.absoluteFill, outlineOffset: -4 } as object,
  drawer: { position: 'absolute', top: 0, bottom: 0, left: 0, outlineStyle: 'none', backgroundColor: colors.black } as object,
  // Out of reach for the eye, the keyboard and the screen reader, but only when it has slid away.
  closed: { visibility: 'hidden', transitionProperty: 'transform, visibility' } as object,
});
