/*
 * Draws three sections of the account settings: personal info, cycle tracking and preferences.
 * Inputs read their values from the view model's form. A choice in a picker goes straight to a
 * view model method, while typed text goes into the form first and is handed over for saving on
 * blur, so there is no submit button. SavingField wraps each input to show its error and saved
 * mark, and OnlineSection blocks the inputs without a connection. The gender in the form links the
 * sections: Custom adds a text field, and Female is one of the two conditions for cycle tracking.
 */
import Button from '@app/components/buttons/Button';
import TextField from '@app/components/inputs/TextField';
import { Tooltip, TooltipText, TooltipTitle } from '@app/components/inputs/Tooltip';
import { TooltipTriggerIcon } from '@app/components/inputs/TooltipTriggerIcon';
import { PickerField } from '@app/components/picker/PickerField';
import { useContainer } from '@app/core/container/useContainer';
import { GenderId } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { BirthDateField } from '@app/widgets/member/BirthDateField';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { type AccountProps, FieldRow, OnlineSection, SavingField } from './accountLayout';

/** In milliseconds. A picker that has closed gives the focus back to its own field, so another field has to wait. */
const PICKER_CLOSING = 400;

/**
 * The date of birth is passed on as the rider picks it, even when it is incomplete or impossible.
 * The view model decides whether it can be saved, and SavingField shows the error under the field
 * name dateOfBirth, although the form keeps the value as birthDate.
 */
export const PersonalInfo = observer(function PersonalInfo({ viewModel }: AccountProps) {
  const { form } = viewModel;
  const help = (
    <Tooltip trigger={<TooltipTriggerIcon name="support" />}>
      <TooltipTitle text={tStr('Why Ask for Gender and Date of Birth?')} />
      <TooltipText
        text={tStr(
          "The better we understand you as an athlete, the more effectively we can customize training to your individual needs. Rest assured, your privacy is important to us, and we'll never share your personal information.",
        )}
      />
    </Tooltip>
  );
  // FieldRow places only its first two children on a tablet. The gender text field therefore
  // shares a column with the gender picker; as a third child of the row it would not be drawn
  // there.
  return (
    <OnlineSection viewModel={viewModel} title={tStr('Personal Info')} help={help}>
      <FieldRow>
        <View style={styles.column}>
          <SavingField viewModel={viewModel} field="genderId">
            <PickerField
              title={tStr('Gender')}
              placeholder={tStr('Select Gender')}
              options={viewModel.genders.map(({ id, name }) => ({ value: id, label: name }))}
              value={form.genderId}
              isDisabled={viewModel.isSaved('genderId')}
              onChange={(genderId) => void viewModel.pickGender(genderId)}
            />
          </SavingField>
          {form.genderId === GenderId.Custom && <GenderIdentity viewModel={viewModel} />}
        </View>
        <SavingField viewModel={viewModel} field="dateOfBirth">
          <BirthDateField value={form.birthDate} onChange={(date) => void viewModel.pickBirthDate(date)} />
        </SavingField>
      </FieldRow>
    </OnlineSection>
  );
});

/**
 * Exists only while the form's gender is Custom, so picking Custom mounts it and picking another
 * gender removes it. Each keystroke only updates the form; leaving the field is what asks the view
 * model to save the gender together with its text.
 */
const GenderIdentity = observer(function GenderIdentity({ viewModel }: AccountProps) {
  const { form } = viewModel;
  const input = useRef<TextInput>(null);
  // The gender is dirty from the moment it is picked until it is stored. A member whose stored
  // gender is already Custom opens the screen with a clean key, so the field does not take the
  // focus and bring up the keyboard unasked.
  const isJustPicked = form.dirtyKeys.includes('genderId');
  // The cleanup cancels the pending focus if the field disappears, or the gender stops being
  // dirty, before the delay is over. The dependency keeps typing from starting the timer again.
  useEffect(() => {
    if (!isJustPicked) return;
    const timer = setTimeout(() => input.current?.focus(), PICKER_CLOSING);
    return () => clearTimeout(timer);
  }, [isJustPicked]);
  // Without the fallback, a gender text that was never set would be read out in the accessibility
  // label as the word "null" or "undefined".
  const value = form.genderCustomText ?? '';
  return (
    <SavingField viewModel={viewModel} field="genderCustomText">
      <TextField
        ref={input}
        label={tStr('Gender Identity')}
        placeholder={tStr('Enter your gender here')}
        value={value}
        accessibilityLabel={`${tStr('Gender Identity')}: ${value}`}
        accessibilityHint={tStr('editable')}
        onChangeText={(text) => form.updateModel('genderCustomText', text)}
        onBlur={() => void viewModel.leaveGenderIdentity()}
      />
    </SavingField>
  );
});

/**
 * Follows the gender in the form, not the one stored for the member, so the section reacts as soon
 * as the picker above changes. The role is required as well: a member without it sees nothing,
 * whatever the gender.
 */
export const CycleTracking = observer(function CycleTracking({ viewModel }: AccountProps) {
  const { form, member } = viewModel;
  // Has to stay above the early return. Hooks must run in the same order on each render, and the
  // condition below can change while the component is mounted.
  const navigation = useContainer(NavigationService);
  if (!member.hasRole(Roles.MCT) || form.genderId !== GenderId.Female) return null;
  // The settings button stands outside OnlineSection, so it is neither dimmed nor blocked without
  // a connection. The picker works with strings and the form with a boolean: 'tracking' is stored
  // as true, and 'not tracking' as false.
  return (
    <View style={styles.column}>
      <OnlineSection viewModel={viewModel} title={tStr('Menstrual Cycle Tracking')}>
        <FieldRow>
          <SavingField viewModel={viewModel} field="isMCT">
            <PickerField
              title={tStr('Update Settings')}
              options={[
                { value: 'tracking', label: tStr('Tracking') },
                { value: 'not tracking', label: tStr('Not Tracking') },
              ]}
              value={form.isMCT ? 'tracking' : 'not tracking'}
              isDisabled={viewModel.isSaved('isMCT')}
              onChange={(choice) => void viewModel.pick('isMCT', choice === 'tracking')}
            />
          </SavingField>
        </FieldRow>
      </OnlineSection>
      {form.isMCT && (
        <FieldRow>
          <Button
            stretch
            text="Menstrual Cycle Tracking Settings"
            icon="arrow-right"
            iconSide="right"
            onPress={() => navigation.navigate(ROUTES.MCT_ONBOARDING)}
          />
        </FieldRow>
      )}
    </View>
  );
});

/**
 * Values for the picker options only. The form keeps a boolean, so a choice is turned into
 * isMetric before it leaves this component.
 */
enum Units {
  Metric = 'metric',
  Imperial = 'imperial',
}

/**
 * Units go through pickUnits rather than the general pick, because the form shows the weight in
 * the chosen unit: 70 kg has to become 154.3 when the rider changes to imperial.
 */
export const Preferences = observer(function Preferences({ viewModel }: AccountProps) {
  const { form, timezoneService } = viewModel;
  // The map builds a new array on each render, so adding a zone to it below does not change the
  // list that the service holds.
  const zones = timezoneService.timezones.map((zone) => ({ value: zone.tzdbIdentifier, label: zone.displayName }));
  // Adds the member's own zone if the list has not arrived, or does not contain that zone.
  if (form.tzdbIdentifier && !zones.some(({ value }) => value === form.tzdbIdentifier))
    zones.unshift({ value: form.tzdbIdentifier, label: form.tzdbIdentifier });
  // A picker is disabled while its field counts as just saved, which keeps a second choice from
  // following before the mark has gone.
  return (
    <OnlineSection viewModel={viewModel} title={tStr('Preferences')}>
      <FieldRow>
        <SavingField viewModel={viewModel} field="isPrivate">
          <PickerField
            title={tStr('Account Type')}
            options={[
              { value: 'private', label: tStr('Private') },
              { value: 'public', label: tStr('Public') },
            ]}
            value={form.isPrivate ? 'private' : 'public'}
            isDisabled={viewModel.isSaved('isPrivate')}
            onChange={(type) => void viewModel.pick('isPrivate', type === 'private')}
          />
        </SavingField>
        <SavingField viewModel={viewModel} field="isMetric">
          <PickerField
            title={tStr('Units')}
            options={[
              { value: Units.Metric, label: tStr('Metric (kg/km)') },
              { value: Units.Imperial, label: tStr('Imperial (lbs/mi)') },
            ]}
            value={form.isMetric ? Units.Metric : Units.Imperial}
            isDisabled={viewModel.isSaved('isMetric')}
            onChange={(units) => void viewModel.pickUnits(units === Units.Metric)}
          />
        </SavingField>
      </FieldRow>
      <FieldRow>
        <SavingField viewModel={viewModel} field="tzdbIdentifier">
          <PickerField
            title={tStr('Timezone')}
            options={zones}
            value={form.tzdbIdentifier}
            isDisabled={viewModel.isSaved('tzdbIdentifier')}
            onChange={(zone) => void viewModel.pick('tzdbIdentifier', zone)}
          />
        </SavingField>
      </FieldRow>
    </OnlineSection>
  );
});

/**
 * The same gap as the columns and rows of accountLayout, so that a nested column keeps the spacing
 * around it.
 */
const styles = StyleSheet.create({
  column: { gap: 16 },
});
