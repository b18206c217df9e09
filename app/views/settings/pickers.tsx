/*
 * Provides the pickers for the app language and for the size of the workout instructions. The
 * language picker leaves the value and its storage to the parent, while the size picker reads and
 * stores its own setting. Both subscribe to language changes, so their translated labels are built
 * anew when the language switches.
 */
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import { PickerField } from '@app/components/picker/PickerField';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { Locale } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { InstructionTextSize as TextSize } from '@app/domain/settings/MemberSettings';
import { useStoredSetting } from './settingsRows';

interface LanguagePickerProps {
  readonly locale: Locale;
  readonly onSelectedValueChange: (locale: Locale) => void;
}

/** Each language comes first by its own name, so that a rider finds the way back from one they cannot read. */
export function LanguagePicker({ locale, onSelectedValueChange }: LanguagePickerProps) {
  useSubscribeToLanguageChanges();
  // Joins the language's own name, which is never translated, with its name in the current
  // language: with English texts, German reads "Deutsch - German".
  const option = (value: Locale, ownName: string, name: string) => ({ value, label: `${ownName} - ${name}` });
  // Built during render and not once for the module, because tStr has to run again after the
  // language has changed.
  const options = [
    option(Locale.English, 'English', tStr('English')),
    option(Locale.Spanish, 'Español', tStr('Spanish')),
    option(Locale.SpanishLatinAmerica, 'Español (Latinoamérica)', tStr('Spanish (Latin America)')),
    option(Locale.French, 'Français', tStr('French')),
    option(Locale.Chinese, '简体中文', tStr('Chinese (Simplified)')),
    option(Locale.ChineseTraditional, '繁體中文', tStr('Chinese (Traditional)')),
    option(Locale.Japanese, '日本語', tStr('Japanese')),
    option(Locale.Italian, 'Italiano', tStr('Italian')),
    option(Locale.Dutch, 'Nederlands', tStr('Dutch')),
    option(Locale.German, 'Deutsch', tStr('German')),
    option(Locale.Korean, '한국어', tStr('Korean')),
    option(Locale.PortugueseBr, 'Português (Brasil)', tStr('Portuguese (Brazil)')),
    option(Locale.PortuguesePt, 'Português (Portugal)', tStr('Portuguese (Portugal)')),
    option(Locale.Russian, 'русский', tStr('Russian')),
  ];
  return (
    <PickerField
      testID="languagePicker"
      title={tStr('Language')}
      options={options}
      value={locale}
      onChange={onSelectedValueChange}
    />
  );
}

/**
 * The setting's type has the same name as this component, so it is imported as TextSize.
 */
export function InstructionTextSize({ isDisabled }: { readonly isDisabled: boolean }) {
  useSubscribeToLanguageChanges();
  const [size, setSize] = useStoredSetting(MemberSettingKey.WorkoutInstructionTextSize);
  const track = useTrackedAction('WorkoutInstructionTextSize');
  // Each choice is both stored and tracked, with the same value.
  const choose = (chosen: TextSize) => {
    setSize(chosen);
    track(chosen);
  };
  // The declared type ties each value to the sizes that the setting accepts, so a misspelt one
  // does not compile.
  const options: { readonly value: TextSize; readonly label: string }[] = [
    { value: 'small', label: tStr('Small') },
    { value: 'medium', label: tStr('Medium') },
    { value: 'large', label: tStr('Large') },
    { value: 'x-large', label: tStr('Extra-Large') },
  ];
  return (
    <PickerField
      title={tStr('Instructional Text Size')}
      options={options}
      value={size}
      isDisabled={isDisabled}
      onChange={choose}
    />
  );
}
