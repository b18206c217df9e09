/*
 * Tests the scroller without a browser, against a small model of a view that scrolls and glides.
 * `openList` wires the two together: the scroller asks for scrolling, the model records it, and
 * the helpers send back the events a real view would raise. Two neighbouring rows are 150 high
 * together, so a list that starts with an even key n has the even row k at (k - n) × 75.
 */
import { describe, expect, it } from 'vitest';
import { type ListPosition, ListScroller } from './ListScroller';
import type { ListRow, RowKey } from './RowLayout';

/** Even rows are 100 high, odd ones 50. */
const rowsFrom = (first: number, last: number): ListRow[] =>
  Array.from({ length: last - first + 1 }, (_, index) => ({
    key: first + index,
    height: (first + index) % 2 ? 50 : 100,
  }));

/**
 * A list in a view 300 high. As in the browser, our own scrolling raises the same events as the rider's, and a glide that
 * an immediate scroll has ended does not begin anew.
 */
function openList(rows: ListRow[], firstTarget?: RowKey) {
  // `glidingTo` is the target of a running glide, `endedGlide` that of one cut off by an immediate
  // scroll.
  const view = { top: 0, glidingTo: null as number | null, endedGlide: null as number | null };
  const scrollTo = (top: number, isAnimated: boolean) => {
    // An animated scroll only notes its target. The top stays where it is until a test moves it.
    if (!isAnimated) Object.assign(view, { top, glidingTo: null, endedGlide: view.glidingTo });
    else if (top !== view.endedGlide) view.glidingTo = top;
  };
  const riderScrolls: boolean[] = [];
  let renderings = 0;
  const positions: ListPosition<ListRow>[] = [];
  const scroller = new ListScroller(
    rows,
    {
      render: () => void renderings++,
      scrollTo,
      onPosition: (position) => positions.push(position),
      onRiderScroll: (isScrolling) => riderScrolls.push(isScrolling),
    },
    firstTarget,
  );
  const moveTo = (top: number) => scroller.scrolled((view.top = top));
  // Plays one update through: the act, the commit of the frame, then the scroll events if the top
  // has moved. An unmoved view raises none, as in a browser.
  const change = (act: () => void) => {
    const before = view.top;
    act();
    scroller.rendered(scroller.frame);
    if (view.top === before) return;
    moveTo(view.top);
    scroller.scrollEnded();
  };
  // The first target can be reached only once the height is known, so this goes through `change`
  // too.
  change(() => scroller.setHeight(300));
  return {
    scroller,
    view,
    riderScrolls,
    positions,
    // A function, because the bare number would stay at its value on return.
    countRenderings: () => renderings,
    moveTo,
    setRows: (next: ListRow[]) => change(() => scroller.setRows(next)),
    jumpTo: (key: RowKey, isAnimated = false) => change(() => scroller.jumpTo(key, isAnimated)),
    scrollToOffset: (offset: number) => change(() => scroller.scrollToOffset(offset)),
    /** How far below the view's top edge the row is. */
    placeOf: (key: RowKey) => scroller.frame.layout.topOf(key)! - view.top,
    rendered: () => scroller.frame.layout.rows.slice(scroller.frame.from, scroller.frame.to).map(({ key }) => key),
  };
}

describe('a long list', () => {
  it.each([
    ['come in above', rowsFrom(0, 199)],
    ['leave above', rowsFrom(104, 199)],
    ['grow above', rowsFrom(100, 199).map((row) => (row.key === 101 ? { ...row, height: 400 } : row))],
    ['leave with the first visible one', rowsFrom(111, 199)],
  ])('moves nothing on screen when rows %s', (_, rows) => {
    const list = openList(rowsFrom(100, 199));
    // At 770, row 112 lies 130 below the edge. When row 111 becomes the first, 112 starts at 50,
    // and keeping 130 would need a top of -80. That case therefore starts at 850, where 112 lies
    // 50 below.
    list.moveTo(rows[0]!.key === 111 ? 850 : 770);
    const place = list.placeOf(112);
    list.setRows(rows);
    // When 100 rows come in above, for example, the top must go from 770 to 8270, since they add
    // 50 × 150 = 7500.
    expect(list.placeOf(112)).toBe(place);
    expect(list.rendered()).toEqual(expect.arrayContaining([111, 112, 113, 114]));
  });

  it('renders the visible rows at once, and a screen on either side bit by bit', () => {
    const list = openList(rowsFrom(0, 9999));
    list.moveTo(150_000);
    // Row 2000 starts at 1000 × 150 = 150,000, right at the top edge. Rows 2000 to 2003 fill the
    // 300 in view, and the first rendering already reaches 2006.
    expect(list.rendered()).toEqual([2000, 2001, 2002, 2003, 2004, 2005, 2006]);
    for (let frame = 0; frame < 10; frame++) list.scroller.renderMore();
    // Row 1996 starts at 149,700 and row 2007 ends at 150,600, which is 300 beyond the view on
    // either side. Further calls add nothing.
    expect(list.rendered()).toEqual(rowsFrom(1996, 2007).map(({ key }) => key));
  });

  it('renders once for each row that comes near, and not again for the one that goes', () => {
    const list = openList(rowsFrom(0, 9999));
    list.moveTo(1500);
    for (let frame = 0; frame < 10; frame++) list.scroller.renderMore();
    const before = list.countRenderings();
    for (let top = 1510; top <= 3000; top += 10) list.moveTo(top);
    // The way from 1500 to 3000 is ten pairs, or 20 rows, though it takes 150 scroll events.
    expect(list.countRenderings() - before).toBe(20);
    expect(list.rendered().length).toBeLessThan(15);
  });

  it('finds a row again after others have come, grown and gone', () => {
    const { scroller, setRows } = openList(rowsFrom(100, 199));
    const place = scroller.follow(scroller.frame.layout.topOf(103)!);
    setRows(rowsFrom(90, 199).map((row) => (row.key === 105 ? { ...row, height: 400 } : row)));
    // Row 103 was at 250 and is now at 1000, because ten rows came in above it. Row 105 grew below
    // it and does not count.
    expect(place()).toBe(scroller.frame.layout.topOf(103));
    setRows(rowsFrom(104, 199));
    // Row 103 has left, and row 104 now starts the list at 0.
    expect(place()).toBe(0);
  });

  it('waits for the row of a jump, and holds it until the rider scrolls', () => {
    const list = openList([], 50);
    list.setRows(rowsFrom(40, 50));
    // The rows end at 850, so the top can go no further than 550, and row 50, at 750, stays 200
    // below the edge.
    expect(list.placeOf(50)).toBe(200);
    list.setRows(rowsFrom(0, 99));
    // With enough rows beneath it, the row reaches the edge without a second jump, because the
    // target is still held.
    expect(list.placeOf(50)).toBe(0);
    expect(list.riderScrolls).toEqual([]);

    // No jump asked for this move, so it counts as the rider's and lets go of the target. Row 50
    // then keeps its -30.
    list.moveTo(list.view.top + 30);
    list.setRows(rowsFrom(0, 120));
    expect(list.placeOf(50)).toBe(-30);
  });

  it('aims a glide anew when rows come in above', () => {
    const list = openList(rowsFrom(100, 199));
    list.jumpTo(150, true);
    list.moveTo(1000);
    list.setRows(rowsFrom(0, 199));
    // Row 150 has moved from 3750 to 11,250. Correcting the top ends the old glide, so a new one
    // must aim at the new place.
    list.moveTo(list.view.glidingTo!);
    list.scroller.scrollEnded();
    expect(list.placeOf(150)).toBe(0);
    expect(list.riderScrolls).toEqual([]);
    expect(list.positions.some(({ isByRider }) => isByRider)).toBe(false);
  });

  it.each([
    ['the same row', 150, true],
    ['a row too far away for a glide', 20, false],
  ])('glides on when a second jump leads to %s', (_, row, isAnimated) => {
    const list = openList(rowsFrom(0, 199));
    list.jumpTo(150, true);
    list.moveTo(1000);
    list.jumpTo(row, isAnimated);
    // For the same row, an immediate scroll would end the glide, and the model refuses to restart
    // it to that target. Row 20 is reached by a glide to 1500, although its jump asks for no
    // animation.
    expect(list.view.glidingTo).toBe(list.scroller.frame.layout.topOf(row));
  });

  it('leads to an offset at once, and out of a glide by another one', () => {
    const list = openList(rowsFrom(0, 199), 50);
    list.scrollToOffset(1010);
    expect(list.view.top).toBe(1010);
    list.jumpTo(150, true);
    list.moveTo(2000);
    list.scrollToOffset(1010);
    // While a glide runs, the offset becomes the target of a new glide, so the top has not yet
    // jumped there.
    expect(list.view.glidingTo).toBe(1010);
    expect(list.riderScrolls).toEqual([]);
  });

  it('gives way to a rider who takes over from a glide', () => {
    const list = openList(rowsFrom(0, 199));
    list.jumpTo(150, true);
    list.moveTo(1000);
    // The touch marks the scrolling that follows as the rider's, though the glide had not arrived.
    list.scroller.touched();
    list.moveTo(900);
    // 200 rows are 15,000 high, which leaves 15,000 - 900 - 300 = 13,800 below the view.
    expect(list.positions.at(-1)).toMatchObject({ isByRider: true, toStart: 900, toEnd: 13_800 });
    list.scroller.scrollEnded();
    list.setRows(rowsFrom(0, 299));
    // New rows must not revive the abandoned jump to row 150.
    expect(list.view.top).toBe(900);
    expect(list.riderScrolls).toEqual([true, false]);
  });
});
