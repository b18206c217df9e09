import { followDrag } from '@platform/touch/followDrag';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDragArea } from './DragDropProvider';
import { useZoneId } from './Droppable';

export interface DraggableProps {
  readonly id: string;
  readonly children: (state: { readonly isDragging: boolean }) => ReactNode;
}

export const Draggable = observer(function Draggable({ id, children }: DraggableProps) {
  const area = useDragArea();
  const zoneId = useZoneId();
  const item = useRef<View>(null);

  useEffect(() => {
    const view = item.current!;
    const stop = followDrag(view, {
      onStart: () => area.start({ droppableId: zoneId, draggableId: id }, view),
      onMove: (finger, offset) => area.moveTo(finger, offset),
      onEnd: (isDropped) => (isDropped ? area.drop() : area.cancel()),
    });
    return () => {
      stop();
      if (area.source?.draggableId === id) area.cancel();
    };
  }, [area, id, zoneId]);

  const isDragging = area.source?.draggableId === id;
  const { x, y } = area.offset;
  return (
    <View ref={item} style={isDragging && [styles.dragged, { transform: [{ translateX: x }, { translateY: y }] }]}>
      {children({ isDragging })}
    </View>
  );
});

const styles = StyleSheet.create({
  dragged: { zIndex: 1 },
});
