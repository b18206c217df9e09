/*
 * Lets the user type a network key, checks it and saves it through a shared service. Local state
 * holds the draft, the refusal and whether a set key is being replaced, while the service alone
 * tells whether a key exists. A draft goes through the parse check to the save.
 */
import Button from '@app/components/buttons/Button';
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import TextField, { InvalidField } from '@app/components/inputs/TextField';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { AntNetworkKey, parseNetworkKey } from '@app/devices/ant/raw/AntNetworkKey';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { View } from 'react-native';
import { DeviceFailures } from '../DeviceFailures';

/** Takes the key of the ANT+ network. A key that is set is never shown, but a mistyped one can be replaced. */
export const AntNetworkKeyForm = observer(function AntNetworkKeyForm() {
  const networkKey = useContainer(AntNetworkKey);
  const failures = useContainer(DeviceFailures);
  const [isReplacing, setIsReplacing] = useState(false);
  const [text, setText] = useState('');
  const [isRefused, setIsRefused] = useState(false);

  const edit = (typed: string) => {
    setText(typed);
    // An edit withdraws the refusal, so the error does not stand beside a draft that has not been
    // checked yet.
    setIsRefused(false);
  };
  const save = async () => {
    if (!parseNetworkKey(text)) return setIsRefused(true);
    // A failed save keeps the draft and the open form, so the user can retry without typing the
    // key again.
    if (!(await failures.watch(networkKey.save(text)))) return;
    setText('');
    setIsReplacing(false);
  };

  // After a replacement this button returns only because save sets isReplacing back to false.
  if (networkKey.bytes && !isReplacing) {
    return <Button stretch text={tStr('Change Network Key')} onPress={() => setIsReplacing(true)} />;
  }
  return (
    <>
      <View>
        <InvalidField value={isRefused}>
          <TextField
            label={tStr('Network Key')}
            placeholder={tStr('16 hexadecimal digits')}
            autoCapitalize="none"
            autoComplete="off"
            autoCorrect={false}
            testID="antNetworkKeyInput"
            value={text}
            onChangeText={edit}
            onSubmitEditing={() => void save()}
          />
        </InvalidField>
        {isRefused && <FormErrorMessage text={tStr('The key has 16 digits, each from 0 to 9 or A to F.')} />}
      </View>
      <Button stretch type="primary" text={tStr('Save Key')} onPress={() => void save()} />
    </>
  );
});
