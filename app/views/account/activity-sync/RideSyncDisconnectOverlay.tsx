/*
 * Asks the rider to confirm that a service should be disconnected and, where there is a choice,
 * whether its synced data is kept or deleted. The choice lives here until Disconnect is pressed,
 * and then goes to onConfirm. Cancelling closes the overlay, but confirming does not: that is left
 * to the caller.
 */
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { RadioInput } from '@app/components/inputs/RadioInput';
import { ConfirmationScreen } from '@app/components/overlay/ConfirmationScreen';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { tStr } from '@app/core/translation/tStr';
import { DataDispositionChoice } from '@app/domain/outside-services/RideSyncService';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';

export const RideSyncDisconnectOverlay = observer(function RideSyncDisconnectOverlay(props: {
  readonly name: string;
  readonly onConfirm: (choice: DataDispositionChoice) => void;
}) {
  const { name, onConfirm } = props;
  const { close } = useOverlayContext();
  // Starts with Keep, so data is deleted only after the rider has picked Delete. Where the options
  // are hidden, Keep is also what gets confirmed.
  const [choice, setChoice] = useState(DataDispositionChoice.Keep);
  // Garmin's data is always kept.
  const hasChoice = name !== 'Garmin';
  // The name decides more than the wording: it must be exactly 'Garmin' for the options to be
  // hidden and the plain question to be shown.
  const text = hasChoice
    ? `${tStr('When disconnecting your account from')} ${name}, ${tStr('you can choose whether you would like to keep or delete your previously synced data on your Velantor account.')}`
    : `${tStr('Are you sure you want to disconnect your account from')} ${name}?`;
  const option = (value: DataDispositionChoice, label: string) => (
    <RadioInput text={label} isSelected={choice === value} onIsSelectedChange={() => setChoice(value)} />
  );
  return (
    <ConfirmationScreen
      title={`${tStr('Disconnect from')} ${name}`}
      text={text}
      optionElement={
        hasChoice && (
          <RadioGroup choosesByArrow style={styles.options}>
            {option(DataDispositionChoice.Keep, tStr('Keep Data'))}
            {option(DataDispositionChoice.Delete, tStr('Delete Data'))}
          </RadioGroup>
        )
      }
      confirmText={tStr('Disconnect')}
      onConfirm={() => onConfirm(choice)}
      onCancel={close}
    />
  );
});

const styles = StyleSheet.create({
  options: { flexDirection: 'row', gap: 32 },
});
