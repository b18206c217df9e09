import { moveBetweenChoices } from '@platform/focus/choices';
import { View, type ViewProps } from 'react-native';

/** Holds choices that exclude each other. The arrow keys lead from one to the next, as a screen reader promises. */
export function RadioGroup({ columns, ...rest }: ViewProps & { readonly columns?: number }) {
  return <View role="radiogroup" onKeyDown={(event) => moveBetweenChoices(event, columns)} {...rest} />;
}
