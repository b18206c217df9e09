import { observer } from 'mobx-react-lite';
import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDragArea } from './DragDropProvider';

const ZoneContext = createContext<string | null>(null);

export interface DroppableProps {
  readonly id: string;
  readonly children: (state: { readonly isHoveredOver: boolean }) => ReactNode;
}

/** A zone that takes items, and holds those that are in it now. */
export const Droppable = observer(function Droppable({ id, children }: DroppableProps) {
  const area = useDragArea();
  const zone = useRef<View>(null);
  useEffect(() => area.addZone(id, zone.current!), [area, id]);
  return (
    <ZoneContext.Provider value={id}>
      <View ref={zone} style={area.source?.droppableId === id && styles.aboveOthers}>
        {children({ isHoveredOver: area.hoveredId === id })}
      </View>
    </ZoneContext.Provider>
  );
});

export function useZoneId(): string {
  const id = useContext(ZoneContext);
  if (id === null) throw new Error('A Draggable needs a Droppable around it');
  return id;
}

const styles = StyleSheet.create({
  // An item on its way must not slip under the zones that are drawn later.
  aboveOthers: { zIndex: 1 },
});
