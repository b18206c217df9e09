import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { titleIdOf } from './layerIdentity';
import { type LayerLevel, layerStack } from './layerStack';
import { LayerTitleId } from './LayerTitle';
import { useLayer } from './useLayer';

export interface LayerProps extends ViewProps {
  readonly level: LayerLevel;
  /** The accessible name where the layer shows no title. */
  readonly label: string;
  /** False while it moves away. */
  readonly isOpen?: boolean;
  /** What the layer shows. When it changes, the focus goes there. */
  readonly content: object;
}

/**
 * Covers the screen until it has moved away. While another layer lies over this one, presses, keys and the screen
 * reader do not reach it. `useLayer` tells how the focus moves.
 */
export const Layer = observer(function Layer({ level, label, isOpen = true, content, style, ...rest }: LayerProps) {
  const titleId = titleIdOf(content);
  const place = [styles.cover, { zIndex: level }, style];
  const view = useRef<View>(null);
  const [layer] = useState({ level });
  useLayer(view, isOpen, content);
  useLayoutEffect(() => (isOpen ? layerStack.add(layer) : undefined), [isOpen, layer]);
  return (
    <LayerTitleId value={titleId}>
      <View
        role="dialog"
        aria-modal
        aria-label={label}
        aria-labelledby={titleId}
        tabIndex={-1}
        {...rest}
        ref={view}
        inert={!isOpen || layerStack.isCovered(layer)}
        style={place}
      />
      {/* Presses go through an inert view. This one keeps them from the screen beneath while the layer moves away. */}
      {!isOpen && <View style={place} />}
    </LayerTitleId>
  );
});

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, outlineStyle: 'none' } as object,
});
