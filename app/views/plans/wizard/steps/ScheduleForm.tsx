/*
 * Lets the rider set the training days of a previewed plan, either as one default week or block by
 * block, and sends the result to review. The outer form enters the schedule and mounts the inner
 * one once a plan exists. The inner one owns the block editor, whose plan input carries the edits.
 * Reviewing, switching to masters and holding edits all hand that same input back to the
 * blueprint, while block changes travel the other way, into the editor.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import type { PreviewedPlan } from '@app/domain/plans/custom/PlanPreview';
import type { SchedulingBlock } from '@app/domain/plans/custom/SchedulingBlock';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { PlanOptionPicker, VolumePicker } from '../../block/blockPickers';
import { useSchedulingBlockUpdateForm } from '../../block/useSchedulingBlockUpdateForm';
import { DragAndDropContainer } from '../../days/DragAndDropContainer';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { box, RecommendedLabel } from '../BoxButton';

/**
 * The comparison is inclusive, so the fiftieth birthday itself already brings the recommendation.
 */
const MASTERS_AGE = 50;

/**
 * Taken from the hook, so the blocks' prop follows whatever the editor returns.
 */
type BlockEditor = ReturnType<typeof useSchedulingBlockUpdateForm>;

export const ScheduleForm = observer(function ScheduleForm() {
  const blueprint = useBlueprint();
  // The arrow passes on what enterSchedule returns, and React would run a returned function as the
  // cleanup. Layout effects of children run first, so when a plan is there at mount, the inner
  // form's holdEdits comes before this call.
  useLayoutEffect(() => blueprint.enterSchedule(), [blueprint]);
  const { plan } = blueprint;
  // The masters switch brings another plan, with which the editor of single blocks has to start again.
  return plan && <Schedule key={String(plan.Input.useMastersPlan)} plan={plan} />;
});

/**
 * The plan prop is what the editor starts from. Later edits are found in editor.data, so code that
 * needs the current state has to read it there.
 */
const Schedule = observer(function Schedule({ plan }: { readonly plan: PreviewedPlan }) {
  const blueprint = useBlueprint();
  const editor = useSchedulingBlockUpdateForm(plan, blueprint.customPlanId);
  const { canEditBlocks, form } = blueprint;
  // These are the form's values. The recovery text follows the form's masters switch at once,
  // whereas the editor starts again when the plan's own input changes.
  const { customizeBlocks, useMastersPlan } = form.values;
  const edited = editor.data.plan.Input;
  const review = () => void blueprint.review(edited);
  // Runs again whenever the editor brings another input object, so the blueprint hears of each
  // edit before the screen is painted, not just when the rider presses the review button.
  useLayoutEffect(() => blueprint.holdEdits(edited), [blueprint, edited]);

  return (
    <BlueprintPage
      title={tStr('Schedule (noun)')}
      description={tStr("Customize your plan's daily training settings.")}
      isLoading={editor.isLoading}
      buttons={<BlueprintFooterButton text={tStr('Review Plan')} isDisabled={editor.isLoading} onPress={review} />}
    >
      <MastersPanel onChange={(isOn) => void blueprint.setMasters(isOn, edited)} />
      {form.isTriPlan && (
        <BodyText>
          {tStr('Recovery Every')} <BodyText weight="bold" text={useMastersPlan ? tStr('3rd') : tStr('4th')} />{' '}
          {tStr('Week')}
        </BodyText>
      )}
      {!customizeBlocks && (
        <DragAndDropContainer
          isInBlueprint
          weekdays={blueprint.defaultSchedulingBlock.weekdays}
          onChange={(change) => blueprint.changeDefaultWeek(change)}
        />
      )}
      {canEditBlocks && (
        <SwitchRow
          label={tStr('Set training days and volume for each block')}
          value={customizeBlocks}
          onValueChange={(isOn) => form.updateValues({ customizeBlocks: isOn })}
        />
      )}
      {canEditBlocks &&
        customizeBlocks &&
        editor.data.blocks.map((block) => <Block key={block.dates.from.valueOf()} block={block} editor={editor} />)}
    </BlueprintPage>
  );
});

/**
 * Reads the switch from the form but leaves the change to its parent, because setMasters also
 * needs the edited input, which the parent's editor holds.
 */
const MastersPanel = observer(function MastersPanel({ onChange }: { readonly onChange: (isOn: boolean) => void }) {
  const { form, today } = useBlueprint();
  const dateOfBirth = useContainer(MemberService).member?.dateOfBirth;
  // Without a member or a date of birth there is no recommendation, yet the switch works as usual.
  // Age merely adds the label and never turns the switch on.
  const isOver50 = !!dateOfBirth && today.diff(toStoredDay(dateOfBirth), 'years') >= MASTERS_AGE;
  const explanation = form.isTriPlan
    ? tStr(
        'Masters triathlon plans are designed for any athlete who needs extra recovery.  They include a recovery week every 3rd week, while non-Masters plans include recovery every 4th week.',
      )
    : tStr(
        "Masters plans include fewer intense intervals each week. They're ideal for any athlete who needs extra recovery from tough workouts.",
      );
  return (
    <View style={box}>
      {isOver50 && <RecommendedLabel color="green" />}
      <SwitchRow label={tStr('Make it a Masters Plan')} value={form.values.useMastersPlan} onValueChange={onChange} />
      <BodyText level="small" text={explanation} />
    </View>
  );
});

/**
 * The start day identifies the block in each call to the editor and is its list key as well, so
 * two blocks must not start on the same day. Option and volume changes request a new preview,
 * while changed weekdays take the editor's separate path. Not being an observer, this component
 * redraws along with its parent.
 */
function Block({ block, editor }: { readonly block: SchedulingBlock; readonly editor: BlockEditor }) {
  const { withLocale } = useDateFormatter();
  const { from, displayedToDate } = block.dates;
  return (
    <View testID="planBlock">
      <PlanOptionPicker
        block={block}
        heading={block.title}
        onChange={(planId) => void editor.handleRequestPreviewChange({ planId }, false, from)}
      />
      <View style={styles.details}>
        <BodyText level="small" text={`${withLocale(from, 'll')}–${withLocale(displayedToDate, 'll')}`} />
        <VolumePicker
          title={tStr('Volume')}
          selectedValue={block.volume}
          onChange={(volume) => void editor.handleRequestPreviewChange({ volume }, true, from)}
        />
      </View>
      <DragAndDropContainer
        isInBlueprint
        weekdays={block.weekdays}
        onChange={(change) => editor.handleWeekChange(change, from)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  details: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 24, marginBottom: 8 },
});
