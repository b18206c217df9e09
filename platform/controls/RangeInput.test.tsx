// @vitest-environment document
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it } from 'vitest';
import { RangeInput } from './RangeInput';

// Without this, sliders of earlier cases would stay in the document and the lookup by role would
// find more than one.
afterEach(cleanup);

/** A slider at 5. The log tells what its owner hears. */
function Slider({ log }: { readonly log: (string | number)[] }) {
  const [value, setValue] = useState(5);
  // Feeding the value back matters, because on release the slider compares its result with the
  // value it was last given.
  const change = (next: number) => {
    log.push(next);
    setValue(next);
  };
  return (
    <RangeInput
      label="Volume"
      value={value}
      minimumValue={0}
      maximumValue={30}
      step={1}
      colors={{ filled: 'red', track: 'grey', thumb: 'white' }}
      onValueChange={change}
      onSlidingStart={() => log.push('start')}
      onSlidingComplete={(final) => log.push(`end ${final}`)}
    />
  );
}

/** A number is a value to which the browser moves the slider. */
it.each([
  ['a finger that scrolls the page', 'touch', ['down', 20, 'cancel'], []],
  ['a tap', 'touch', ['down', 20, 'up'], ['start', 20, 'end 20']],
  ['a tap that trembles', 'touch', ['down', 20, 'move 1 9', 'up 1 9'], ['start', 20, 'end 20']],
  ['a finger that slides back', 'touch', ['down', 20, 'move 1 40', 'up 1 40'], []],
  ['a flick of the thumb that is over at once', 'touch', ['down', 'move 1 40', 20, 'up 1 40'], ['start', 20, 'end 20']],
  ['a drag', 'touch', ['down', 20, 21, 'up'], ['start', 21, 'end 21']],
  ['a drag that the system cancels', 'touch', ['down', 20, 21, 'cancel'], ['start', 21, 5, 'end 5']],
  [
    'a drag while a second finger taps',
    'touch',
    ['down', 20, 21, 'down 2', 'up 2', 22, 'up'],
    ['start', 21, 22, 'end 22'],
  ],
  ['a mouse', 'mouse', ['down', 20, 'up'], ['start', 20, 'end 20']],
  ['a pen that acts as a mouse and leaves it', 'mouse', ['down', 20, 'out', 6], ['start', 20, 'end 20', 6]],
  ['a key after a finger has scrolled', 'touch', ['down', 'cancel', 6], [6]],
] as const)('a slider follows %s', (_, device, acts, heard) => {
  const log: (string | number)[] = [];
  render(<Slider log={log} />);
  const slider = screen.getByRole<HTMLInputElement>('slider');
  for (const act of acts) {
    if (typeof act === 'number') fireEvent.change(slider, { target: { value: act } });
    else {
      // An act reads as name, pointer and horizontal position: "move 1 40" moves pointer 1 to 40,
      // beyond the slop of 15, while "move 1 9" stays within it. A bare "down" is pointer 1 at 0.
      const [name, pointerId = '1', clientX = 0] = act.split(' ');
      fireEvent(
        slider,
        Object.assign(new MouseEvent(`pointer${name}`, { bubbles: true, clientX: Number(clientX) }), {
          pointerId,
        }),
      );
      // The mouse event right after the pointer event is what tells a mouse from a finger, so its
      // first value is passed on at once instead of being held back.
      if (name === 'down' && device === 'mouse') fireEvent.mouseDown(slider);
    }
  }
  // In the cancelled drag, 20 is held back, 21 starts the slide, and the cancel restores 5 before
  // the end is reported.
  expect(log).toEqual(heard);
  // A value that was held back and never reported must not stay visible either, so with no number
  // in the log the slider shows 5 again.
  expect(slider.valueAsNumber).toBe(log.findLast((entry) => typeof entry === 'number') ?? 5);
});
