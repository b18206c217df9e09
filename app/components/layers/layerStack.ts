import { makeAutoObservable } from 'mobx';
import { MODAL_Z_INDEX } from '../theme/layoutConstants';

/** What is drawn over the screens, from the lowest to the highest. The values are z-indices. */
export enum LayerLevel {
  SidePanel = 0,
  BottomSheet = 1,
  Picker = 999,
  Modal = MODAL_Z_INDEX,
  /** A picker opened from a modal. */
  RaisedPicker = MODAL_Z_INDEX + 1,
  Overlay = 9999,
}

export interface OpenLayer {
  readonly level: LayerLevel;
}

/** The layers that are open. Only the top one takes presses and keys, and is there for the screen reader. */
class LayerStack {
  /** From the bottom. Of two at one level, the later lies on top. */
  private layers: readonly OpenLayer[] = [];

  constructor() {
    makeAutoObservable(this, {}, { deep: false });
  }

  /** Returns the function that takes the layer off again. */
  add(layer: OpenLayer): () => void {
    const above = this.layers.findIndex(({ level }) => level > layer.level);
    this.layers = this.layers.toSpliced(above < 0 ? this.layers.length : above, 0, layer);
    return () => this.remove(layer);
  }

  get top(): OpenLayer | undefined {
    return this.layers.at(-1);
  }

  isCovered(layer: OpenLayer): boolean {
    return this.top !== layer && this.layers.includes(layer);
  }

  private remove(layer: OpenLayer): void {
    this.layers = this.layers.filter((other) => other !== layer);
  }
}

export const layerStack = new LayerStack();
