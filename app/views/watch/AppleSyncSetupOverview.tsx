/*
 * Draws the side panel in which the rider grants the two permissions, one card for each. State and
 * decisions lie in the view model: the panel reads its observables while rendering and passes
 * presses back. Each card then gets plain values, so it needs no observing of its own. As a
 * request starts, ends or changes a permission, the panel renders again and the card and the Done
 * button follow.
 */
import { Card } from '@app/components/feedback/Card';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { WatchSetupViewModel } from './WatchSetupViewModel';

export const AppleSyncSetupOverview = observer(function AppleSyncSetupOverview() {
  // The texts, flags and button state below are all read from this one instance, so both cards and
  // the footer agree on what has been granted.
  const { viewModel } = useViewModel(WatchSetupViewModel);
  // Close works at any time, while Done waits until both steps are complete. A refused watch
  // permission counts as complete, so Done can be enabled without an authorized watch; finish()
  // then asks the rider again.
  return (
    <BasicSidePanel
      scroll
      footer={{
        type: 'custom-and-success',
        button1: { text: tStr('Close'), onPress: () => viewModel.close() },
        button2: { text: tStr('Done'), onPress: () => viewModel.finish(), props: { isDisabled: !viewModel.canFinish } },
      }}
    >
      <View style={styles.column}>
        <LayerTitle level="4" text={tStr('Connect to Apple Watch')} />
        <BodyText
          text={tStr(
            'Enable permissions for Velantor to send workouts to Apple Watch and receive data back from Health. Change these at any time in the Watch and Settings apps on your iPhone.',
          )}
        />
        <SetupStep
          title={tStr('Push to Apple Watch')}
          text={tStr('Allow Velantor to send workouts to your Apple Watch.')}
          completeMessage={tStr('Manage Workout permissions in the Watch app')}
          isComplete={viewModel.isWatchComplete}
          active={viewModel.busy.has('workoutKit')}
          onPress={() => void viewModel.pressWatchStep()}
        />
        <SetupStep
          title={tStr('Sync with Health')}
          text={tStr('Receive data back from Apple Health, including workouts done on Apple Watch.')}
          completeMessage={tStr('Manage Health permissions in the Settings app')}
          isComplete={viewModel.isHealthComplete}
          active={viewModel.busy.has('healthKit')}
          onPress={() => void viewModel.pressHealthStep()}
        />
      </View>
    </BasicSidePanel>
  );
});

/**
 * The card knows nothing of which permission it stands for. A step is in one of three conditions:
 * open, running or complete.
 */
interface SetupStepProps {
  readonly title: string;
  readonly text: string;
  readonly completeMessage: string;
  readonly isComplete: boolean;
  /** Its request is running. */
  readonly active: boolean;
  /**
   * Stays in use after completion, when the view model answers a press with a link to the system's
   * settings instead of a new request.
   */
  readonly onPress: () => void;
}

/**
 * Disabled only while its request runs, which keeps a second press from starting the same request
 * twice. Completion fades the texts in the same way, but leaves the card pressable, and swaps the
 * bold prompt for the message on where to manage the permission.
 */
function SetupStep({ title, text, completeMessage, isComplete, active, onPress }: SetupStepProps) {
  return (
    <Card accessibilityLabel={`${title}: ${text}`} disabled={active} onPress={onPress} style={styles.card}>
      <View style={[styles.texts, (isComplete || active) && styles.faded]}>
        <Heading level="7" text={title} />
        <BodyText level="small" text={text} />
      </View>
      <BodyText
        level="micro"
        color="grey9"
        weight={isComplete ? undefined : 'bold'}
        text={isComplete ? completeMessage : 'Tap to Set Up'}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  column: { gap: 16 },
  card: { padding: 16, backgroundColor: colors.grey4 },
  texts: { gap: 4, marginBottom: 12 },
  faded: { opacity: 0.5 },
});
