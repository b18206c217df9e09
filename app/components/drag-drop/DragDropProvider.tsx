import { useContainer } from '@app/core/container/useContainer';
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { DragArea, type DragResult } from './DragArea';
import { DragDropService } from './DragDropService';

const DragAreaContext = createContext<DragArea | null>(null);

export interface DragDropProviderProps {
  /** The caller should lock the enclosing list's scrolling here. */
  readonly onDragStart: () => void;
  /** Called once for every drag, however it ends. */
  readonly onDragEnd: (result: DragResult) => void;
  readonly children: ReactNode;
}

/** An area in which `Draggable` items move between `Droppable` zones. */
export function DragDropProvider({ onDragStart, onDragEnd, children }: DragDropProviderProps) {
  const service = useContainer(DragDropService);
  const callbacks = useRef({ onDragStart, onDragEnd });
  useLayoutEffect(() => {
    callbacks.current = { onDragStart, onDragEnd };
  });
  const [area] = useState(
    () =>
      new DragArea(
        service,
        () => callbacks.current.onDragStart(),
        (result) => callbacks.current.onDragEnd(result),
      ),
  );
  return <DragAreaContext.Provider value={area}>{children}</DragAreaContext.Provider>;
}

export function useDragArea(): DragArea {
  const area = useContext(DragAreaContext);
  if (!area) throw new Error('Drop zones and their items need a DragDropProvider above them');
  return area;
}
