/*
 * Lays out the rows of the settings panel in sections, and connects each to the place where its
 * value is kept. Fields of the member are read with viewModel.value and written with
 * viewModel.save, so a row shows a new value before it is stored. Member settings go through their
 * own hooks and toggles, and the screen reader mode goes straight to the browser's switch. Saves
 * that can fail visibly are wrapped in submit, except for Kestrel detection, whose dialog reports
 * its own failure.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { Divider } from '@app/components/feedback/Divider';
import { onDemand } from '@app/components/feedback/onDemand';
import { WholeNumberInput } from '@app/components/inputs/NumberInput';
import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import type { Locale } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { browserScreenReader } from '@platform/screen-reader/browserScreenReader';
import { observer } from 'mobx-react-lite';
import { AutoKestrelDialog } from './AutoKestrelDialog';
import { InstructionTextSize, LanguagePicker } from './pickers';
import {
  MemberSettingToggle,
  SettingsSection,
  SettingsToggle,
  SettingsWarning,
  SliderRow,
  useStoredSetting,
} from './settingsRows';
import type { SettingsFormValues, SettingsViewModel } from './SettingsViewModel';
import { TrainingApproachSlider } from './TrainingApproachSlider';

/**
 * The import runs on demand, which keeps the admin code out of the initial load. The element sits
 * inside RequireRole, so it is meant for admins alone.
 */
const AdminSettings = onDemand(async () => (await import('./admin/AdminSettings')).AdminSettings);

/** In millimetres. The web service refuses a member with more. */
const LONGEST_CIRCUMFERENCE = 9999;

/**
 * Shared by the two groups of rows below. submit takes a function and not a promise, so the panel
 * decides when the save starts.
 */
interface RowsProps {
  readonly viewModel: SettingsViewModel;
  /** Runs a save, and shows at the top of the panel why it failed. */
  readonly submit: (save: () => Promise<unknown>) => void;
}

export const SettingsPanelBody = observer(function SettingsPanelBody(
  props: RowsProps & { readonly onSelectLanguage: (locale: Locale) => void },
) {
  const { viewModel, submit, onSelectLanguage } = props;
  // Read inside an observer, so the toggle follows the service after
  // browserScreenReader.setEnabled has changed the mode. No submit is involved, as the mode
  // belongs to this device and not to the member.
  const { isScreenReaderEnabled } = useContainer(AccessibilityService);
  return (
    <>
      <RideRows viewModel={viewModel} submit={submit} />
      <FeatureRows viewModel={viewModel} submit={submit} />
      <SettingsSection heading={tStr('App Settings')}>
        <SettingsToggle
          name={tStr('Screen Reader Mode')}
          educationText={tStr(
            'A browser cannot tell that a screen reader is running. Turn this on for spoken workouts and simpler layouts on this device.',
          )}
          value={isScreenReaderEnabled}
          onChange={browserScreenReader.setEnabled}
        />
        <LanguagePicker locale={viewModel.locale} onSelectedValueChange={onSelectLanguage} />
      </SettingsSection>
      <RequireRole roles="Admin">
        <AdminSettings />
      </RequireRole>
    </>
  );
});

const RideRows = observer(function RideRows({ viewModel, submit }: RowsProps) {
  // Wraps a partial change for submit. The view model merges it with values that an earlier failed
  // save left behind, so one row's save can also carry another row's change.
  const save = (changes: Partial<SettingsFormValues>) => submit(() => viewModel.save(changes));
  // Includes a position that is still being dragged, because onDrag puts it into the view model
  // without saving. Only onChosen saves, so a drag from 3 to 10 does not write the steps between.
  // The text below follows the number: 1 gives "1 Second" and 10 gives "10 Seconds".
  const powerSmoothingPeriod = viewModel.value('powerSmoothingPeriod');
  const smoothing = tStr({
    id: '{powerSmoothingPeriod, plural, one {# Second} other {# Seconds}}',
    values: { powerSmoothingPeriod },
  });
  // The member stores the text as hidden and the sounds as muted, while the toggles speak of
  // showing and playing. Each of them therefore negates twice, once for its value and once in
  // onChange: switching the text on saves isWorkoutTextHidden as false. Hidden text also disables
  // its size picker and its sound toggle.
  const isTextHidden = viewModel.value('isWorkoutTextHidden');
  // A fraction from 0 to 1, shown as a percentage. Rounding hides the errors of decimal steps: 0.1
  // added three times gives 0.30000000000000004, which shows as 30%.
  const volume = viewModel.value('intervalBeepVolume');
  // An emptied field arrives as null and is saved as 0. A number outside 0 to 9999 is dropped
  // without a save or a message, so the member keeps the earlier value. The field's maxLength
  // comes from the same limit: 9999 has four digits.
  const setCircumference = (typed: number | null) => {
    const wheelCircumference = typed ?? 0;
    if (wheelCircumference >= 0 && wheelCircumference <= LONGEST_CIRCUMFERENCE) save({ wheelCircumference });
  };
  return (
    <>
      <SettingsSection heading={tStr('Power Smoothing')}>
        <SliderRow
          title={smoothing}
          label={tStr('Power Smoothing')}
          valueText={smoothing}
          maximumValue={30}
          step={1}
          value={powerSmoothingPeriod}
          onDrag={(seconds) => viewModel.edit({ powerSmoothingPeriod: seconds })}
          onChosen={(seconds) => save({ powerSmoothingPeriod: seconds })}
        />
      </SettingsSection>
      <SettingsSection heading={tStr('Workout Options')}>
        <SettingsToggle
          name={tStr('Pedal to Resume/Pause')}
          value={viewModel.value('isCadenceTriggeringPermitted')}
          onChange={(isOn) => save({ isCadenceTriggeringPermitted: isOn })}
        />
        <MemberSettingToggle
          name={tStr('Pedal to extend workout')}
          setting={MemberSettingKey.PedalToExtendWorkout}
          educationText={tStr('Continue pedaling at the end of your workout to extend cooldown by 10 minutes.')}
        />
        <MemberSettingToggle
          name={tStr('Graph Cadence')}
          setting={MemberSettingKey.DrawCadenceInWorkoutPlayerChartsMobile}
        />
        <SettingsToggle
          name={tStr('Show Instructional Text')}
          value={!isTextHidden}
          onChange={(isOn) => save({ isWorkoutTextHidden: !isOn })}
        >
          {!viewModel.hasInstructions && (
            <SettingsWarning text={tStr('Workout instruction text is unavailable in your selected language.')} />
          )}
          <InstructionTextSize isDisabled={isTextHidden} />
        </SettingsToggle>
        <SettingsToggle
          name={tStr('Instructional Text Sounds')}
          value={!viewModel.value('isWorkoutTextSoundMuted')}
          disableToggle={isTextHidden}
          onChange={(isOn) => save({ isWorkoutTextSoundMuted: !isOn })}
        />
        <SettingsToggle
          name={tStr('Interval Sounds')}
          value={!viewModel.value('isSoundMuted')}
          onChange={(isOn) => save({ isSoundMuted: !isOn })}
        />
        <SliderRow
          title={tStr('Sound Volume')}
          label={tStr('Sound Volume')}
          valueText={`${Math.round(volume * 100)}%`}
          maximumValue={1}
          step={0.1}
          value={volume}
          onDrag={(intervalBeepVolume) => viewModel.edit({ intervalBeepVolume })}
          onChosen={(intervalBeepVolume) => save({ intervalBeepVolume })}
        />
      </SettingsSection>
      <SettingsSection heading={tStr('Equipment Settings')}>
        <WholeNumberInput
          label={tStr('Wheel Circumference')}
          maxLength={String(LONGEST_CIRCUMFERENCE).length}
          number={viewModel.value('wheelCircumference')}
          onNumberChange={setCircumference}
        />
      </SettingsSection>
    </>
  );
});

/**
 * Switches for features that do more than store one value, so most of their handlers go through
 * the view model. Adaptation also governs the motivation survey, and Daylamp also refreshes or
 * clears the day colours.
 */
const FeatureRows = observer(function FeatureRows({ viewModel, submit }: RowsProps) {
  const modals = useContainer(ModalService);
  // Adaptation is only read here, since writing it must also switch the survey off, which
  // setAdaptWorkouts does.
  const [adaptsWorkouts] = useMemberSetting(MemberSettingKey.ShowAdaptPlan);
  const [asksMotivation, setAsksMotivation] = useStoredSetting(MemberSettingKey.ShowMotivationSurvey);
  // Opens the question and changes nothing yet. The promise of setAutoKestrel goes to the dialog,
  // which stays open with an error if it rejects, so submit is not used here.
  const askAboutDetection = (turnsOn: boolean) =>
    modals.open({
      component: AutoKestrelDialog,
      props: { turnsOn, onConfirm: () => viewModel.setAutoKestrel(turnsOn) },
    });
  // These are kept on the device and sent when there is a connection, so the panel must not ask for one.
  const store = (save: () => Promise<void>) => submit(() => save().then(() => true));
  // The survey shows as on only while adaptation is on too, and cannot be switched without it. A
  // stored true therefore appears as off when adaptation is off.
  return (
    <SettingsSection heading={tStr('Features')}>
      <SettingsToggle
        name={tStr('Adapt Workouts')}
        value={adaptsWorkouts}
        onChange={(isOn) => store(() => viewModel.setAdaptWorkouts(isOn))}
      />
      <MemberSettingToggle
        name={tStr('Daylamp')}
        setting={MemberSettingKey.isDlEnabled}
        onChange={(isOn) => store(() => viewModel.setDaylamp(isOn))}
      />
      <TrainingApproachSlider />
      <Divider color="grey5" />
      <RequireRole roles="MotivationSurvey">
        <SettingsToggle
          name={tStr('Motivation Survey')}
          value={asksMotivation && adaptsWorkouts}
          disableToggle={!adaptsWorkouts}
          onChange={setAsksMotivation}
        />
      </RequireRole>
      <MemberSettingToggle
        name={tStr('Kestrel Detection')}
        setting={MemberSettingKey.AutoKestrelDetection}
        onChange={askAboutDetection}
      />
    </SettingsSection>
  );
});
