/*
 * Adapts the kit's button and picker to a panel's footer. Buttons get the small size and a test id
 * made from their text or icon, while the picker's drawn field lies inert beside a touch target.
 */
import { View } from 'react-native';
import Button, { type ButtonProps } from '../../buttons/Button';
import { TouchTarget } from '../../buttons/TouchTarget';
import { BasicPicker, type BasicPickerProps } from '../../picker/BasicPicker';
import { testIdParser } from './labelParsers';

export function SidePanelFooterButton(props: ButtonProps) {
  const name = props.text || props.icon;
  // The text "Save" gives "saveFooterButton". The id is set after the spread below, so it replaces
  // a `testID` in the props.
  const testID = `${name ? testIdParser(name) : 'sidePanel'}FooterButton`;
  return <Button {...props} size="small" testID={testID} />;
}

export function SidePanelFooterIconButton(props: ButtonProps) {
  return <Button {...props} size="small" isSquare testID={`${props.icon ?? ''}FooterButton`} />;
}

/** Its `inputRenderer` draws a footer button, which leaves the press to the picker. */
export function SidePanelFooterPickerButton({ inputRenderer, ...rest }: BasicPickerProps) {
  return (
    <BasicPicker
      {...rest}
      inputRenderer={(field) => (
        <>
          <TouchTarget />
          <View inert>{inputRenderer?.(field)}</View>
        </>
      )}
    />
  );
}
