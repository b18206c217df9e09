import { prefersReducedMotion } from '@platform/device/motion';
import { tabThroughRows } from '@platform/focus/tabThroughRows';
import { followScroll, scrollTo } from '@platform/scroll/followScroll';
import {
  type ReactNode,
  type Ref,
  memo,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type ListFrame, type ListPosition, ListScroller } from './ListScroller';
import { PullToRefresh } from './PullToRefresh';
import type { ListRow, RowKey } from './RowLayout';
import { SkipList } from './SkipList';

export interface LongListHandle {
  /** Brings the row to the top and holds it there until the rider scrolls. A row that comes later is waited for. */
  jumpTo(key: RowKey, options?: { readonly isAnimated?: boolean }): void;
  /** Unlike the row of a jump, the place is not held. */
  scrollToOffset(offset: number): void;
}

export interface LongListProps<Row extends ListRow> {
  readonly ref?: Ref<LongListHandle>;
  /** Keep the array, its rows and `renderRow` the same between renders: a row renders again when they change. */
  readonly rows: readonly Row[];
  readonly renderRow: (row: Row) => ReactNode;
  /** The list opens at this row, as after a jump. */
  readonly initialRowKey?: RowKey;
  /** Called whenever the list has moved, or its rows or its height have changed. */
  readonly onPosition?: (position: ListPosition<Row>) => void;
  /** True when the rider begins to scroll, false when the list comes to rest or goes away. Jumps do not call it. */
  readonly onRiderScroll?: (isScrolling: boolean) => void;
  /** With it, the list can be pulled down from its top. */
  readonly onRefresh?: () => void;
  readonly isRefreshing?: boolean;
  /** Lays out the column of rows inside the scrolling area. It must add no space above or below. */
  readonly columnStyle?: StyleProp<ViewStyle>;
  /** With a label, the keyboard can focus the list itself. A row can have the focus only while it is rendered. */
  readonly label?: string;
  readonly testID?: string;
  /** Fills the room that the rows leave, as an empty state does. */
  readonly children?: ReactNode;
}

/** A list of any length whose rows have known heights. Rows that come or go out of sight move nothing on screen. */
export function LongList<Row extends ListRow>({ ref, ...props }: LongListProps<Row>) {
  const { rows, renderRow, onRefresh, isRefreshing = false, columnStyle, label, testID, children } = props;
  const view = useRef<ScrollView>(null);
  const column = useRef<View>(null);
  const end = useRef<View>(null);
  const latest = useRef(props);
  useLayoutEffect(() => void (latest.current = props));

  const [frame, setFrame] = useState<ListFrame<Row> | null>(null);
  const [scroller] = useState(
    () =>
      new ListScroller(
        rows,
        {
          render: setFrame,
          scrollTo: (top, isAnimated) => scrollTo(view.current, top, isAnimated),
          onPosition: (position) => latest.current.onPosition?.(position),
          onRiderScroll: (isScrolling) => latest.current.onRiderScroll?.(isScrolling),
        },
        props.initialRowKey,
      ),
  );
  useImperativeHandle(
    ref,
    () => ({
      jumpTo: (key, { isAnimated = false } = {}) => scroller.jumpTo(key, isAnimated && !prefersReducedMotion),
      scrollToOffset: (offset) => scroller.scrollToOffset(offset),
    }),
    [scroller],
  );

  useLayoutEffect(() => {
    const stop = followScroll(view.current, {
      onScroll: (top) => scroller.scrolled(top),
      onScrollEnd: () => scroller.scrollEnded(),
      onInput: () => scroller.touched(),
      onResize: (height) => scroller.setHeight(height),
    });
    return () => {
      stop();
      scroller.dispose();
    };
  }, [scroller]);
  useEffect(() => tabThroughRows(view.current, column.current, scroller.follow), [scroller]);
  useLayoutEffect(() => scroller.setRows(rows), [scroller, rows]);
  useLayoutEffect(() => void (frame && scroller.rendered(frame)), [scroller, frame]);
  useEffect(() => {
    const request = requestAnimationFrame(() => scroller.renderMore());
    return () => cancelAnimationFrame(request);
  }, [scroller, frame]);

  const skip = useCallback(() => end.current?.focus(), []);
  return (
    <View style={styles.list}>
      {onRefresh && <PullToRefresh list={view} isRefreshing={isRefreshing} onRefresh={onRefresh} />}
      <ScrollView
        ref={view}
        {...(label && { role: 'region', 'aria-label': label, tabIndex: 0 })}
        testID={testID}
        style={styles.scroller}
        contentContainerStyle={styles.content}
      >
        <SkipList onPress={skip} />
        <View ref={column} style={[columnStyle, { height: frame?.layout.height }]}>
          {frame?.layout.rows.slice(frame.from, frame.to).map((row, index) => (
            <PlacedRow key={row.key} row={row} top={frame.layout.topAt(frame.from + index)} renderRow={renderRow} />
          ))}
        </View>
        {children}
      </ScrollView>
      <View ref={end} tabIndex={-1} style={styles.end} />
    </View>
  );
}

interface PlacedRowProps<Row> {
  readonly row: Row;
  readonly top: number;
  readonly renderRow: (row: Row) => ReactNode;
}

function RowAt<Row extends ListRow>({ row, top, renderRow }: PlacedRowProps<Row>) {
  return <View style={[styles.row, { top, height: row.height }]}>{renderRow(row)}</View>;
}

// `memo` forgets that a component is generic.
const PlacedRow = memo(RowAt) as typeof RowAt;

const styles = StyleSheet.create({
  list: { flex: 1, overflow: 'hidden' },
  // The list keeps its place itself. The browser's anchoring would move it a second time.
  scroller: { overflowAnchor: 'none', overscrollBehaviorY: 'contain', outlineOffset: -2, userSelect: 'none' },
  content: { flexGrow: 1 },
  end: { outlineWidth: 0 },
  // Without `contentVisibility`, which would let the browser skip spare rows but lay out the page twice in most frames.
  row: { position: 'absolute', left: 0, right: 0, contain: 'strict' },
});
