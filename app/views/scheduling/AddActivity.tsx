/*
 * Shows a side panel with one button for each kind of entry and opens the matching form or list
 * for the chosen date. Most buttons go through guarded, which puts a warning sheet before the form
 * on a red day. The forms report back through callbacks made here: after a workout without a plan
 * or an event, finish moves the calendar and closes the panels, while an annotation moves the
 * calendar and then may ask about adapting the training plan. Ondeck is the exception that leaves
 * for another screen.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClick } from '@app/components/analytics/useClick';
import { spokenName } from '@app/components/buttons/spokenName';
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SIDE_PANEL_CLOSE_DURATION, SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { ActivityType, DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import {
  type AddActivityProps,
  AddMenstrualCycleTrackingSymptom,
  CalendarTrainingPlans,
  CreateAnnotation,
  type CreateAnnotationProps,
  CreateEvent,
} from '@app/slots/scheduling';
import { CalendarWorkouts } from '@app/slots/workouts';
import { OndeckIcon } from '@app/widgets/calendar-cards/cardIcons';
import { useDaylampBottomSheet } from '@app/widgets/day-colors/DaylampBottomSheet';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps } from 'react-native';
import { CreateMiscActivity } from './activity/miscActivityPanels';
import { useTimeOffAdaptation } from './useTimeOffAdaptation';

/** Lists all that can be added to a day. When a form has succeeded, the calendar moves to the new entry. */
export const AddActivity = observer(function AddActivity({ date, scrollToDate, daylampColor }: AddActivityProps) {
  useSendScreenViewEvent('add_activity');
  const panels = useContainer(SidePanelService);
  const navigation = useContainer(NavigationService);
  const click = useClick();
  const [isDlEnabled] = useMemberSetting(MemberSettingKey.isDlEnabled);
  const warn = useDaylampBottomSheet();
  const offerAdaptation = useTimeOffAdaptation();

  // Builds a press handler and does not open anything by itself. The colour is tested when the
  // button is pressed, and the action is either run at once or handed to the warning sheet.
  const guarded = (clickLabel: string, open: () => void) =>
    click(clickLabel, () => {
      // Both conditions must hold for a warning: the setting is on and the day is red. A yellow
      // day or a day without a colour opens the form directly.
      if (!isDlEnabled || daylampColor !== DayColor.Red) return open();
      const onClose = () => panels.closePrimary();
      // The form's opener becomes the sheet's secondary action, the "Add Anyway" button, so
      // nothing opens until the rider confirms.
      warn({ daylampColor, secondaryActionText: 'add-activity', secondaryAction: open, onClose });
    });

  // The date is passed as separate numbers, and the month counts from zero: 12 June 2024 is passed
  // as 5, 2024, 12.
  const scrollTo = (day: DateTime, source: string) => scrollToDate(day.month(), day.year(), day.date(), source);
  // Without a day the calendar stays where it is, but the panels still close.
  const finish = (day: DateTime | undefined, source: string) => {
    if (day) scrollTo(day, source);
    panels.closeAll();
  };
  // The sports and "Other" share one form, and activityType is what sets them apart. The calendar
  // moves to the date of the created activity, which the rider may have changed in the form.
  const addMisc = (clickLabel: string, activityType: ActivityType) =>
    guarded(clickLabel, () =>
      panels.openPrimary(CreateMiscActivity, {
        date,
        activityType,
        onSuccess: (created) => finish(created.date, 'CreateMiscActivity'),
      }),
    );
  const onEventAdded = (event: PlanEvent) => {
    // The empty array makes flatMap drop stages without a date, so stages on 14 June, on no date
    // and on 12 June give two days.
    const stageDays = event.stages.flatMap((stage) => stage.date ?? []);
    // The calendar moves to the earliest stage, 12 June in that example. The length has to be
    // checked first, because moment.min of an empty list returns the current time and not the
    // event's date.
    finish(stageDays.length > 0 ? moment.min(stageDays) : event.date, 'CreateEvent');
  };
  // Unlike finish, this leaves the panels open. The returned promise lets the form wait until the
  // question about the plan, if one is asked, has been answered.
  const onCreateSuccess: CreateAnnotationProps['onCreateSuccess'] = ({ annotation, customPlanId }) => {
    scrollTo(annotation.date, 'CreateAnnotation');
    return offerAdaptation(annotation, customPlanId);
  };
  // Navigation starts first and the panels are closed only after SIDE_PANEL_CLOSE_DURATION has
  // passed.
  const goToOndeck = () => {
    navigation.navigate(ROUTES.ONDECK);
    setTimeout(() => panels.closeAll(), SIDE_PANEL_CLOSE_DURATION);
  };

  // The Ondeck, menstrual tracking and annotation entries do not use guarded, so a red day brings
  // no warning before them. Menstrual tracking is also shown only to members with its role.
  return (
    <BasicSidePanel scroll fullSize title={tStr('Add Activity')}>
      <ActivityButton
        name={tStr('Suggested Ondeck Workout')}
        icon="ondeck"
        accessibilityLabel={tStr('Go to Ondeck')}
        onPress={click('suggested_ondeck_workout', goToOndeck)}
      />
      <ActivityButton
        name={tStr('Workout')}
        icon="vl"
        accessibilityLabel={tStr('View Workouts to Add')}
        onPress={guarded('workout', () => panels.openPrimary(CalendarWorkouts, { date }))}
      />
      <ActivityButton
        name={tStr('Training Plan')}
        icon="workout-instructions"
        accessibilityLabel={tStr('View Training Plans to Add')}
        onPress={guarded('training_plan', () => panels.openPrimary(CalendarTrainingPlans, { date }))}
      />
      <ActivityButton
        name={tStr('Bike')}
        icon="bicycle"
        accessibilityLabel={tStr('Add ride workout')}
        onPress={addMisc('bike', ActivityType.Cycling)}
      />
      <ActivityButton
        name={tStr('Run')}
        icon="run"
        accessibilityLabel={tStr('Add Run workout')}
        onPress={addMisc('run', ActivityType.Running)}
      />
      <ActivityButton
        name={tStr('Swim')}
        icon="swim"
        accessibilityLabel={tStr('Add swim workout')}
        onPress={addMisc('swim', ActivityType.Swimming)}
      />
      <RequireRole roles={Roles.MCT}>
        <ActivityButton
          name={tStr('Menstrual Cycle Tracking')}
          icon="menstrual-tracking"
          accessibilityLabel={tStr('Add Menstrual Symptom')}
          onPress={() => panels.openPrimary(AddMenstrualCycleTrackingSymptom, { date })}
        />
      </RequireRole>
      <ActivityButton
        name={tStr('Event')}
        icon="race"
        accessibilityLabel={tStr('Add event')}
        onPress={guarded('event', () => panels.openPrimary(CreateEvent, { date, onSuccess: onEventAdded }))}
      />
      <ActivityButton
        name={tStr('Other')}
        icon="cross-training"
        accessibilityLabel={tStr('Add other workout')}
        onPress={addMisc('other', ActivityType.Other)}
      />
      <ActivityButton
        name={tStr('Annotation')}
        icon="edit"
        accessibilityLabel={tStr('Add annotation')}
        onPress={click('add_annotation', () => panels.openPrimary(CreateAnnotation, { date, onCreateSuccess }))}
      />
    </BasicSidePanel>
  );
});

interface ActivityButtonProps extends TouchableOpacityProps {
  readonly name: string;
  /**
   * Optional in TouchableOpacityProps, but required here, so that each row has a spoken
   * description besides its visible name.
   */
  readonly accessibilityLabel: string;
  /**
   * 'ondeck' is not a glyph of the icon font, so ActivityButton draws it with a component of its
   * own.
   */
  readonly icon: GlyphName | 'ondeck';
}

/**
 * The remaining props are spread before style, so a style given by the caller has no effect and
 * the rows keep one look.
 */
function ActivityButton({ name, icon, accessibilityLabel, ...rest }: ActivityButtonProps) {
  return (
    <TouchableOpacity
      role="button"
      accessibilityLabel={spokenName(name, accessibilityLabel)}
      activeOpacity={0.6}
      {...rest}
      style={styles.row}
    >
      <BodyText level="small" weight="semibold" text={name} style={styles.name} />
      {icon === 'ondeck' ? <OndeckIcon size={18} /> : <Icon name={icon} size={20} />}
    </TouchableOpacity>
  );
}

/**
 * The name takes up the free width, which pushes the icon to the far edge. The negative
 * outlineOffset draws the outline inside the row.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingHorizontal: 24,
    borderBottomWidth: 1,
    borderBottomColor: colors.grey4,
    outlineOffset: -2,
  },
  name: { flex: 1 },
});
