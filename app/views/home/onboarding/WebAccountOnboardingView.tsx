/*
 * Shows a form for the FTP, the weight with its unit, and the date of birth. The fields edit text
 * in the shape that accountValues.ts defines, and the conversion to stored numbers and kilograms
 * waits until the rider continues. Submitting hands the values to save, which writes a member
 * setting, then the member, and then leaves for the initial route. An error in one of these steps
 * is logged and shows an alert on the form, so that the rider can try again.
 */
import ThemedButton from '@app/components/buttons/ThemedButton';
import { ScrollingForm } from '@app/components/forms/ScrollingForm';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { useForm } from '@app/components/forms/useForm';
import { OptionStrip } from '@app/components/inputs/OptionStrip';
import TextField from '@app/components/inputs/TextField';
import { Main } from '@app/components/layout/Main';
import { Logo } from '@app/components/logo/Logo';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { tStr } from '@app/core/translation/tStr';
import { TranslationService } from '@app/domain/language/TranslationService';
import { MemberService } from '@app/domain/member/MemberService';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useLogOut } from '@app/widgets/credentials/useLogOut';
import { BirthDateField } from '@app/widgets/member/BirthDateField';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AccountValues, toMemberChanges, validateAccount, valuesOf, withUnits } from './accountValues';

/** Asks a new member for the figures that the workouts depend on. It needs no network. */
export function WebAccountOnboardingView() {
  // The texts come from tStr while rendering, so a change of language has to render this view
  // again.
  useSubscribeToLanguageChanges();
  const members = useContainer(MemberService);
  const translation = useContainer(TranslationService);
  const initialRoute = useContainer(InitialRouteService);
  // The zone of the device has two uses here: it helps to choose the first unit of weight, and it
  // is stored with the member.
  const { timezone } = useContainer(SystemInfoProvider);
  const logger = useContainer(TaggedLogger);
  const logOut = useLogOut();
  // A synchronisation may change the member meanwhile, and must not take away what the rider has typed.
  const [initialValues] = useState(() => valuesOf(members.loggedInMember, timezone));
  // Concerns the saving alone. Errors in a field come from validateAccount and travel through the
  // form.
  const [hasFailed, setHasFailed] = useState(false);

  // Catches what the steps throw, so the form gets a promise that resolves even after a failure. A
  // failing step skips the ones after it, and a new attempt starts again at the first, which then
  // writes the same value once more.
  const save = async (values: AccountValues) => {
    try {
      // Comes before the member is touched: if this write fails, isOnboardingComplete has not been
      // set yet.
      await members.memberSettingService.addOrUpdate(MemberSettingKey.ShowOnboardingNotification, true, { sync: true });
      // The slides that follow send the member at their end. Until then, the member must count as a first-time user.
      const changes = { ...toMemberChanges(values, timezone), locale: translation.selectedLanguage };
      // Waits for the promise called save, so that the values and isOnboardingComplete are stored
      // before a route is chosen.
      await members.updateWithCompositePromises(changes, { sync: false }).save;
      // Stands inside the try block too, so a failed navigation shows the same alert although the
      // values are stored by then.
      await initialRoute.navigateToInitialRoute();
    } catch (failure) {
      logger.log('Saving the new account:', failure);
      setHasFailed(true);
    }
  };
  const form = useForm({ initialValues, validate: validateAccount, onSubmit: save });
  // The unit also picks the hint below the FTP. Both hints lead to about the same guess: 70 kg
  // gives 140 watts, and the same weight of 154 lbs minus 10% gives 139.
  const { ftp, weight, isMetric } = form.values;

  // The ids of the form items are the keys under which validateAccount reports its errors, so
  // rename them together. The unit strip passes a function to form.change, because withUnits
  // converts the weight from the current values and not from those of an earlier render. Continue
  // is disabled during a submission, while Log Out stays available.
  return (
    <Main>
      <ScrollingForm formState={form} style={safeArea('Top', 'Bottom')} contentContainerStyle={styles.form}>
        <View style={styles.head}>
          <Logo type="icon" size={56} />
          <Heading level="3" text={tStr('Welcome to Velantor')} style={styles.centred} />
          <BodyText
            color="grey10"
            text={tStr('Tell us a little about yourself, and every workout will fit you.')}
            style={styles.centred}
          />
        </View>
        <ScrollingFormItem id="ftp">
          <TextField
            label={tStr('FTP')}
            inputMode="numeric"
            maxLength={4}
            selectTextOnFocus
            value={ftp}
            onChangeText={(text) => form.change({ ftp: text })}
            onBlur={() => form.touch('ftp')}
          />
          <BodyText
            level="micro"
            color="grey9"
            text={tStr(
              isMetric
                ? 'The watts that you can hold for about an hour. A guess will do until the Ramp Test: as a beginner, take twice your weight in kilograms.'
                : 'The watts that you can hold for about an hour. A guess will do until the Ramp Test: as a beginner, take your weight in pounds minus 10%.',
            )}
            style={styles.hint}
          />
        </ScrollingFormItem>
        <ScrollingFormItem id="weight">
          <View style={styles.row}>
            <View style={styles.wide}>
              <TextField
                label={tStr('Weight')}
                inputMode="decimal"
                maxLength={6}
                selectTextOnFocus
                value={weight}
                onChangeText={(text) => form.change({ weight: text })}
                onBlur={() => form.touch('weight')}
              />
            </View>
            <OptionStrip aria-label={tStr('Units')} style={styles.units}>
              {[true, false].map((metric) => (
                <OptionStrip.Item
                  key={String(metric)}
                  label={metric ? tStr('kg') : tStr('lbs')}
                  isChecked={metric === isMetric}
                  onPress={() => form.change((values) => withUnits(values, metric))}
                />
              ))}
            </OptionStrip>
          </View>
        </ScrollingFormItem>
        <ScrollingFormItem id="dateOfBirth">
          <BirthDateField value={form.values.dateOfBirth} onChange={(dateOfBirth) => form.change({ dateOfBirth })} />
        </ScrollingFormItem>
        {hasFailed && <BodyText role="alert" color="red3" text={tStr('Something went wrong, please try again.')} />}
        <View style={styles.buttons}>
          <ThemedButton
            variant="primary"
            level="large"
            stretch="fullWidth"
            text={tStr('Continue')}
            disabled={form.isSubmitting}
            onPress={() => void form.submit()}
          />
          <ThemedButton level="large" stretch="fullWidth" text={tStr('Log Out')} onPress={logOut} />
        </View>
      </ScrollingForm>
    </Main>
  );
}

/**
 * The weight and the units share a row while it has 120 + 8 + 128 = 256 points of width. In a
 * narrower one, the units wrap below the weight.
 */
const styles = StyleSheet.create({
  form: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 460,
    alignSelf: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: 24,
  },
  head: { alignItems: 'center', gap: 12, marginBottom: 4 },
  centred: { textAlign: 'center' },
  hint: { marginTop: 6 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  wide: { flex: 1, minWidth: 120 },
  units: { width: 128, backgroundColor: colors.grey3 },
  buttons: { gap: 12, marginTop: 8 },
});
