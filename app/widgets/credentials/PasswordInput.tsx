/*
 * Presets the shared announcing field for passwords: hidden characters, no corrections, and its
 * own labels. The caller's props are spread last, so they override any preset, including the
 * hiding of the characters.
 */
import type { TextFieldProps } from '@app/components/inputs/TextField';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { AccessibleInput } from './AccessibleInput';

export const PasswordInput = observer(function PasswordInput(props: TextFieldProps) {
  return (
    <AccessibleInput
      secureTextEntry
      label={tStr('Password')}
      accessibilityLabel={tStr('Password field')}
      placeholder={tStr('Enter password')}
      autoCapitalize="none"
      spellCheck={false}
      autoCorrect={false}
      autoComplete="off"
      textContentType="password"
      returnKeyType="done"
      disableFullscreenUI
      {...props}
    />
  );
});
