/*
 * Connects an item to the drag area it shares with the zones. Pointer and keyboard both start,
 * move and end the drag there, and the area's offset comes back to shift the item on the screen.
 * The item does not change its zone itself: the area reports the result. After a keyboard move,
 * `focusedId` carries the focus to the item mounted in the new zone.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { followKeyboardDrag } from '@platform/focus/followKeyboardDrag';
import { followDrag } from '@platform/touch/followDrag';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { QueuedAnnouncer } from '../accessibility/QueuedAnnouncer';
import { useDragArea } from './DragDropProvider';
import { useZone } from './Droppable';

export interface DraggableProps {
  /**
   * Must be unique in the whole area, as the dragged and the focused item are recognised by it
   * alone.
   */
  readonly id: string;
  /** What the screen reader calls the item. */
  readonly label: string;
  readonly children: (state: { readonly isDragging: boolean }) => ReactNode;
}

/** An item that a finger, the mouse or the keyboard moves to another zone. */
export const Draggable = observer(function Draggable({ id, label, children }: DraggableProps) {
  const area = useDragArea();
  const zone = useZone();
  const announcer = useContainer(QueuedAnnouncer);
  const item = useRef<View>(null);

  // Depends on `zone` as an object. `Droppable` memoizes it; a new one on each render would run
  // the cleanup and cancel the drag.
  useLayoutEffect(() => {
    const view = item.current!;
    const start = () => area.start({ droppableId: zone.id, draggableId: id }, view);
    const end = (isDropped: boolean) => (isDropped ? area.drop() : area.cancel());
    const stopPointer = followDrag(view, {
      onStart: start,
      onMove: (finger, offset) => area.moveTo(finger, offset),
      onEnd: end,
    });
    const stopKeyboard = followKeyboardDrag(view, {
      onStart: () => {
        start();
        announcer.answer(tStr('Picked up. Move with the arrow keys, drop with Space, cancel with Escape.'));
      },
      onStep: (direction) => area.step(direction),
      onEnd: (isDropped) => {
        // Must be read before `end`, which clears `hoveredId`. It is null until the first step, so
        // picking up and dropping at once counts as put back.
        const isMoved = isDropped && (area.hoveredId ?? zone.id) !== zone.id;
        // Set before `end`, because the report may make the caller mount the item in its new zone.
        if (isMoved) area.focusedId = id;
        else announcer.answer(tStr({ id: 'Put back: {place}', values: { place: zone.label } }));
        end(isDropped);
      },
    });
    if (area.focusedId === id) {
      // Cleared at once, so that a later run of this effect does not take the focus again.
      area.focusedId = null;
      view.focus();
      announcer.answer(tStr({ id: 'Moved: {place}', values: { place: zone.label } }));
    }
    return () => {
      stopPointer();
      stopKeyboard();
      // An item that goes away in the middle of its drag would leave the area waiting. After a
      // normal end `source` is already null, and another item's drag is left alone.
      if (area.source?.draggableId === id) area.cancel();
    };
  }, [announcer, area, id, zone]);

  // The offset is read only while dragging, so a move renders this item again and not the others.
  const isDragging = area.source?.draggableId === id;
  return (
    <View
      ref={item}
      role="group"
      tabIndex={0}
      aria-label={tStr({ id: '{label}, press Space to move', values: { label } })}
      style={
        isDragging && [styles.dragged, { transform: [{ translateX: area.offset.x }, { translateY: area.offset.y }] }]
      }
    >
      {children({ isDragging })}
    </View>
  );
});

/**
 * Lifts the item above its neighbours in the zone; the zone itself is raised by `Droppable`.
 */
const styles = StyleSheet.create({
  dragged: { zIndex: 1 },
});
