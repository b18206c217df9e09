/*
 * Lets the rider switch Speedwatt on or off and choose the trainer used for the estimate. The
 * panel keeps no state of its own: it shows what the view model holds and passes each change back
 * to it. Without a connected speed sensor the switch is locked and the pickers stay hidden.
 * Turning the switch on reveals the pickers, and the choice goes out with Save.
 */
import Button from '@app/components/buttons/Button';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { FormNotification } from '@app/components/forms/FormNotification';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ChoicePicker } from '../choices';
import { SpeedwattViewModel } from './SpeedwattViewModel';

export const SpeedwattSettingsPanel = observer(function SpeedwattSettingsPanel() {
  // `loading` counts only without an error, so that the failure and its retry button can show even
  // if both are set.
  const { viewModel, loading, error, retry } = useViewModel(SpeedwattViewModel);
  // Read during render so that the observer tracks them. The view model's setters are passed on
  // bare, which works because it binds its methods.
  const { hasSpeedDeviceConnected, isSpeedwattEnabled } = viewModel;
  return (
    <BasicSidePanel title={tStr('Speedwatt')} titleIcon="speedwatt" scroll loading={loading && !error}>
      {error ? (
        <FailureScreen title={tStr('The trainers could not be loaded')} failure={error} onRetry={retry} />
      ) : (
        <View style={styles.column}>
          {!hasSpeedDeviceConnected && (
            <FormNotification type="error" isAnimated={false} text={tStr('Speed sensor required.')} />
          )}
          <BodyText
            level="small"
            text={tStr('Train with power using just a speed sensor and indoor trainer to calculate power.')}
          />
          <SwitchRow
            label={tStr('Enable Speedwatt')}
            value={isSpeedwattEnabled}
            disabled={!hasSpeedDeviceConnected}
            onValueChange={viewModel.setIsSpeedwattEnabled}
          />
          {hasSpeedDeviceConnected && isSpeedwattEnabled && (
            <>
              <SpeedwattTrainerPickers viewModel={viewModel} />
              <Button
                type="primary"
                stretch
                text={tStr('Save')}
                isDisabled={!viewModel.isValid || !viewModel.isDirty}
                onPress={() => void viewModel.save()}
              />
            </>
          )}
          {viewModel.formWasRecentlySaved && <FormNotification type="success" text={tStr('Speedwatt Connected')} />}
        </View>
      )}
    </BasicSidePanel>
  );
});

/**
 * Each picker offers what lies below the choice above it. The resistance picker appears only if
 * the chosen model has resistances; without them the model alone is a complete choice.
 */
const SpeedwattTrainerPickers = observer(function SpeedwattTrainerPickers({
  viewModel,
}: {
  readonly viewModel: SpeedwattViewModel;
}) {
  // An id of 0 stands for no choice, so it also locks the model picker until a manufacturer is
  // set.
  const { manufacturer, model, resistance, manufacturers, models, resistances } = viewModel;
  return (
    <>
      <ChoicePicker
        title={tStr('Trainer Manufacturer')}
        options={manufacturers}
        value={manufacturer}
        onChange={viewModel.setManufacturer}
      />
      <ChoicePicker
        title={tStr('Trainer Model')}
        options={models}
        value={model}
        isDisabled={!manufacturer}
        onChange={viewModel.setModel}
      />
      {resistances.length > 0 && (
        <ChoicePicker
          title={tStr('Resistance')}
          options={resistances}
          value={resistance}
          onChange={viewModel.setResistance}
        />
      )}
    </>
  );
});

const styles = StyleSheet.create({ column: { gap: 16 } });
