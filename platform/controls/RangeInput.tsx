import { type ChangeEvent, type CSSProperties, type PointerEvent, useRef } from 'react';
import './controls.css';

export interface RangeInputProps {
  readonly label: string;
  readonly value: number;
  readonly minimumValue: number;
  readonly maximumValue: number;
  readonly step: number;
  readonly disabled?: boolean;
  /** What a screen reader says in place of the bare number. */
  readonly valueText?: string;
  readonly colors: { readonly filled: string; readonly track: string; readonly thumb: string };
  readonly onValueChange: (value: number) => void;
  /** These two frame the values of a press or drag. The keyboard changes the value without them. */
  readonly onSlidingStart?: () => void;
  readonly onSlidingComplete?: (value: number) => void;
}

/** The browser's own slider, which works by finger, mouse, keyboard and screen reader. */
export function RangeInput(props: RangeInputProps) {
  const { value, minimumValue, maximumValue, colors } = props;
  const handlers = usePresses(props);
  const share = (100 * (value - minimumValue)) / (maximumValue - minimumValue);
  const style = {
    '--thumb': colors.thumb,
    '--filled': colors.filled,
    '--track': colors.track,
    '--share': `${share}%`,
  } as CSSProperties;
  return (
    <input
      type="range"
      className="range-input"
      style={style}
      aria-label={props.label}
      aria-valuetext={props.valueText}
      min={minimumValue}
      max={maximumValue}
      step={props.step}
      disabled={props.disabled}
      value={value}
      {...handlers}
    />
  );
}

/** A finger never holds quite still. It slides once it has moved this many pixels to the side. */
const TOUCH_SLOP = 15;

/** What a finger or mouse button has done since it went down on the slider. */
interface Press {
  readonly pointerId: number;
  readonly valueBefore: number;
  readonly x: number;
  /** Until a finger slides, it may still go on to scroll the page. A mouse never does. */
  mayScroll: boolean;
  latest: number | null;
  isSliding: boolean;
}

/**
 * The browser moves the slider as soon as a finger touches it, also when the finger then scrolls the page. So the first
 * value of a touch counts only once the finger slides or lifts.
 */
function usePresses({ value, onValueChange, onSlidingStart, onSlidingComplete }: RangeInputProps) {
  const press = useRef<Press | null>(null);
  const slideTo = (next: number) => {
    if (press.current?.isSliding === false) {
      press.current.isSliding = true;
      onSlidingStart?.();
    }
    onValueChange(next);
  };
  const end = (result: number | null | undefined) => {
    if (typeof result === 'number') {
      if (result !== value) slideTo(result);
      onSlidingComplete?.(result);
    }
    press.current = null;
  };
  const release = ({ pointerId }: PointerEvent) => {
    if (press.current?.pointerId !== pointerId) return;
    const { latest, mayScroll, isSliding } = press.current;
    // A finger that slid without a further change is back where the slider was.
    end(mayScroll || isSliding ? latest : null);
  };
  return {
    onPointerDown: ({ pointerId, button, clientX }: PointerEvent) => {
      // A second finger changes nothing about the drag of the first.
      if (button !== 0 || press.current?.isSliding) return;
      press.current = {
        pointerId,
        valueBefore: value,
        x: clientX,
        mayScroll: true,
        latest: null,
        isSliding: false,
      };
    },
    // A mouse sends this at once, and so does a pen that acts as one. After a touch, it comes when the finger has lifted.
    onMouseDown: () => {
      if (press.current) press.current.mayScroll = false;
    },
    onChange: ({ currentTarget: { valueAsNumber } }: ChangeEvent<HTMLInputElement>) => {
      const { current } = press;
      const isFirstTouch = current?.latest === null && current.mayScroll;
      if (current) current.latest = valueAsNumber;
      if (!isFirstTouch) slideTo(valueAsNumber);
    },
    onPointerMove: ({ pointerId, clientX }: PointerEvent) => {
      const { current } = press;
      if (current?.pointerId === pointerId && Math.abs(clientX - current.x) > TOUCH_SLOP) current.mayScroll = false;
    },
    onPointerUp: release,
    // Outside of the slider, the browser follows a mouse, but not such a pen.
    onPointerLeave: release,
    onPointerCancel: ({ pointerId }: PointerEvent) => {
      if (press.current?.pointerId === pointerId) end(press.current.isSliding ? press.current.valueBefore : null);
    },
  };
}
