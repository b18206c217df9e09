/*
 * Lets the logged-in member change email, username or password, each in a side panel of its own. A
 * panel gives its initial values, a validator and a save function to `useChangeForm`, which
 * returns ready props for the panel and, by name, for its fields. The Update button and the
 * keyboard's submit key both lead through `form.submit` to the save function, which calls
 * `CredentialChanges`. The field names tie the parts together: they key the values and the errors,
 * and with "Input" added they form the test IDs by which `Fields` finds the field to focus.
 */
import { UrlService } from '@app/api/UrlService';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import LinkText from '@app/components/buttons/LinkText';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { type FormErrors, type FormOptions, useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { CredentialChanges } from '@app/domain/session/CredentialChanges';
import { PasswordInput } from '@app/widgets/credentials/PasswordInput';
import { UsernameInput } from '@app/widgets/credentials/UsernameInput';
import { focusFirst } from '@platform/focus/focusFirst';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { emailError, newPasswordError, usernameError } from './credentialRules';

/**
 * Taken by the email and username panels. The password panel has no props and hands no `onSave` to
 * `useChangeForm`.
 */
export interface ChangePanelProps {
  /** Called after a successful change. */
  readonly onSave?: () => void;
}

/** Gives the props of the panel, and those of each of its fields. */
function useChangeForm<Name extends string>(
  initialValues: Record<Name, string>,
  validate: (values: Record<Name, string>) => FormErrors<Record<Name, string>>,
  save: (changes: CredentialChanges, values: Record<Name, string>) => Promise<void>,
  onSave?: () => void,
  tidy?: FormOptions<Record<Name, string>>['tidy'],
) {
  // Resolved here and handed to `save`, so the panels' save functions stay plain functions that
  // call no hook.
  const changes = useContainer(CredentialChanges);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const form = useForm({
    initialValues,
    validate,
    tidy,
    // An accepted change is a success even if the connection is lost right after it.
    onSubmit: async (values) => {
      // `save` resolves without a value. Mapping that to `true` gives an accepted change a truthy
      // result; without it the check below could not tell success from no result.
      const isAccepted = await runFormSubmitFn(() => save(changes, values).then(() => true));
      // Runs after the awaited save, so a caller that closes the panel here does not do so while
      // the request is pending.
      if (isAccepted) onSave?.();
      return isAccepted;
    },
  });
  // `void` drops the promise, since the button and the text field expect a handler that returns
  // nothing.
  const submit = () => void form.submit();
  // `as const` keeps 'success-only' a literal type; otherwise it would widen to `string`.
  const footer = { type: 'success-only', button2: { text: tStr('Update'), onPress: submit } } as const;
  return {
    form,
    panel: { formState: form, sidePanelState, footer },
    // `Name` is inferred from the initial values, so a misspelt field name fails to compile. For
    // 'newEmail' the test ID becomes "newEmailInput".
    field: (name: Name) => ({
      value: form.values[name],
      testID: `${name}Input`,
      // Copies the current values and replaces one of them, so typing a new password leaves the
      // current password as entered.
      onChangeText: (text: string) => form.change((values) => ({ ...values, [name]: text })),
      onSubmitEditing: submit,
    }),
  };
}

export const ChangeEmailPanel = observer(function ChangeEmailPanel({ onSave }: ChangePanelProps) {
  useSendScreenViewEvent('change_email');
  const { email } = useContainer(MemberService).loggedInMember;
  const { form, panel, field } = useChangeForm(
    { newEmail: '' },
    ({ newEmail }) => ({ newEmail: emailError(newEmail.trim()) }),
    (changes, { newEmail }) => changes.saveNewEmail(newEmail.trim()),
    onSave,
  );
  return (
    <SidePanelForm title={tStr('Change Email')} {...panel}>
      <Fields focused="newEmail">
        <CurrentValue label={tStr('Current Email')} value={email} />
        <ScrollingFormItem id="newEmail">
          <UsernameInput
            {...field('newEmail')}
            label={tStr('New Email')}
            accessibilityLabel={tStr('New Email')}
            placeholder={tStr('Enter new email')}
            editable={!form.isSubmitting}
          />
        </ScrollingFormItem>
      </Fields>
    </SidePanelForm>
  );
});

/**
 * The validator trims for itself, so "A " counts as one character and is too short. The save
 * function passes on the value that it receives and leaves trimming to `tidy`. Spaces within the
 * name stay.
 */
export const ChangeUsernamePanel = observer(function ChangeUsernamePanel({ onSave }: ChangePanelProps) {
  useSendScreenViewEvent('change_username');
  const { username } = useContainer(MemberService).loggedInMember;
  const { panel, field } = useChangeForm(
    { newUsername: '' },
    ({ newUsername }) => ({ newUsername: usernameError(newUsername.trim()) }),
    (changes, { newUsername }) => changes.saveNewUsername(newUsername),
    onSave,
    // Keyboards of phones leave a space behind the word.
    ({ newUsername }) => ({ newUsername: newUsername.trim() }),
  );
  return (
    <SidePanelForm title={tStr('Change Username')} {...panel}>
      <Fields focused="newUsername">
        <CurrentValue label={tStr('Current Username')} value={username} />
        <ScrollingFormItem id="newUsername">
          <UsernameInput
            {...field('newUsername')}
            label={tStr('New Username')}
            placeholder={tStr('Enter new username')}
          />
        </ScrollingFormItem>
      </Fields>
    </SidePanelForm>
  );
});

/**
 * Passwords are not trimmed, so a space counts as a character. The two new fields are checked
 * against each other with the arguments swapped: "abcd" and "abce" put the mismatch message under
 * both, while "abcd" and an empty confirmation give a mismatch under the first and "Required"
 * under the second. The current password need only be filled in; the length rules don't apply to
 * it. The confirmation is not sent.
 */
export const ChangePasswordPanel = observer(function ChangePasswordPanel() {
  useSendScreenViewEvent('change_password');
  const urls = useContainer(UrlService);
  const { panel, field } = useChangeForm(
    { currentPassword: '', newPassword: '', confirmNewPassword: '' },
    ({ currentPassword, newPassword, confirmNewPassword }) => ({
      currentPassword: currentPassword ? undefined : tStr('Required'),
      newPassword: newPasswordError(newPassword, confirmNewPassword),
      confirmNewPassword: newPasswordError(confirmNewPassword, newPassword),
    }),
    (changes, { currentPassword, newPassword }) => changes.saveNewPassword(currentPassword, newPassword),
  );
  // `as const` keeps the names as literals, which `field(name)` requires. The list is built within
  // the component so that the labels are translated at render.
  const fields = [
    ['currentPassword', tStr('Current Password'), tStr('Enter password')],
    ['newPassword', tStr('New Password'), tStr('Enter new password')],
    ['confirmNewPassword', tStr('Confirm New Password'), tStr('Confirm new password')],
  ] as const;
  return (
    <SidePanelForm title={tStr('Change Password')} {...panel}>
      <Fields focused="currentPassword">
        {fields.map(([name, label, placeholder]) => (
          <ScrollingFormItem key={name} id={name}>
            <PasswordInput {...field(name)} label={label} placeholder={placeholder} />
          </ScrollingFormItem>
        ))}
        <View style={styles.reset}>
          <BodyText level="small" color="grey9" text={tStr('Forgot Password?')} />
          <LinkText level="small" hasUnderline text={tStr('Reset Online')} url={urls.resetPasswordUrl()} />
        </View>
      </Fields>
    </SidePanelForm>
  );
});

/** With `autoFocus` the browser would scroll to the field while the panel still slides in, and displace the panel. */
function Fields({ focused, children }: { readonly focused: string; readonly children: ReactNode }) {
  // React sets the ref before it runs effects, so the view is there when the effect reads it.
  const view = useRef<View>(null);
  // The suffix must match the test ID that `field` builds. The effect runs on mount and when
  // `focused` changes; the panels pass a constant, so a render caused by typing does not move the
  // focus back. What `focusFirst` returns becomes the effect's cleanup.
  useEffect(() => focusFirst(view.current, `${focused}Input`), [focused]);
  return (
    <View ref={view}>
      <FormFields>{children}</FormFields>
    </View>
  );
}

/**
 * Shown for reference and kept out of the form's values, so it is neither validated nor submitted.
 */
function CurrentValue({ label, value }: { readonly label: string; readonly value: string }) {
  return (
    <View style={styles.current}>
      <CapsLabel text={label} />
      <BodyText level="small" text={value} />
    </View>
  );
}

const styles = StyleSheet.create({
  current: { gap: 4, marginBottom: 8 },
  reset: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: 8, marginTop: 8 },
});
