import { moveBetweenChoices } from '@platform/focus/choices';
import { View, type ViewProps } from 'react-native';

export interface RadioGroupProps extends ViewProps {
  readonly columns?: number;
  /** For choices that only take effect with a button beside them. Elsewhere, a choice may lead on at once. */
  readonly choosesByArrow?: boolean;
}

/** Holds choices that exclude each other. The arrow keys lead from one to the next, as a screen reader promises. */
export function RadioGroup({ columns, choosesByArrow, ...rest }: RadioGroupProps) {
  return <View role="radiogroup" onKeyDown={(event) => moveBetweenChoices(event, columns, choosesByArrow)} {...rest} />;
}
