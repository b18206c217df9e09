/*
 * Shows one event of the plan with its days, priority, race type and any stages or legs. The card
 * holds no state and changes no event: its menu, button and rows call back to the parent. Whether
 * the event is a stage race decides how its dates are written, how its parts are named and whether
 * stages can be added.
 */
import Button from '@app/components/buttons/Button';
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import { getDisciplineText, getRaceText, getStageText } from '@app/domain/events/eventTexts';
import { isStageRace, type PlanEvent, type PlanEventStage } from '@app/domain/scheduling/PlanEvent';
import moment from 'moment';
import { StyleSheet, View } from 'react-native';
import { daysOfEvent } from '../blueprintRules';
import { box, BoxFigure } from '../BoxButton';

export interface EventCardProps {
  readonly event: PlanEvent;
  readonly onEdit: () => void;
  readonly onDelete: () => void;
  /**
   * Offered for stage races alone, in the menu and, once there are stages, also above their list.
   */
  readonly onStageAdd: () => void;
  /**
   * Also called for the legs of an event that is not a stage race.
   */
  readonly onStageEdit: (stage: PlanEventStage) => void;
}

/**
 * The rest object gathers onEdit, onDelete and onStageAdd. The menu items use these names as their
 * values, and the picker calls the one chosen, so a renamed prop needs the same change in its
 * PickerItem.
 */
export function EventCard({ event, onStageEdit, ...actions }: EventCardProps) {
  const { withLocale } = useDateFormatter();
  // Not the same as having entries in stages, since a triathlon can have legs there. Those are
  // labelled by activity type, because they are parts of one race, while real stages show their
  // own names.
  const hasStages = isStageRace(event.type);
  const days = daysOfEvent(event);
  // A stage race shows its first and last day, whatever the order of its stages: days 61 and 60
  // read as 60 - 61. Another event has one day, or an empty text if it has no date.
  const shownDays = hasStages ? [moment.min(days), moment.max(days)] : days;
  return (
    <View testID="eventCard" style={[box, styles.card]}>
      <View style={styles.row}>
        <View style={styles.fill}>
          <Heading level="6" text={event.name} />
          <BodyText level="small" text={shownDays.map((day) => withLocale(day, 'll')).join(' - ')} />
        </View>
        <BasicPicker
          title={tStr('Frequency')}
          accessibilityLabel={`${tStr('More')}, ${event.name}`}
          testID="eventMenu"
          containerStyle={styles.more}
          inputRenderer={() => <Icon name="more" size={20} color="grey12" />}
          onSelectedValueChange={(action: keyof typeof actions) => actions[action]()}
        >
          {hasStages && <PickerItem value="onStageAdd" label={tStr('Add Stage')} />}
          <PickerItem value="onEdit" label={tStr('Edit Event')} />
          <PickerItem value="onDelete" label={tStr('Delete Event')} />
        </BasicPicker>
      </View>
      <View style={styles.figures}>
        <BoxFigure value={getRaceText(event.race)} caption={tStr('Priority')} />
        <BoxFigure value={getDisciplineText(event.type)} caption={tStr('Race Type')} />
      </View>
      {event.stages.length > 0 && (
        <View style={styles.stages}>
          {hasStages && (
            <View style={styles.row}>
              <CapsLabel level="small" text={tStr('Stages')} style={styles.fill} />
              <Button type="basic" size="small" icon="plus" text={tStr('Add Stage')} onPress={actions.onStageAdd} />
            </View>
          )}
          {event.stages.map((stage, index) => (
            <TouchableOpacityScrollable
              key={stage.id}
              role="button"
              onPress={() => onStageEdit(stage)}
              style={[styles.row, styles.stage, index % 2 === 0 && styles.shaded]}
            >
              <BodyText
                level="small"
                numberOfLines={1}
                text={hasStages ? stage.name : getStageText(stage.type)}
                style={styles.fill}
              />
              <Icon name="edit" size={16} color="grey9" />
            </TouchableOpacityScrollable>
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * The menu and the stage rows take at least MIN_TOUCH_SIDE, since their icons of 20 and 16 would
 * be too small to press. Shading starts with the first row and then falls on every second one.
 */
const styles = StyleSheet.create({
  card: { gap: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  fill: { flex: 1 },
  more: { width: MIN_TOUCH_SIDE, height: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
  figures: { flexDirection: 'row', gap: 32 },
  stages: { paddingTop: 8, borderTopWidth: 1, borderTopColor: colors.grey5 },
  stage: { minHeight: MIN_TOUCH_SIDE, paddingHorizontal: 12 },
  shaded: { backgroundColor: colors.grey4 },
});
