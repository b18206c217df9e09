import { moveBetweenChoices } from '@platform/focus/choices';
import { View, type ViewProps } from 'react-native';

/** Holds choices that exclude each other. The arrow keys lead from one to the next, as a screen reader promises. */
export function RadioGroup(props: ViewProps) {
  return <View role="radiogroup" onKeyDown={moveBetweenChoices} {...props} />;
}
