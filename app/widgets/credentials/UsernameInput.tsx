/*
 * Presets the shared announcing field for a username or email address, without corrections or
 * capitals, and with a return key that leads on to the next field. The caller's props are spread
 * last and override any preset, the ref included.
 */
import type { TextFieldProps } from '@app/components/inputs/TextField';
import { tStr } from '@app/core/translation/tStr';
import { askForEmailKeyboard } from '@platform/keyboard/keyboard';
import { observer } from 'mobx-react-lite';
import { AccessibleInput } from './AccessibleInput';

export const UsernameInput = observer(function UsernameInput(props: TextFieldProps) {
  return (
    <AccessibleInput
      ref={askForEmailKeyboard}
      label={tStr('Username/Email')}
      accessibilityLabel={tStr('Username or email field')}
      placeholder={tStr('Enter username or email')}
      autoCapitalize="none"
      spellCheck={false}
      autoCorrect={false}
      autoComplete="email"
      keyboardType="default"
      textContentType="emailAddress"
      returnKeyType="next"
      disableFullscreenUI
      {...props}
    />
  );
});
