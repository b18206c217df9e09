/*
 * Draws the administrators' settings page, whose rows read and change state through one
 * AdminViewModel. AdminSettings obtains that view model and passes the same instance to Resets,
 * FirstSteps and the devices modal, so they work on the same settings. Pickers and buttons call
 * its methods, most of which save a setting and report the outcome by banner. The components that
 * read the view model are wrapped in observer, so a stored change shows up in the rows without
 * local state here.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import Button from '@app/components/buttons/Button';
import { onDemand } from '@app/components/feedback/onDemand';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerField } from '@app/components/picker/PickerField';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { OndeckCategory } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { HowWouldYouLikeToTrain, type MemberSettingKeyOf } from '@app/domain/settings/MemberSettings';
import { OnboardingKestrel } from '@app/slots/ftpDetection';
import { useCanUseWorkoutKit } from '@app/widgets/watch/watchHooks';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { MemberSettingToggle, SettingsSection, SettingsToggle } from '../settingsRows';
import { AdminViewModel, classificationOptions } from './AdminViewModel';

/**
 * The import sits inside the callback, so the module is requested when onDemand runs the callback
 * and not when this page's module is loaded. A static import of the same module would undo that.
 */
const AppleWorkoutsTools = onDemand(async () => (await import('./AppleWorkoutsTools')).AppleWorkoutsTools);
/**
 * The type argument tells onDemand which props the loaded component takes, so the modal call below
 * has to pass a viewModel.
 */
const AdminDevicesTools = onDemand<ToolsProps>(async () => (await import('./AdminDevicesTools')).AdminDevicesTools);

/**
 * Pairs of row label and setting key. The key also serves as the React key of the row, so a
 * setting may appear here only once. With "as const" each entry stays an exact pair with its own
 * key type instead of widening to an array of mixed values.
 */
const EDUCATION_STATES = [
  ['Show Tidewise Intro', MemberSettingKey.CareerShowTidewiseIntro],
  ['Show Progressions Chart Intro', MemberSettingKey.CareerShowProgressionsIntro],
  ['Show Progressions Chart Intro - Post Ramp Test', MemberSettingKey.CareerShowProgressionsPostRampTestIntro],
  ['Show Ondeck Intro', MemberSettingKey.OndeckShowIntro],
  ['Adaptations Pending Pill Notification Tooltip', MemberSettingKey.ShowAdaptationsPendingTooltipIntro],
  ['Show Workout Alternates Guide', MemberSettingKey.ShowAlternatesGuide],
  ['Has Completed VL Internal Activity', MemberSettingKey.HasInternalActivity],
] as const;
/**
 * The choices for the recommended category, in the order in which the picker lists them.
 */
const CATEGORIES = [OndeckCategory.Endurance, OndeckCategory.Climbing, OndeckCategory.Attacking];
/**
 * Passed to the onboarding modal as the detected FTP, so that it can be opened without a real
 * detection.
 */
const SAMPLE_DETECTED_FTP = 158;

/**
 * Turns plain names into picker options whose value and label are the same text: named(['None',
 * 'Pass']) gives { value: 'None', label: 'None' } and { value: 'Pass', label: 'Pass' }. The type
 * parameter keeps the exact names, so onChange receives one of them and not just any string.
 */
const named = <Name extends string>(names: readonly Name[]) => names.map((name) => ({ value: name, label: name }));

/**
 * Shared by the sections below and the devices modal. They receive the view model instead of
 * obtaining one themselves.
 */
interface ToolsProps {
  readonly viewModel: AdminViewModel;
}

/**
 * 'None' stands for the absence of an override in both directions. A null selectedClassification
 * is displayed as 'None', and choosing 'None', which is not among classificationOptions, makes
 * setClassification store null. The Workout Kit rows and the Apple tools appear under the same
 * condition, canUseWorkoutKit.
 */
export const AdminSettings = observer(function AdminSettings() {
  const { viewModel } = useViewModel(AdminViewModel);
  const modals = useContainer(ModalService);
  const canUseWorkoutKit = useCanUseWorkoutKit();
  // Shared by both modals opened from this page, so a press outside either one closes it.
  const config = { onPressOutside: modals.close };
  return (
    <>
      {canUseWorkoutKit && <AppleWorkoutsTools />}
      <Heading level="6" text="Admin Settings" style={styles.heading} />
      <SettingsSection heading={tStr('Post-Ride Classification Override')}>
        <PickerField
          title={tStr('Post-Ride Classification Override')}
          label={tStr('Classification')}
          options={named(['None', ...classificationOptions])}
          value={viewModel.selectedClassification ?? 'None'}
          onChange={(option) => void viewModel.setClassification(option)}
        />
        <SettingsToggle
          name="Enable Server Unavailable Debug"
          value={viewModel.debugServerUnavailable}
          onChange={() => viewModel.toggleDebugServerUnavailable()}
        />
      </SettingsSection>
      <SettingsSection heading="Career Education States">
        {EDUCATION_STATES.map(([name, setting]) => (
          <MemberSettingToggle key={setting} name={name} setting={setting} />
        ))}
        {canUseWorkoutKit && (
          <>
            <MemberSettingToggle name="Show Workout Kit Intro" setting={MemberSettingKey.ShowWorkoutKitIntro} />
            <MemberSettingToggle name="Show Workout Kit CTA" setting={MemberSettingKey.ShowWorkoutKitCTA} />
          </>
        )}
        <Tool
          text="Devices tools"
          onPress={() => modals.open({ component: AdminDevicesTools, props: { viewModel }, config })}
        />
      </SettingsSection>
      <Resets viewModel={viewModel} />
      <FirstSteps viewModel={viewModel} />
      <SettingsSection heading="Open Onboarding FTP Prediction Modal">
        <Tool
          text="Open Onboarding Kestrel Modal"
          onPress={() =>
            modals.open({ component: OnboardingKestrel, props: { detectedFtp: SAMPLE_DETECTED_FTP }, config })
          }
        />
      </SettingsSection>
      <SettingsSection heading="Endpoint">
        <PickerField
          title={tStr('Change Endpoint')}
          label={tStr('Endpoint')}
          options={named(viewModel.endpointDisplayOptions)}
          value={viewModel.displayEndpoint}
          onChange={(name) => void viewModel.setEndpoint(name)}
        />
        <Tool text="Clear Endpoint Override" onPress={() => viewModel.clearEndpoint()} />
        <Tool
          text={`Time Travel Offline Date check to ${viewModel.expiredOfflineStart.format('YYYY-MM-DDTHH:mm:ss[Z]')}`}
          onPress={() => viewModel.expireOfflineSignIn()}
        />
      </SettingsSection>
    </>
  );
});

/**
 * Most buttons here store null through reset, but "Clear Force Adaptations" writes false, so it
 * calls addOrUpdate itself and wraps the promise in report to get the same banners. The headings
 * and texts that show a stored value change after a reset because observer tracks the reads made
 * by show.
 */
const Resets = observer(function Resets({ viewModel }: ToolsProps) {
  // Gives the stored text, or an empty string when there is none, so a cleared FTP estimate leaves
  // the heading as "FTP Estimate: " and not "FTP Estimate: null".
  const show = (key: MemberSettingKeyOf<string | null>) => viewModel.settings.value(key) ?? '';
  return (
    <>
      <SettingsSection heading={`FTP Estimate: ${show(MemberSettingKey.FtpDetectionViewed)}`}>
        <Tool
          text="Clear FTP Estimate Viewed"
          onPress={() =>
            viewModel.reset(MemberSettingKey.FtpDetectionViewed, 'Successfully Cleared FTP Estimate Viewed')
          }
        />
      </SettingsSection>
      <SettingsSection heading="Adaptive Plans">
        <Tool
          text="Clear Dismiss Adapt Plan"
          onPress={() => viewModel.reset(MemberSettingKey.DismissAdaptPlan, 'Successfully Cleared Dismiss Adapt Plan')}
        />
        <Tool
          text="Clear Force Adaptations"
          onPress={() =>
            viewModel.report(
              viewModel.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, false),
              'Successfully Cleared Force Adaptations',
            )
          }
        />
      </SettingsSection>
      <SettingsSection heading="Post Workout Surveys">
        <Tool
          text="Clear Dismissed Survey"
          onPress={() => viewModel.reset(MemberSettingKey.DismissSurvey, 'Successfully Cleared Dismiss Survey')}
        />
      </SettingsSection>
      <SettingsSection heading="Reset Rungmark Decay Check">
        <BodyText level="small" color="grey9" text={`${show(MemberSettingKey.LastProgressionDecay)}`} />
        <Tool
          text="Clear Last Decay Check"
          onPress={() =>
            viewModel.reset(MemberSettingKey.LastProgressionDecay, 'Successfully Reset Rungmark Decay Check')
          }
        />
      </SettingsSection>
    </>
  );
});

/**
 * The role check covers the training path alone; the recommended category below is drawn without
 * it. Each clear button passes null to the same method that its picker uses, so choosing and
 * clearing take one path through the view model. Category labels come from looking the value up in
 * the enum, which gives back the member's name, such as 'Climbing' for OndeckCategory.Climbing.
 */
const FirstSteps = observer(function FirstSteps({ viewModel }: ToolsProps) {
  return (
    <>
      <RequireRole roles="OnboardingNew">
        <SettingsSection heading="How Would You Like To Train - Growth Experiment">
          <PickerField
            title={tStr('Change Training Path')}
            label={tStr('Training Path')}
            options={named(Object.values(HowWouldYouLikeToTrain))}
            value={viewModel.settings.value(MemberSettingKey.HowWouldYouLikeToTrain)}
            onChange={(path) => void viewModel.setTrainingPath(path)}
          />
          <Tool text="Clear Selected Training Path" onPress={() => viewModel.setTrainingPath(null)} />
        </SettingsSection>
      </RequireRole>
      <SettingsSection heading="Recommended Ondeck Category">
        <PickerField
          title={tStr('Change Category')}
          label={tStr('Recommended Category')}
          options={CATEGORIES.map((value) => ({ value, label: OndeckCategory[value] }))}
          value={viewModel.suggestions.recommendedCategory}
          onChange={(category) => void viewModel.setRecommendedCategory(category)}
        />
        <Tool text="Clear Selected Recommended Category" onPress={() => viewModel.setRecommendedCategory(null)} />
      </SettingsSection>
    </>
  );
});

/**
 * Accepts handlers that return a promise as well as those that return nothing, and drops the
 * result. A handler therefore has to deal with its own failure, as the view model's methods do by
 * going through report.
 */
function Tool({ text, onPress }: { readonly text: string; readonly onPress: () => unknown }) {
  return <Button size="small" text={text} onPress={() => void onPress()} />;
}

const styles = StyleSheet.create({ heading: { marginBottom: 16 } });
