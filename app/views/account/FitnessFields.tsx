/*
 * Lets the member edit FTP and weight and start a detection of the FTP. Both fields write each
 * accepted entry into the account view model's form, but they part ways on blur. The weight is
 * handed to the view model at once, whereas a changed FTP first opens a dialog, whose buttons
 * confirm or cancel it. The detection button is disabled while the view model reports one of the
 * related fields as saved.
 */
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { BasicModal, ModalMessage, ModalTitle } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { textStyles } from '@app/components/theme/textStyles';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { FtpChangeLine } from '@app/widgets/ftp-detection/ftpFigures';
import { ProgressionIcon } from '@app/widgets/levels/ProgressionInfo';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type AccountProps, FieldRow, SavingField } from './accountLayout';
import { DatedTextField } from './DatedTextField';
import { useWeightEntry } from './useWeightEntry';

/** FTP and weight, which can be changed without a connection too. */
export const FitnessFields = observer(function FitnessFields({ viewModel }: AccountProps) {
  // The date of birth counts here too, although it is edited elsewhere. One field out of the three
  // is enough to disable the button.
  const isJustChanged = (['ftp', 'weight', 'dateOfBirth'] as const).some((field) => viewModel.isSaved(field));
  const detection = <KestrelButton disabled={isJustChanged} />;
  // The detection block stands above the fields on a phone and below them, in a row of its own, on
  // a tablet.
  return (
    <View style={styles.column}>
      {!isTablet && detection}
      <FieldRow>
        <FtpField viewModel={viewModel} />
        <WeightField viewModel={viewModel} />
      </FieldRow>
      {isTablet && <FieldRow>{detection}</FieldRow>}
    </View>
  );
});

const FtpField = observer(function FtpField({ viewModel }: AccountProps) {
  const { form, member } = viewModel;
  const modal = useContainer(ModalService);
  // Used for the Cancel button and for going back, so both ways out of the dialog drop the entered
  // FTP.
  const cancel = () => {
    viewModel.cancelFtp();
    modal.close();
  };
  // The dialog closes first and does not wait for the confirmation to finish.
  const confirm = () => {
    modal.close();
    void viewModel.confirmFtp();
  };
  // Runs on leaving the field. The validation has to finish first, because the errors are read
  // right after it. An unchanged or invalid FTP opens no dialog. The two figures are copied into
  // the props at this point, so the dialog shows the values as they were when it opened.
  const ask = async () => {
    await form.validateForm();
    if (!viewModel.hasUnconfirmedFtp || form.getErrors('ftp').length > 0) return;
    const props = { from: member.ftp, to: form.ftp, primaryAction: confirm, secondaryAction: cancel };
    modal.open({ component: UpdateFTPModal, props, config: { onBack: cancel } });
  };
  // An entry counts only if it has at most six digits, so "25a" or "25.5" leaves the form as it
  // was. An emptied field gives Number(''), which is 0, and a following 2 makes "02", which
  // becomes 2. The field is not editable while the FTP is reported as saved. Its date falls back
  // to the signup date if the FTP was never updated.
  return (
    <SavingField viewModel={viewModel} field="ftp">
      <DatedTextField
        label={tStr('FTP')}
        value={String(form.ftp)}
        updatedDate={member.ftpUpdated ?? member.signupDate}
        inputMode="numeric"
        inputStyle={styles.ftp}
        editable={!viewModel.isSaved('ftp')}
        testID="ftpInput"
        onChangeText={(text) => /^\d{0,6}$/.test(text) && form.updateModel('ftp', Number(text))}
        onBlur={() => void ask()}
      />
    </SavingField>
  );
});

const WeightField = observer(function WeightField({ viewModel }: AccountProps) {
  const { form, member } = viewModel;
  // The hook turns the numeric weight into the props of a text field and reports back through two
  // callbacks: one updates the form during typing, the other tells the view model that the field
  // was left.
  const entry = useWeightEntry({
    weight: form.weight,
    isMetric: form.isMetric,
    onChange: (weight) => form.updateModel('weight', weight),
    onLeave: () => void viewModel.leave('weight'),
  });
  // The entry is spread first, so the props after it win. The larger line height is needed only on
  // a tablet; on a phone the style is false, which React Native ignores.
  return (
    <SavingField viewModel={viewModel} field="weight">
      <DatedTextField
        {...entry}
        updatedDate={member.weightUpdated ?? member.signupDate}
        inputStyle={isTablet && styles.besideFtp}
        testID="weightInput"
      />
    </SavingField>
  );
});

/**
 * The dialog does not close itself: both callbacks must do so, as `confirm` and `cancel` in
 * FtpField do. `from` is the member's present FTP and `to` the entered one.
 */
const UpdateFTPModal = observer(function UpdateFTPModal(
  props: Readonly<Record<'primaryAction' | 'secondaryAction', () => void> & Record<'from' | 'to', number>>,
) {
  return (
    <BasicModal
      primaryLabel={tStr('Update FTP')}
      onPrimary={props.primaryAction}
      secondaryLabel={tStr('Cancel')}
      onSecondary={props.secondaryAction}
      stackVertically={!isTablet}
    >
      <View style={styles.icon}>
        <ProgressionIcon size={64} color="red" />
      </View>
      <ModalTitle text={tStr('Manually Change FTP?')} />
      <FtpChangeLine from={props.from} to={props.to} />
      <ModalMessage
        style={styles.message}
        text={tStr(
          'To optimize training, FTP increases adjust your Rungmarks downward. Levels aren’t affected by FTP decreases.',
        )}
      />
    </BasicModal>
  );
});

/**
 * `click` wraps the handler under an event name for analytics, and the handler starts the workflow
 * with the name of the page it came from.
 */
const KestrelButton = observer(function KestrelButton({ disabled }: { readonly disabled: boolean }) {
  const click = useClick();
  const detection = useContainer(KestrelWorkflowOrchestrator);
  return (
    <View style={styles.detection}>
      <View style={styles.texts}>
        <BodyText weight="semibold" text={tStr('Kestrel Detection')} />
        <BodyText level="small" color="grey9" text={tStr('Instantly detect your FTP')} />
      </View>
      <Button
        type="primary"
        size="small"
        text={tStr('Detect My FTP')}
        accessibilityHint={tStr('Begins Kestrel Detection')}
        isDisabled={disabled}
        onPress={click('detect_my_ftp', () => detection.initKestrelWorkflow('account-page'))}
      />
    </View>
  );
});

/**
 * `besideFtp` keeps the smaller type of the weight but takes the line height of the FTP's heading,
 * so the two fields have text lines of equal height.
 */
const styles = StyleSheet.create({
  column: { gap: 16 },
  // All of the training follows from this figure.
  ftp: { ...textStyles.heading2, color: colors.white },
  besideFtp: { ...textStyles.heading5, lineHeight: textStyles.heading2.lineHeight },
  icon: { alignItems: 'center', marginBottom: 24 },
  message: { marginTop: 16 },
  detection: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey6,
  },
  texts: { flex: 1, minWidth: 'auto', gap: 2 },
});
