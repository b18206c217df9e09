import { clamp } from '@app/core/tools/numbers';
import { prefersReducedMotion } from '@platform/device/motion';
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { useLayout } from '../feedback/useLayout';

export interface Paging {
  readonly numPages: number;
  readonly activePage: number;
  /** After the last page comes the first. */
  readonly turnPage: () => void;
  readonly showPage: (page: number) => void;
}

interface PagerProps {
  readonly pages: readonly ReactNode[];
  /** A locked pager cannot be swiped, and leaves every touch to its page. */
  readonly isLocked?: boolean;
  /** These stand after the pages. A mouse and a keyboard cannot swipe, so every pager needs a control. */
  readonly renderControls: (paging: Paging) => ReactNode;
  readonly style?: StyleProp<ViewStyle>;
}

/** On a display with fractional pixels, a pager may come to rest this many points short of a page. */
const SNAP_TOLERANCE = 1.5;

/** Pages side by side, each as large as the pager. A page is mounted only while it can be seen. */
export function Pager({ pages, isLocked = false, renderControls, style }: PagerProps) {
  const scroller = useRef<ScrollView>(null);
  const [{ width, height }, onLayout] = useLayout();
  const [nearestPage, setNearestPage] = useState(0);
  /** The page that shows beside the nearest one during a swipe. */
  const [neighbour, setNeighbour] = useState<number | null>(null);
  const [isTouched, setIsTouched] = useState(false);
  const numPages = pages.length;
  const activePage = Math.min(nearestPage, numPages - 1);

  const scrollTo = (page: number, animated: boolean) => scroller.current?.scrollTo({ x: page * width, animated });
  const keepPage = useEffectEvent(() => scrollTo(activePage, false));
  useLayoutEffect(() => keepPage(), [width]);

  const onScroll = ({ nativeEvent: { contentOffset, layoutMeasurement } }: NativeSyntheticEvent<NativeScrollEvent>) => {
    // While the device turns, the browser scrolls pages that still have their old width.
    if (width === 0 || Math.abs(layoutMeasurement.width - width) > SNAP_TOLERANCE) return;
    const page = clamp(Math.round(contentOffset.x / width), 0, numPages - 1);
    const offPage = contentOffset.x - page * width;
    setNearestPage(page);
    setNeighbour(Math.abs(offPage) > SNAP_TOLERANCE ? page + Math.sign(offPage) : null);
  };
  // Before the first layout there is nothing to scroll, and `keepPage` goes to the page afterwards.
  const showPage = (page: number) => (width === 0 ? setNearestPage(page) : scrollTo(page, !prefersReducedMotion));
  const turnPage = () => showPage((activePage + 1) % numPages);
  const isMounted = (page: number) => page === activePage || page === neighbour || (isTouched && !isLocked);

  return (
    <View style={[styles.fill, style]}>
      <View
        onLayout={onLayout}
        onTouchStart={() => setIsTouched(true)}
        onTouchEnd={() => setIsTouched(false)}
        onTouchCancel={() => setIsTouched(false)}
        style={styles.fill}
      >
        <ScrollView
          ref={scroller}
          horizontal
          pagingEnabled
          scrollEnabled={!isLocked}
          scrollEventThrottle={16}
          showsHorizontalScrollIndicator={false}
          tabIndex={-1}
          onScroll={onScroll}
          // Until the pager is measured, its pages are as narrow as their longest word.
          style={[StyleSheet.absoluteFill, width === 0 && styles.unmeasured]}
        >
          {pages.map((content, page) => (
            <View key={page} style={{ width, height }}>
              {isMounted(page) && content}
            </View>
          ))}
        </ScrollView>
      </View>
      {renderControls({ numPages, activePage, turnPage, showPage })}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, unmeasured: { opacity: 0 } });
