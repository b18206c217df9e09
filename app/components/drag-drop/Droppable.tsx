import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { createContext, type ReactNode, useContext, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { QueuedAnnouncer } from '../accessibility/QueuedAnnouncer';
import { useDragArea } from './DragDropProvider';

interface Zone {
  readonly id: string;
  readonly label: string;
}

const ZoneContext = createContext<Zone | null>(null);

export interface DroppableProps {
  readonly id: string;
  /** The screen reader says it when an item arrives over the zone. */
  readonly label: string;
  readonly children: (state: { readonly isHoveredOver: boolean }) => ReactNode;
}

/** A zone that takes items, and holds those that are in it now. */
export const Droppable = observer(function Droppable({ id, label, children }: DroppableProps) {
  const area = useDragArea();
  const zone = useRef<View>(null);
  useLayoutEffect(() => area.addZone(id, zone.current!), [area, id]);
  const announcer = useContainer(QueuedAnnouncer);
  const isHoveredOver = area.hoveredId === id;
  useEffect(() => {
    if (isHoveredOver) announcer.answer(label);
  }, [announcer, isHoveredOver, label]);
  const place = useMemo(() => ({ id, label }), [id, label]);
  return (
    <ZoneContext.Provider value={place}>
      <View ref={zone} role="group" aria-label={label} style={area.source?.droppableId === id && styles.aboveOthers}>
        {children({ isHoveredOver })}
      </View>
    </ZoneContext.Provider>
  );
});

export function useZone(): Zone {
  const zone = useContext(ZoneContext);
  if (!zone) throw new Error('A Draggable needs a Droppable around it');
  return zone;
}

const styles = StyleSheet.create({
  // An item on its way must not slip under the zones that are drawn later.
  aboveOthers: { zIndex: 1 },
});
