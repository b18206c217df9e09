import { makeAutoObservable } from 'mobx';
import type { DragDropService, Layout, Position } from './DragDropService';

export interface DragSource {
  readonly droppableId: string;
  readonly draggableId: string;
}

export interface DragResult {
  readonly source: DragSource;
  /** The source's own zone when the item was let go outside all zones, or when the drag was cut off. */
  readonly target: { readonly droppableId: string };
}

/**
 * A view. Its `measure` is not used, because it answers late and ignores the transform by which a panel has slid in.
 */
export interface Measurable {
  getBoundingClientRect(): { readonly x: number; readonly y: number; readonly width: number; readonly height: number };
}

const STILL: Position = { x: 0, y: 0 };

/** One drag at a time between the zones of an area. */
export class DragArea {
  source: DragSource | null = null;
  /** How far the item was moved from its place. */
  offset = STILL;
  hoveredId: string | null = null;
  /** The item that was last put down by keyboard. It is mounted anew in its zone, and takes the focus back there. */
  focusedId: string | null = null;
  private readonly zones = new Map<string, Measurable>();
  private readonly layouts = new Map<string, Layout>();

  constructor(
    private readonly service: DragDropService,
    private readonly onStart: () => void,
    private readonly onEnd: (result: DragResult) => void,
  ) {
    makeAutoObservable(this, { focusedId: false }, { deep: false });
  }

  addZone(id: string, zone: Measurable): () => void {
    this.zones.set(id, zone);
    return () => this.zones.delete(id);
  }

  start(source: DragSource, item: Measurable): void {
    this.cancel();
    this.source = source;
    this.focusedId = null;
    this.service.setDrop(false);
    this.service.setDragDimensions(layoutOf(item));
    this.layouts.clear();
    for (const [id, zone] of this.zones) this.layouts.set(id, layoutOf(zone));
    this.onStart();
  }

  moveTo(finger: Position, offset: Position): void {
    if (!this.source) return;
    this.offset = offset;
    this.service.setDragCoordinates(finger);
    const hovered = [...this.layouts].find(([, layout]) => this.service.isDraggedOver(layout));
    this.hoveredId = hovered?.[0] ?? null;
  }

  /** Moves the item down (1) or up (-1) by one zone, as far as there are zones. */
  step(direction: 1 | -1): void {
    if (!this.source) return;
    const ids = [...this.zones.keys()];
    const id = ids[ids.indexOf(this.hoveredId ?? this.source.droppableId) + direction];
    const item = this.service.dragDimensions;
    const to = id === undefined ? undefined : this.layouts.get(id);
    if (id === undefined || !item || !to) return;
    this.hoveredId = id;
    this.offset = { x: 0, y: to.pageY - item.pageY };
  }

  drop(): void {
    this.end(this.hoveredId);
  }

  /** The item goes back to its place. */
  cancel(): void {
    this.end(null);
  }

  private end(targetId: string | null): void {
    const { source } = this;
    if (!source) return;
    this.source = null;
    this.offset = STILL;
    this.hoveredId = null;
    this.service.clearDragCoordinates();
    this.service.setDrop(true);
    this.onEnd({ source, target: { droppableId: targetId ?? source.droppableId } });
  }
}

function layoutOf(view: Measurable): Layout {
  const { x, y, width, height } = view.getBoundingClientRect();
  return { pageX: x, pageY: y, width, height };
}
