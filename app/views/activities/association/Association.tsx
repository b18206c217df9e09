/*
 * Draws the box that ties a completed ride or activity to a planned one. Association obtains the
 * view model and passes it to the picker, so both read the same match, candidates and busy flag. A
 * choice in the picker calls the view model, whose observable changes then redraw these observer
 * components. Editing the planned activity takes another way, through a side panel.
 */
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Loading } from '@app/components/feedback/Loading';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem } from '@app/components/picker/PickerItem';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { EditMiscActivity, MISC_ACTIVITY_FORM_KEY } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AssociationViewModel, type Completed } from './AssociationViewModel';

export interface AssociationProps {
  readonly completed: Completed;
  /**
   * Called only when there is a match, so it need not handle an empty one.
   */
  readonly renderMatch: (matched: PlannedActivity) => ReactNode;
  /** As "No associated ride...". */
  readonly noMatchText: string;
  /** Follows "Mark as", as "unplanned ride". */
  readonly unplannedText: string;
}

/** Shows which planned activity a completed one fulfils, and lets the rider choose another or none. */
export const Association = observer(function Association(props: AssociationProps) {
  const { viewModel } = useViewModel(AssociationViewModel, props.completed);
  // Read inside the observer, so that a change to the match, the candidates or the flag draws the
  // box again.
  const { matched, activities, isUpdating } = viewModel;
  // Editing is offered only for a match that has no workoutId and is not an open ride. The picker
  // is left out when it would have no items; with a match it stays even if the day's list is
  // empty, because the match can still be marked as unplanned. The loading layer comes last in the
  // box, so it lies over the content while an update runs.
  return (
    <View testID="association" style={styles.section}>
      <Heading text={tStr('Associated With')} level="7" />
      <View aria-busy={isUpdating} style={styles.box}>
        {matched && props.renderMatch(matched)}
        <View style={styles.strip}>
          {!matched && <BodyText text={props.noMatchText} level="small" color="grey9" style={styles.noMatch} />}
          {matched && !matched.workoutId && !matched.isOpenRide && <EditOriginalButton plannedActivity={matched} />}
          {(matched || activities.length > 0) && (
            <AssociationPicker viewModel={viewModel} unplannedText={props.unplannedText} />
          )}
        </View>
        {isUpdating && <Loading isTranslucent backgroundColor="grey3" spinnerSize={24} />}
      </View>
    </View>
  );
});

const EditOriginalButton = observer(function EditOriginalButton(props: { readonly plannedActivity: PlannedActivity }) {
  const click = useClick();
  const panels = useContainer(SidePanelService);
  // The props object goes to the panel as it is, so the name plannedActivity has to suit both this
  // button and EditMiscActivity.
  const edit = click('edit', () => panels.openSlideOut(EditMiscActivity, props, MISC_ACTIVITY_FORM_KEY));
  return (
    <Button
      type="basic"
      size="small"
      icon="edit"
      text={tStr('Edit Original')}
      textStyle={styles.small}
      onPress={edit}
    />
  );
});

interface AssociationPickerProps extends Pick<AssociationProps, 'unplannedText'> {
  /**
   * Passed down rather than obtained again, so that an update started in the picker also shows in
   * the box around it.
   */
  readonly viewModel: AssociationViewModel;
}

const AssociationPicker = observer(function AssociationPicker({ viewModel, unplannedText }: AssociationPickerProps) {
  // The match is looked up among all planned activities, but the items cover only one day. A match
  // from another day therefore sets selectedValue to an id that no item has.
  const { matched, activities, isUpdating } = viewModel;
  // Serves as the visible text and as the accessibility label, which keeps the two the same.
  const caption = matched ? tStr('Change Association') : tStr('Match');
  // Used twice below: the item's label needs one plain string, while its visible text sets the
  // last words in bold.
  const markAs = tStr('Mark as');
  // Each item acts through its own onPress, and selectedValue only follows the match. Choosing an
  // activity that belongs to another ride thus leaves the selection alone until the rider
  // confirms. The promises can be dropped because the view model catches and reports a failed
  // update itself.
  return (
    <BasicPicker
      title={matched ? tStr('Association') : tStr('Associate with:')}
      accessibilityLabel={caption}
      selectedValue={matched?.id}
      isDisabled={isUpdating}
      containerStyle={styles.picker}
      inputRenderer={() => (
        <>
          <BodyText text={caption} level="micro" weight="semibold" />
          <Icon name="arrow-down" size={10} />
        </>
      )}
    >
      {activities.map((activity) => (
        <PickerItem
          key={activity.id}
          value={activity.id}
          label={activity.name}
          onPress={() => void viewModel.updateMatch(activity)}
        />
      ))}
      {matched && (
        <PickerItem
          value="unplanned"
          label={`${markAs} ${unplannedText}`}
          onPress={() => void viewModel.markUnplanned(matched)}
        >
          <BodyText level="small">
            {markAs} <BodyText text={unplannedText} level="small" weight="semibold" color="grey15" />
          </BodyText>
        </PickerItem>
      )}
    </BasicPicker>
  );
});

/**
 * The automatic left margin pushes the picker to the right end of the strip, whether a button, a
 * text or nothing stands before it.
 */
const styles = StyleSheet.create({
  section: { gap: 8 },
  box: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey5 },
  strip: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', backgroundColor: colors.grey4 },
  noMatch: { flex: 1, paddingVertical: 11, paddingLeft: 12 },
  small: { fontSize: 12 },
  picker: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: MIN_TOUCH_SIDE,
    marginLeft: 'auto',
    paddingHorizontal: 12,
  },
});
