/*
 * Ties one field to the surrounding scrolling form: it registers the field's view there after
 * mounting, and takes from the shared form state the error that is due now, if there is one.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { FormErrorMessage } from '../feedback/FormErrorMessage';
import { InvalidField } from '../inputs/TextField';
import { visibleError } from './FormState';
import { useScrollingFormContext } from './ScrollingForm';

export interface ScrollingFormItemProps {
  /** The name of the form's value. */
  readonly id: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/** Wraps a field and shows its error. */
export function ScrollingFormItem({ id, style, children }: ScrollingFormItemProps) {
  const { addFormItemRef, formState } = useScrollingFormContext();
  const view = useRef<View>(null);
  // The effect event reads `id` without making it a dependency, so registration happens once per
  // mount. The id must therefore stay the same for as long as the item is mounted.
  const register = useEffectEvent(() => addFormItemRef(id, view));
  useEffect(() => register(), []);
  const error = visibleError(formState, id);
  return (
    <View ref={view} style={style}>
      <InvalidField value={!!error}>{children}</InvalidField>
      {error && <FormErrorMessage text={error} testID={`${id}Error`} />}
    </View>
  );
}
