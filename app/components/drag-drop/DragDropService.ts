import { makeAutoObservable } from 'mobx';

export interface Position {
  readonly x: number;
  readonly y: number;
}

/** A rectangle on the page. */
export interface Layout {
  readonly pageX: number;
  readonly pageY: number;
  readonly width: number;
  readonly height: number;
}

/** Where the finger and the dragged item are during a drag. */
export class DragDropService {
  static readonly singleton = true;

  dragCoordinates: Position | null = null;
  dragDimensions: Layout | null = null;
  isDropped = true;

  constructor() {
    makeAutoObservable(this, { isDraggedOver: false, isDragParent: false });
  }

  setDragCoordinates(position: Position): void {
    this.dragCoordinates = position;
  }

  clearDragCoordinates(): void {
    this.dragCoordinates = null;
  }

  setDragDimensions(dimensions: Layout): void {
    this.dragDimensions = dimensions;
  }

  setDrop(isDropped: boolean): void {
    this.isDropped = isDropped;
    if (!isDropped) this.clearDragCoordinates();
  }

  /** Whether the finger is inside the layout, its edges included. */
  isDraggedOver(layout: Layout): boolean {
    if (!this.dragCoordinates) return false;
    const { x, y } = this.dragCoordinates;
    return contains(layout, { pageX: x, pageY: y, width: 0, height: 0 });
  }

  /** Whether the whole dragged item is inside the layout, its edges included. */
  isDragParent(layout: Layout): boolean {
    return !!this.dragDimensions && contains(layout, this.dragDimensions);
  }
}

function contains(outer: Layout, inner: Layout): boolean {
  return (
    outer.pageX <= inner.pageX &&
    inner.pageX + inner.width <= outer.pageX + outer.width &&
    outer.pageY <= inner.pageY &&
    inner.pageY + inner.height <= outer.pageY + outer.height
  );
}
