// @vitest-environment document
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { Chart } from './Chart';
import { Cursor } from './Cursor';

// The drag case leaves its chart mounted, so it has to be removed before the next case looks up
// the same test ID.
afterEach(cleanup);

it.each(['can be dragged no longer', 'is gone'])(
  'a drag ends once the cursor %s, with the finger still down',
  (end) => {
    const heard: unknown[] = [];
    const chart = (isDraggable: boolean) => (
      <Chart time={{ from: 0, to: 60_000 }} ftp={200} width={60} height={40}>
        <Cursor
          currentTime={20_000}
          isDraggable={isDraggable}
          isContinuousDrag
          onDragStart={() => heard.push('start')}
          onCurrentTimeChange={(...change) => heard.push(change)}
          testID="cursor"
        />
      </Chart>
    );
    const { rerender, unmount } = render(chart(true));
    // The element gets a do-nothing method for pointer capture, so the press does not depend on
    // the test DOM having one.
    const surface = Object.assign(screen.getByTestId('cursor'), { setPointerCapture() {} });
    // Half of the 60 wide chart is half of its 60,000 ms, hence 30,000 below.
    fireEvent(surface, Object.assign(new MouseEvent('pointerdown', { clientX: 30 }), { pointerId: 1 }));
    if (end === 'is gone') unmount();
    else rerender(chart(false));
    // The closing report carries the unchanged currentTime of 20,000, because a drag that is cut
    // short has no place of release.
    expect(heard).toEqual(['start', [30_000, true], [20_000, false]]);
  },
);
