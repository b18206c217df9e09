/*
 * Shows the sections for the rider's names, username, email and password. The names are edited in
 * place: each key updates the form, and leaving the field hands it to the view model. The
 * credentials are only displayed here, and a press on one opens its own side panel. These presses
 * share one time lock, so that quick repeats do not open a panel twice.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import TextField from '@app/components/inputs/TextField';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { type ComponentType, useRef } from 'react';
import { Keyboard } from 'react-native';
import { type AccountProps, FieldRow, OnlineSection, SavingField } from './accountLayout';
import { ChangeEmailPanel, ChangePasswordPanel, ChangeUsernamePanel } from './credentials/changePanels';
import { DisplayField, type DisplayFieldProps } from './DisplayField';

/** The longest name that the web service takes. */
const NAME_LENGTH = 200;
/**
 * In milliseconds, counted from the last press that opened a panel.
 */
const PANEL_PAUSE = 2000;

/** The rider's name, and what the rider signs in with. */
export const IdentitySections = observer(function IdentitySections({ viewModel }: AccountProps) {
  const { form, member } = viewModel;
  const panels = useContainer(SidePanelService);
  // With minus infinity the first press is accepted however early it comes; a start at 0 would
  // refuse it during the first two seconds of the clock. A ref is enough, as nothing drawn depends
  // on the time.
  const lastOpened = useRef(-Infinity);
  // The lock covers all rows: a press on Email 500 ms after one on Username does nothing, while
  // one after 2500 ms opens its panel. An ignored press does not prolong the pause, because the
  // time is stored only after the check. Dismissing the keyboard also takes the focus from a name
  // field, whose blur handler then runs.
  const open = (panel: ComponentType) => {
    if (performance.now() - lastOpened.current < PANEL_PAUSE) return;
    lastOpened.current = performance.now();
    Keyboard.dismiss();
    panels.openPrimary(panel, {});
  };
  // `as const` keeps the field names as literal types, so they can index the form and be passed to
  // `updateModel` and `leave`.
  const names = [
    { field: 'firstName', label: tStr('First Name'), placeholder: tStr('Enter your first name'), kind: 'given-name' },
    { field: 'lastName', label: tStr('Last Name'), placeholder: tStr('Enter your last name'), kind: 'family-name' },
  ] as const;
  return (
    <>
      <OnlineSection viewModel={viewModel} title={tStr('Basic Info')}>
        <FieldRow>
          {names.map(({ field, label, placeholder, kind }) => (
            <SavingField key={field} viewModel={viewModel} field={field}>
              <TextField
                label={label}
                placeholder={placeholder}
                value={form[field]}
                accessibilityLabel={`${label}: ${form[field]}`}
                accessibilityHint={tStr('editable')}
                autoCorrect={false}
                autoComplete={kind}
                maxLength={NAME_LENGTH}
                testID={`${field}Input`}
                onChangeText={(text) => form.updateModel(field, text)}
                onBlur={() => void viewModel.leave(field)}
              />
            </SavingField>
          ))}
        </FieldRow>
        <FieldRow>
          <CredentialRow
            label={tStr('Username')}
            value={member.username}
            placeholder={tStr('Tap to change username')}
            onPress={() => open(ChangeUsernamePanel)}
          />
          <CredentialRow
            label={tStr('Email')}
            value={member.email}
            placeholder={tStr('Tap to change email')}
            onPress={() => open(ChangeEmailPanel)}
          />
        </FieldRow>
      </OnlineSection>
      <OnlineSection viewModel={viewModel} title={tStr('Password')}>
        <FieldRow>
          <CredentialRow
            label={tStr('Password')}
            placeholder="••••••••••••"
            onPress={() => open(ChangePasswordPanel)}
          />
        </FieldRow>
      </OnlineSection>
    </>
  );
});

/**
 * The password row passes no value, so a screen reader hears only "Password", while the dots are
 * drawn as the placeholder. A row with a value is read as label and value together.
 */
function CredentialRow({ onPress, ...field }: DisplayFieldProps & { readonly onPress: () => void }) {
  const label = field.value ? `${field.label}: ${field.value}` : field.label;
  return (
    <TouchableOpacityScrollable accessibilityRole="button" accessibilityLabel={label} onPress={onPress}>
      <DisplayField {...field} />
    </TouchableOpacityScrollable>
  );
}
