import { useCallback, useState } from 'react';
import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';

const nullRect: LayoutRectangle = { x: 0, y: 0, width: 0, height: 0 };

export const equalsRect = (a: LayoutRectangle, b: LayoutRectangle): boolean =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

/** True until the view was measured: nothing that needs its size can be drawn yet. */
export const isNullRect = (rect: LayoutRectangle): boolean => equalsRect(rect, nullRect);

/** The rectangle of a view's last layout, and the layout handler to give to that view. */
export function useLayout(initial = nullRect) {
  const [rect, setRect] = useState(initial);
  const onLayout = useCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { x, y, width, height } = layout;
    // A layout that changes nothing redraws nothing.
    setRect((last) => (equalsRect(last, layout) ? last : { x, y, width, height }));
  }, []);
  return [rect, onLayout, isNullRect] as const;
}
