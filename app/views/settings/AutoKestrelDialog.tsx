/*
 * Asks the rider to confirm switching Kestrel detection on or off, and runs the change that the
 * opener passed in. The status moves from asking to busy and then to done or failed; from failed,
 * the primary button starts the request again. Closing is left to an effect, which React runs only
 * while the dialog is mounted.
 */
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { getReplaceTestsMessages } from '@app/widgets/ftp-detection/replaceTestsMessages';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * A function, so that the texts are looked up at each render in the language of that moment. The
 * lookup uses the text with its double spaces, and only the result has each pair reduced to one.
 */
const getSwitchOffMessages = () => ({
  title: tStr('Plans Will Be Updated to Use Ramp Tests'),
  subTitle: tStr(
    'You currently have Kestrel Detection enabled. Disabling this will update all your  existing and future plans to use Ramp Tests. If any Ramp Tests were previously replaced  with workouts, they will be changed back.',
  ).replaceAll('  ', ' '),
  noThanksText: tStr('No Thanks'),
  gotItText: tStr('Got It!'),
});

/**
 * turnsOn picks the texts, and onConfirm does the work. Its promise has to reject on a failure, or
 * the dialog closes as if the change had been made.
 */
interface AutoKestrelDialogProps {
  readonly turnsOn: boolean;
  readonly onConfirm: () => Promise<void>;
}

/** Switching automatic detection changes the rider's plans, so the rider has to confirm it. Stays open on a failure. */
export const AutoKestrelDialog = observer(function AutoKestrelDialog({ turnsOn, onConfirm }: AutoKestrelDialogProps) {
  const modals = useContainer(ModalService);
  const [status, setStatus] = useState<'asking' | 'busy' | 'done' | 'failed'>('asking');
  const { title, subTitle, noThanksText, gotItText } = turnsOn ? getReplaceTestsMessages() : getSwitchOffMessages();
  const confirm = () => {
    setStatus('busy');
    // Both outcomes are handled in one call, so a rejection ends as a status and not as an
    // unhandled error.
    onConfirm().then(
      () => setStatus('done'),
      () => setStatus('failed'),
    );
  };
  // The rider may have left the dialog during the request, and a late answer must not close another modal.
  useEffect(() => {
    if (status === 'done') modals.close();
  }, [status, modals]);
  return (
    <BasicModal
      title={title}
      message={subTitle}
      secondaryLabel={noThanksText}
      onSecondary={modals.close}
      primaryLabel={gotItText}
      onPrimary={confirm}
      isLoading={status === 'busy' || status === 'done'}
    >
      {status === 'failed' && (
        <View style={styles.failure}>
          <FormErrorMessage text={tStr('The setting was not changed. Check your connection and try again.')} />
        </View>
      )}
    </BasicModal>
  );
});

const styles = StyleSheet.create({ failure: { alignSelf: 'stretch', marginTop: 16 } });
