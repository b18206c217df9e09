/*
 * Lets the rider give a device another name and shows whether that worked. The typed text is
 * trimmed and compared with `savedName` to decide whether there is anything to save or to lose. A
 * save goes through the caller's `onSave`, watched by `DeviceFailures`, and only a success moves
 * `savedName` on. `status` ties the steps together: it blocks a second save while one runs and
 * keeps the success note up until the next edit.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { FormNotification } from '@app/components/forms/FormNotification';
import { useLeaveQuestion } from '@app/components/forms/useLeaveQuestion';
import TextField, { InvalidField } from '@app/components/inputs/TextField';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceFailures } from '../DeviceFailures';

export const DEVICE_NAME_KEY = 'DeviceNameChangeView';

export interface DeviceNameChangeProps {
  /**
   * Gives the two states below their first value; a later change of this prop does not alter the
   * field.
   */
  readonly deviceName: string;
  readonly onSave: (name: string) => Promise<void>;
}

export const DeviceNameChangeView = observer(function DeviceNameChangeView({
  deviceName,
  onSave,
}: DeviceNameChangeProps) {
  useSendScreenViewEvent('device_edit');
  const failures = useContainer(DeviceFailures);
  const [text, setText] = useState(deviceName);
  const [savedName, setSavedName] = useState(deviceName);
  const [status, setStatus] = useState<'editing' | 'saving' | 'saved'>('editing');
  const name = text.trim();
  const isChanged = name !== savedName;
  // With 'Bike' saved, typing ' Bike ' counts as unchanged, and three spaces count as empty and
  // show the Required error.
  const canSave = name !== '' && isChanged && status !== 'saving';
  useLeaveQuestion(tStr('Device Name'), isChanged);

  const edit = (typed: string) => {
    setText(typed);
    if (status === 'saved') setStatus('editing');
  };
  const save = async () => {
    // The keyboard's submit key calls this too, even while the Save button is disabled, so the
    // check is needed here as well.
    if (!canSave) return;
    setStatus('saving');
    // A falsy result means the name was not saved. The text and `savedName` stay as they are, so
    // the rider can try again.
    if (!(await failures.watch(onSave(name)))) return setStatus('editing');
    setText(name);
    setSavedName(name);
    setStatus('saved');
  };
  return (
    <BasicSidePanel
      title={tStr('Device Name')}
      sidePanelKey={DEVICE_NAME_KEY}
      scroll
      footer={{ type: 'success-only', disabled: !canSave, button2: { text: tStr('Save'), onPress: () => void save() } }}
    >
      <View style={styles.form}>
        <Heading level="6" text={tStr('Change Device Name')} />
        <View>
          <InvalidField value={name === ''}>
            <TextField
              label={tStr('Device Name')}
              placeholder={tStr('Enter new device name')}
              autoCapitalize="none"
              autoCorrect={false}
              testID="deviceNameInput"
              value={text}
              onChangeText={edit}
              onSubmitEditing={() => void save()}
            />
          </InvalidField>
          {name === '' && <FormErrorMessage text={tStr('Required')} testID="deviceNameError" />}
        </View>
        {status === 'saved' && <FormNotification type="success" text={tStr('Name Changed')} />}
      </View>
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({ form: { gap: 16 } });
