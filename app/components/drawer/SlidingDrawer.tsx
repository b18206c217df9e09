import { clamp } from '@app/core/tools/numbers';
import type { DrawerRef } from '@app/navigation/TopLevelNavigator';
import { followSwipe } from '@platform/touch/followSwipe';
import {
  type ReactNode,
  type Ref,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useLayer } from '../layers/useLayer';
import { easeOut, transition } from '../motion/transitions';
import { colors } from '../theme/colors';

export interface SlidingDrawerProps {
  readonly ref?: Ref<DrawerRef>;
  readonly drawer: ReactNode;
  readonly children: ReactNode;
  readonly width: number;
  /** How far from the left edge a swipe may begin. */
  readonly edgeWidth: number;
  /** A swipe does not open the drawer, but `openDrawer` still does. */
  readonly isLocked: boolean;
  /** A layer lies over everything here: neither keyboard nor screen reader reach it. */
  readonly isCovered?: boolean;
  readonly closeLabel: string;
  /** It counts as open while more than half of it is out, also in the middle of a swipe. */
  readonly onOpenChange?: (isOpen: boolean) => void;
}

/** In points per second. */
const FLING_VELOCITY = 300;
const DURATION = 220;

/** A drawer at the left edge that pushes the screen aside. */
export function SlidingDrawer(props: SlidingDrawerProps) {
  const { drawer, children, width, isCovered, closeLabel } = props;
  const frame = useRef<View>(null);
  const menu = useRef<View>(null);
  const { isOpen, pulled, open, close } = useDrawer(frame, props);
  useLayer(menu, isOpen);
  useImperativeHandle(props.ref, () => ({ openDrawer: open, closeDrawer: close }), [open, close]);

  const isClosed = !isOpen && pulled === null;
  const out = pulled ?? (isOpen ? width : 0);
  const slide = (from: number) => [pulled === null && moving, { transform: [{ translateX: from + out }] }];
  return (
    <View ref={frame} style={styles.fill} inert={isCovered}>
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

/** Tracks how far the drawer is out: fully, not at all, or as far as a finger has pulled it. */
function useDrawer(frame: RefObject<View | null>, props: SlidingDrawerProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [pulled, setPulled] = useState<number | null>(null);
  const latest = useRef({ ...props, isOpen });
  latest.current = { ...props, isOpen };

  const settle = useCallback((shouldOpen: boolean) => {
    setPulled(null);
    setIsOpen(shouldOpen);
    latest.current.onOpenChange?.(shouldOpen);
  }, []);
  useEffect(() => {
    const widthAt = (travel: number) => {
      const { isOpen: wasOpen, width } = latest.current;
      return clamp((wasOpen ? width : 0) + travel, 0, width);
    };
    const isHalfOut = (travel: number) => widthAt(travel) > latest.current.width / 2;
    return followSwipe(frame.current, {
      isStart: (x) => latest.current.isOpen || (!latest.current.isLocked && x <= latest.current.edgeWidth),
      goesLeft: () => latest.current.isOpen,
      onMove: (travel) => {
        setPulled(widthAt(travel));
        latest.current.onOpenChange?.(isHalfOut(travel));
      },
      onRelease: (travel, velocity) => settle(Math.abs(velocity) > FLING_VELOCITY ? velocity > 0 : isHalfOut(travel)),
      onCancel: () => settle(latest.current.isOpen),
    });
  }, [frame, settle]);
  const open = useCallback(() => settle(true), [settle]);
  const close = useCallback(() => settle(false), [settle]);
  return { isOpen, pulled, open, close };
}

const moving = transition('transform', DURATION, easeOut);

const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  screen: { ...StyleSheet.absoluteFill, outlineOffset: -4, backgroundColor: `${colors.grey4}66` } as object,
  drawer: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    outlineStyle: 'none',
    backgroundColor: colors.black,
    borderRightWidth: 1,
    borderRightColor: colors.grey5,
  } as object,
  // A closed drawer is hidden, also from the keyboard and the screen reader, but only once it has slid away.
  closed: { visibility: 'hidden', transitionProperty: 'transform, visibility' },
});
