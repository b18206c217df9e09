import { type ListRow, type RowKey, RowLayout, type RowRange } from './RowLayout';

/** Rows stay rendered for this many screens above and below the visible ones. */
const SPARE_SCREENS = 1;
/** One frame renders at most this many rows that are out of sight. */
const ROWS_PER_FRAME = 3;

/** What the list renders. */
export interface ListFrame<Row extends ListRow> extends RowRange {
  readonly layout: RowLayout<Row>;
}

export interface ListPosition<Row> {
  readonly visibleRows: readonly Row[];
  /** The distances from the visible part to the two ends of the list. */
  readonly toStart: number;
  readonly toEnd: number;
  /** True while the rider scrolls; false when a jump or a change of rows led here. */
  readonly isByRider: boolean;
}

export interface ListHost<Row extends ListRow> {
  /** The host calls `rendered` once the frame is in the page, before it is painted. */
  render(frame: ListFrame<Row>): void;
  scrollTo(top: number, isAnimated: boolean): void;
  onPosition(position: ListPosition<Row>): void;
  onRiderScroll(isScrolling: boolean): void;
}

/** Keeps a long list's place while its rows change, and chooses the rows to render. It knows nothing of views. */
export class ListScroller<Row extends ListRow> {
  frame: ListFrame<Row>;

  private top = 0;
  private height = 0;
  /** The row of the last jump. It stays the target, even before it exists, until the rider scrolls. */
  private target: RowKey | null;
  private isGliding = false;
  private isRiderScrolling = false;
  /** The view cannot scroll to `top` until the latest frame has given it its new length. */
  private isViewBehind = false;
  /** An animated jump has begun, or rows have moved during it: the next frame scrolls to where its row now lies. */
  private isAimOutdated = false;
  private hasUnreportedMove = false;

  constructor(
    rows: readonly Row[],
    private readonly host: ListHost<Row>,
    firstTarget: RowKey | null = null,
  ) {
    this.frame = { layout: new RowLayout(rows), from: 0, to: 0 };
    this.target = firstTarget;
  }

  setRows(rows: readonly Row[]): void {
    const before = this.frame;
    if (rows === before.layout.rows) return;
    const layout = new RowLayout(rows);
    const shift = this.shiftInto(layout);
    const { from, to } = before;
    this.frame = { layout, ...layout.between(before.layout.topAt(from) + shift, before.layout.topAt(to) + shift) };
    this.moveTo(this.top + shift);
  }

  setHeight(height: number): void {
    this.height = height;
    this.moveTo(this.top);
  }

  jumpTo(key: RowKey, isAnimated = false): void {
    this.target = key;
    this.setRiderScrolling(false);
    const { targetTop } = this;
    // The browser would carry the rest of an earlier glide on past the row of an immediate jump.
    this.isGliding = (isAnimated || this.isGliding) && targetTop !== undefined && !isNear(targetTop, this.top);
    this.moveTo(this.top);
  }

  scrollToOffset(offset: number): void {
    this.target = null;
    this.setRiderScrolling(false);
    // An immediate scroll would not end an earlier glide.
    if (this.isGliding) this.host.scrollTo(offset, true);
    else this.moveTo(offset);
  }

  /** A movement is the rider's unless it is a glide of ours, or ends where we have just put the view. */
  scrolled(top: number): void {
    if (this.isViewBehind || isNear(top, this.top)) return;
    this.top = top;
    if (!this.isGliding) {
      this.target = null;
      this.setRiderScrolling(true);
    }
    this.renderMore();
    this.reportPosition();
  }

  /** The end of an earlier jump may be reported during a glide, so a glide ends only at its target. */
  scrollEnded(): void {
    if (isNear(this.targetTop ?? this.top, this.top)) this.isGliding = false;
    this.setRiderScrolling(false);
  }

  /** A touch by the rider interrupts an animated jump. */
  touched(): void {
    if (this.isGliding) this.target = null;
    this.isGliding = false;
  }

  rendered(frame: ListFrame<Row>): void {
    if (frame !== this.frame || this.height === 0) return;
    if (this.isViewBehind) {
      this.isViewBehind = false;
      this.host.scrollTo(this.top, false);
    }
    if (this.isAimOutdated && this.isGliding) this.host.scrollTo(this.targetTop ?? this.top, true);
    this.isAimOutdated = false;
    if (this.hasUnreportedMove) this.reportPosition();
  }

  /**
   * Renders the visible rows at once and a few of those around them. The host calls it until nothing changes. Rows that
   * are too far away go when others come, because each rendering costs a slow phone a good part of a frame.
   */
  renderMore(isForced = false): void {
    const { layout, from, to } = this.frame;
    const spare = SPARE_SCREENS * this.height;
    const visible = this.visible;
    const wanted = layout.between(this.top - spare, this.top + this.height + spare);
    const touches = from <= visible.to && to >= visible.from;
    const kept = {
      from: touches ? Math.max(wanted.from, Math.min(from, visible.from)) : visible.from,
      to: touches ? Math.min(wanted.to, Math.max(to, visible.to)) : visible.to,
    };
    const below = Math.min(ROWS_PER_FRAME, wanted.to - kept.to);
    const above = Math.min(ROWS_PER_FRAME - below, kept.from - wanted.from);
    const next = { layout, from: kept.from - above, to: kept.to + below };
    if (isForced || next.from < from || next.to > to) this.host.render((this.frame = next));
  }

  /** Returns a function that finds the row of this place again after rows have grown, come or gone. */
  readonly follow = (top: number): (() => number) => {
    const { layout } = this.frame;
    const row = layout.rows[layout.between(top, top + 1).from];
    return () => (row && this.frame.layout.topOf(row.key)) ?? 0;
  };

  dispose(): void {
    this.setRiderScrolling(false);
  }

  private get visible(): RowRange {
    return this.frame.layout.between(this.top, this.top + this.height);
  }

  private get targetTop(): number | undefined {
    const top = this.target === null ? undefined : this.frame.layout.topOf(this.target);
    return top === undefined ? top : this.reachable(top);
  }

  private reachable(top: number): number {
    return Math.max(0, Math.min(top, this.frame.layout.height - this.height));
  }

  /** How far the first visible row that is still there has moved. */
  private shiftInto(next: RowLayout<Row>): number {
    const { layout } = this.frame;
    const { from, to } = this.visible;
    for (let index = from; index < to; index++) {
      const top = next.topOf(layout.rows[index]!.key);
      if (top !== undefined) return top - layout.topAt(index);
    }
    return 0;
  }

  private moveTo(place: number): void {
    const top = (this.isGliding ? undefined : this.targetTop) ?? this.reachable(place);
    // The view is left alone when rows are only added below: setting its position would disturb a fling or end a glide.
    this.isViewBehind ||= top !== this.top || (this.target !== null && !this.isGliding);
    this.isAimOutdated = this.isGliding;
    this.hasUnreportedMove = true;
    this.top = top;
    this.renderMore(true);
  }

  private reportPosition(): void {
    const { layout } = this.frame;
    const { from, to } = this.visible;
    this.hasUnreportedMove = false;
    this.host.onPosition({
      visibleRows: layout.rows.slice(from, to),
      toStart: this.top,
      toEnd: Math.max(0, layout.height - this.top - this.height),
      isByRider: this.isRiderScrolling,
    });
  }

  private setRiderScrolling(isScrolling: boolean): void {
    if (isScrolling === this.isRiderScrolling) return;
    this.isRiderScrolling = isScrolling;
    this.host.onRiderScroll(isScrolling);
  }
}

/** The browser rounds scroll positions to the screen's pixels. */
const isNear = (one: number, other: number) => Math.abs(one - other) < 1;
