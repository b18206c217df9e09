import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, PanResponder, type PanResponderGestureState, Pressable, StyleSheet, View } from 'react-native';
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
  /** From 0, closed, to 1, open. */
  readonly onProgress?: (progress: number) => void;
  readonly onSettled?: (isOpen: boolean) => void;
}

const FLING_VELOCITY = 0.3;
const DURATION = 220;

/** A drawer at the left edge that pushes the screen aside. */
export function SlidingDrawer(props: SlidingDrawerProps) {
  const { drawer, children, width, isCovered, closeLabel } = props;
  const latest = useRef(props);
  latest.current = props;
  const [progress] = useState(() => new Animated.Value(0));
  const isOpen = useRef(false);
  const [isDrawn, setIsDrawn] = useState(false);

  const motion = useMemo(() => {
    const settle = (open: boolean) => {
      isOpen.current = open;
      if (open) setIsDrawn(true);
      Animated.timing(progress, { toValue: open ? 1 : 0, duration: DURATION, useNativeDriver: false }).start(({ finished }) => {
        if (!finished) return;
        if (!open) setIsDrawn(false);
        latest.current.onSettled?.(open);
      });
    };
    const begins = ({ nativeEvent }: GestureResponderEvent, { dx, dy }: PanResponderGestureState) => {
      const { isLocked, edgeWidth, minSwipeDistance = 5 } = latest.current;
      if (Math.abs(dx) <= Math.max(minSwipeDistance, Math.abs(dy))) return false;
      return isOpen.current ? dx < 0 : dx > 0 && !isLocked && nativeEvent.pageX - dx <= edgeWidth;
    };
    const follow = ({ dx }: PanResponderGestureState) =>
      Math.min(1, Math.max(0, (isOpen.current ? 1 : 0) + dx / latest.current.width));
    const release = (_event: GestureResponderEvent, gesture: PanResponderGestureState) => {
      const isFling = Math.abs(gesture.vx) > FLING_VELOCITY;
      settle(isFling ? gesture.vx > 0 : follow(gesture) > 0.5);
    };
    const { panHandlers } = PanResponder.create({
      onMoveShouldSetPanResponderCapture: begins,
      onPanResponderGrant: () => setIsDrawn(true),
      onPanResponderMove: (_event, gesture) => progress.setValue(follow(gesture)),
      onPanResponderRelease: release,
      onPanResponderTerminate: release,
    });
    return { settle, panHandlers };
  }, [progress]);

  useImperativeHandle(props.ref, () => ({
    openDrawer: () => motion.settle(true),
    closeDrawer: () => {
      if (isOpen.current) motion.settle(false);
    },
  }));

  useEffect(() => {
    const listener = progress.addListener(({ value }) => latest.current.onProgress?.(value));
    return () => progress.removeListener(listener);
  }, [progress]);

  const shift = progress.interpolate({ inputRange: [0, 1], outputRange: [0, width] });
  const drawerShift = progress.interpolate({ inputRange: [0, 1], outputRange: [-width, 0] });
  return (
    <View style={styles.fill} inert={isCovered} {...motion.panHandlers}>
      <Animated.View style={[styles.fill, { transform: [{ translateX: shift }] }]}>
        {children}
        {isDrawn && (
          <Pressable aria-label={closeLabel} role="button" style={StyleSheet.absoluteFill} onPress={() => motion.settle(false)} />
        )}
      </Animated.View>
      <Animated.View style={[styles.drawer, { width, transform: [{ translateX: drawerShift }] }, !isDrawn && styles.hidden]}>
        {drawer}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  drawer: { position: 'absolute', top: 0, bottom: 0, left: 0, backgroundColor: colors.black },
  // Closed, it is nowhere: not for the eye, the keyboard or the screen reader.
  hidden: { display: 'none' },
});
