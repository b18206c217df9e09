import { enterScreen, focusedElement, returnLostFocus } from '@platform/focus/layerFocus';
import { setPageTitle } from '@platform/page/page';
import { ignoreSecondPress } from '@platform/touch/secondPress';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

export interface ScreenStartProps {
  /** The keys of the routes that lie on each other, the shown one last. */
  readonly stack: readonly string[];
  readonly title: string | undefined;
}

/**
 * An invisible element before the content of every screen. On a new screen, the keyboard and the screen reader begin
 * here. On a screen to which the rider comes back, they go to the element that had the focus.
 */
export function ScreenStart({ stack, title }: ScreenStartProps) {
  const start = useRef<View>(null);
  const [focus] = useState(() => new FocusedElements());
  const shown = stack.at(-1)!;
  focus.follow(stack);
  useEffect(returnLostFocus, []);
  useEffect(() => setPageTitle(title), [title]);
  useLayoutEffect(() => {
    ignoreSecondPress();
    // The screen beneath can take the focus only once it shows again.
    const timer = setTimeout(() => enterScreen(start.current, focus.leftOn(shown)));
    return () => clearTimeout(timer);
  }, [focus, shown]);
  return <View ref={start} tabIndex={-1} role="group" aria-label={title} style={styles.start} />;
}

/** Remembers what had the focus on the screens beneath. */
class FocusedElements {
  private shown: string | undefined;
  private readonly focused = new Map<string, unknown>();

  /** Called while the new screen renders, as long as the old one still has the focus. */
  follow(stack: readonly string[]): void {
    const next = stack.at(-1);
    if (next === this.shown) return;
    if (this.shown !== undefined) this.focused.set(this.shown, focusedElement());
    for (const key of this.focused.keys()) if (!stack.includes(key)) this.focused.delete(key);
    this.shown = next;
  }

  leftOn(key: string): unknown {
    return this.focused.get(key);
  }
}

const styles = StyleSheet.create({ start: { position: 'absolute', outlineWidth: 0 } });
