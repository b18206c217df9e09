/*
 * Leads through the three legs of a triathlon in one panel. The triathlon model of the manager
 * holds the legs, which of them is current and how far the rider has come; tiles jump between the
 * legs reached so far, and the main button goes on to the next leg or, on the run, submits them
 * all and saves. The event's name is shown for orientation and cannot be edited here.
 */
import { FormErrorMessage } from '@app/components/feedback/FormErrorMessage';
import { FormDivider } from '@app/components/forms/FormDivider';
import { ChoiceTile } from '@app/components/inputs/ChoiceTile';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import TextField from '@app/components/inputs/TextField';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { LEGS } from '@app/domain/events/disciplines';
import { getStageText } from '@app/domain/events/eventTexts';
import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { DescriptionField, DurationField, IntensityFields, SwimFields } from './fields/effortFields';
import { FurtherForm, type FurtherFormProps } from './FurtherForm';
import type { StageFormValues } from './model/stageForms';

/**
 * Matched to LEGS by index, so both must keep the same order and length.
 */
const ICONS = ['swim', 'bicycle', 'run'] as const;

/** Asks for the swim, the bike and the run, one after another. */
export const TriathlonForm = observer(function TriathlonForm({ manager, sidePanelState, onSave }: FurtherFormProps) {
  const { triathlon } = manager;
  const { current, currentIndex, isOnRun, isStored } = triathlon;
  // Bound to the leg of this render, so edits go to the leg on show.
  const field = {
    values: current.values,
    onChange: (changes: Partial<StageFormValues>) => current.updateValues(changes),
  };
  // True only on the run, once it has been submitted, while an earlier leg has errors. Until that
  // first try the button stays enabled. Afterwards it is off and the message at the bottom tells
  // the reason, because the fault is on a leg that is not visible.
  const isHeldByOtherLegs = isOnRun && current.hasSubmitted && triathlon.hasErrorsBeforeRun;

  // On the swim and the bike this only moves on. On the run, onSave waits for submit() to accept
  // the whole triathlon.
  const goOn = () => {
    if (!isOnRun) triathlon.next();
    else if (triathlon.submit()) onSave();
  };
  const saveText = isStored ? tStr('Save') : tStr('Add');
  const buttons = (
    <>
      <SidePanelFooterButton text={tStr('Back')} onPress={() => manager.goBack()} />
      <SidePanelFooterSpacer />
      <FooterActivityButton
        type="primary"
        text={isOnRun ? saveText : tStr('Next')}
        isBusy={sidePanelState.submissionStatus === 'submitting'}
        isDisabled={current.hasErrors || isHeldByOtherLegs}
        onPress={goOn}
      />
    </>
  );
  // While adding, the title follows the leg: index 0 gives Add Swim, 1 Add Bike and 2 Add Run. The
  // assertion holds as long as currentIndex stays within these three.
  const title = isStored ? tStr('Edit Event') : [tStr('Add Swim'), tStr('Add Bike'), tStr('Add Run')][currentIndex]!;

  // Tiles past reachedIndex are disabled: with a reachedIndex of 1, swim and bike can be chosen
  // but not the run. The key on the fields' fragment mounts new inputs for each leg, so none keeps
  // the text of another.
  return (
    <FurtherForm manager={manager} title={title} form={current} sidePanelState={sidePanelState} buttons={buttons}>
      <View>
        <TextField label={tStr('Name')} editable={false} value={manager.eventForm.values.name} />
      </View>
      <RadioGroup style={styles.legs}>
        {LEGS.map((type, index) => (
          <ChoiceTile
            key={type}
            icon={ICONS[index]}
            name={getStageText(type)}
            isSelected={index === currentIndex}
            isDisabled={index > triathlon.reachedIndex}
            onPress={() => triathlon.select(index)}
          />
        ))}
      </RadioGroup>
      <FormDivider heading={tStr('Details')} />
      <Fragment key={currentIndex}>
        <DurationField {...field} />
        {current.values.type === ActivityType.Swimming ? <SwimFields {...field} /> : <IntensityFields {...field} />}
        <DescriptionField {...field} />
      </Fragment>
      {isHeldByOtherLegs && <FormErrorMessage text={tStr('Please fix invalid inputs in swim and/or bike.')} />}
    </FurtherForm>
  );
});

const styles = StyleSheet.create({
  legs: { flexDirection: 'row', gap: 8 },
});
