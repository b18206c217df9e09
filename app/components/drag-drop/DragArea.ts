import { makeAutoObservable, observableRef } from 'mobx';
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

export interface Measurable {
  measure(callback: (x: number, y: number, width: number, height: number, pageX: number, pageY: number) => void): void;
}

const STILL: Position = { x: 0, y: 0 };

/** One drag at a time between the zones of an area. */
export class DragArea {
  source: DragSource | null = null;
  /** How far the item was moved from its place. */
  offset = STILL;
  hoveredId: string | null = null;
  private readonly zones = new Map<string, Measurable>();
  private readonly layouts = new Map<string, Layout>();

  constructor(
    private readonly service: DragDropService,
    private readonly onStart: () => void,
    private readonly onEnd: (result: DragResult) => void,
  ) {
    makeAutoObservable<this, 'service' | 'onStart' | 'onEnd' | 'zones' | 'layouts'>(this, {
      source: observableRef,
      offset: observableRef,
      service: false,
      onStart: false,
      onEnd: false,
      zones: false,
      layouts: false,
    });
  }

  addZone(id: string, zone: Measurable): () => void {
    this.zones.set(id, zone);
    return () => this.zones.delete(id);
  }

  start(source: DragSource, item: Measurable): void {
    this.source = source;
    this.service.setDrop(false);
    measure(item, (layout) => this.service.setDragDimensions(layout));
    this.layouts.clear();
    for (const [id, zone] of this.zones) measure(zone, (layout) => this.layouts.set(id, layout));
    this.onStart();
  }

  moveTo(finger: Position, offset: Position): void {
    if (!this.source) return;
    this.offset = offset;
    this.service.setDragCoordinates(finger);
    const hovered = [...this.layouts].find(([, layout]) => this.service.isDraggedOver(layout));
    this.hoveredId = hovered?.[0] ?? null;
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

function measure(view: Measurable, receive: (layout: Layout) => void): void {
  view.measure((_x, _y, width, height, pageX, pageY) => receive({ pageX, pageY, width, height }));
}
