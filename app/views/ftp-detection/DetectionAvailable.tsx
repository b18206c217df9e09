/*
 * Offers the detection of a new FTP and, in its place, a small form to postpone it. One local flag
 * decides which of the two shows. Accepting goes straight to `onShowFtp`. Postponing first stores
 * and tracks the chosen delay and then reports it through `onDelay`, so the owner decides what
 * follows in both cases.
 */
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import Button from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { PickerField } from '@app/components/picker/PickerField';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { KestrelDelayOption, REMIND_ME_OPTIONS, useKestrelDelay } from '@app/widgets/ftp-detection/kestrelDelay';
import { useCustomPlan } from '@app/widgets/plans/useCustomPlan';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { Note } from './detectionNotes';

export interface DetectionAvailableProps {
  /** The button stands beside the texts. */
  readonly isWide?: boolean;
  /**
   * Called as soon as the button is pressed; nothing is stored or tracked here before that.
   */
  readonly onShowFtp: () => void;
  /** The postponement has been saved by then. */
  readonly onDelay: (option: KestrelDelayOption) => void;
}

/** Offers to detect the rider's FTP now, or to ask again later. */
export const DetectionAvailable = observer(function DetectionAvailable({
  isWide,
  onShowFtp,
  onDelay,
}: DetectionAvailableProps) {
  // Nothing in here resets this after a postponement: `onDelay` leaves it to the owner to take the
  // offer away.
  const [isPostponing, setIsPostponing] = useState(false);
  // The form replaces the whole offer. Cancelling unmounts it and drops the option picked in it,
  // so the next opening starts from the default again.
  if (isPostponing) return <RemindMe onCancel={() => setIsPostponing(false)} onDelay={onDelay} />;
  // In the wide layout the texts stand at the left and the button keeps its own width at the other
  // end. Otherwise they are stacked, with centred texts and a stretched button.
  return (
    <View style={styles.offer}>
      <View style={[styles.panel, isWide && styles.wide]}>
        <View style={!isWide ? styles.centred : styles.leading}>
          <Note
            weight="semibold"
            color="green1"
            text={tStr('Kestrel Available!')}
            tooltipText={tStr(
              'Kestrel Detection looks at all your training (indoors, outdoors, structured, and unstructured) to understand your fitness and detect your FTP.',
            )}
          />
          <BodyText level="large" weight="bold" color="white" text={tStr('Detect Your New FTP?')} />
        </View>
        <Button
          type="primary"
          stretch={!isWide}
          text={tStr('Detect FTP')}
          onPress={onShowFtp}
          style={isWide && styles.beside}
        />
      </View>
      <TouchableOpacity role="button" onPress={() => setIsPostponing(true)} style={styles.later}>
        <BodyText level="small">
          {tStr('Not ready to detect?')}{' '}
          <BodyText level="small" weight="semibold" color="white" text={tStr('Remind Me Later')} style={styles.link} />
        </BodyText>
      </TouchableOpacity>
    </View>
  );
});

/**
 * Picking an option changes only local state. Until the rider presses Next, nothing is saved, and
 * Cancel has nothing to undo.
 */
const RemindMe = observer(function RemindMe({
  onCancel,
  onDelay,
}: Pick<DetectionAvailableProps, 'onDelay'> & { readonly onCancel: () => void }) {
  // The picker starts with a valid option, so Next can be pressed at once and `save` needs no
  // check for an empty choice.
  const [delayOption, setDelayOption] = useState(KestrelDelayOption.NextWorkout);
  const { postpone } = useKestrelDelay();
  // Needed only for tracking. Without any plan information it counts as false, so the event has a
  // definite value.
  const isAdHocPlan = useCustomPlan().trainingPlanInfo?.isAdHocPlan ?? false;
  const trackNotYet = useTrackedAction('KestrelNotYet');
  // `onDelay` must come last: its contract says that the postponement has been saved by then, and
  // the owner may remove this form in response. All three calls get the same option.
  const save = () => {
    postpone(delayOption);
    trackNotYet({ isAdHocPlan, delayOption });
    onDelay(delayOption);
  };
  // The option labels are functions, called here during render, so their texts are looked up when
  // the form shows and not when the list is defined.
  return (
    <View style={[styles.offer, styles.panel]}>
      <BodyText level="large" weight="bold" color="white" text={tStr('When Should We Remind You?')} />
      <PickerField
        alwaysOnTop
        title={tStr('Remind me...')}
        options={REMIND_ME_OPTIONS.map(({ value, label }) => ({ value, label: label() }))}
        value={delayOption}
        onChange={setDelayOption}
      />
      <View style={styles.buttons}>
        <Button text={tStr('Cancel')} onPress={onCancel} />
        <Button type="primary" text={tStr('Next')} onPress={save} />
      </View>
    </View>
  );
});

/**
 * `panel` is shared: it frames the offer, where `wide` turns it into a row, and also the
 * postponing form, which combines it with `offer` to fill the same width. The link for later is
 * only small text, so `later` gives it the minimum touch height.
 */
const styles = StyleSheet.create({
  offer: { alignSelf: 'stretch' },
  panel: { gap: 16, padding: 16, borderRadius: 4, backgroundColor: colors.grey3 },
  wide: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', paddingHorizontal: 24 },
  centred: { alignItems: 'center' },
  leading: { alignItems: 'flex-start' },
  beside: { alignSelf: 'center' },
  later: { minHeight: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
  link: { textDecorationLine: 'underline' },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 16 },
});
