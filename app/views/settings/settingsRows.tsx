/*
 * Lays out the pieces a settings page is built from: titled sections, warnings, switch rows and
 * slider rows. The plain rows hold no setting themselves; value and callbacks come in as props.
 * The stored variant wraps the plain switch row, reading a member setting through a hook and
 * passing changes back to it, with failures turned into a log entry and an error banner. The
 * slider row keeps one flag of its own, which decides whether a movement is a passing value or a
 * final choice.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { explainFailure } from '@app/components/failures/explainFailure';
import { Divider } from '@app/components/feedback/Divider';
import { Icon } from '@app/components/icons/Icon';
import { SettingsSlider, type SettingsSliderProps } from '@app/components/inputs/SettingsSlider';
import { Tooltip, TooltipText } from '@app/components/inputs/Tooltip';
import { TooltipTriggerIcon } from '@app/components/inputs/TooltipTriggerIcon';
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import type { MemberSettingKeyOf, MemberSettings } from '@app/domain/settings/MemberSettings';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { SwitchRow } from '@app/widgets/details/switches';
import { type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

export function SettingsSection({ heading, children }: { readonly heading: string; readonly children: ReactNode }) {
  return (
    <View role="group" aria-label={heading} style={styles.section}>
      <CapsLabel role="heading" aria-level={2} color="grey9" text={heading} />
      {children}
    </View>
  );
}

/**
 * The props are spread after the colour, so a caller's own colour wins over grey15.
 */
export function SettingsTitle(props: BodyTextProps) {
  return <BodyText color="grey15" {...props} />;
}

/**
 * The text may shrink, so a long warning wraps beside the icon instead of pushing out of the row.
 */
export function SettingsWarning({ text }: { readonly text: string }) {
  return (
    <View role="status" style={styles.warning}>
      <Icon name="error" size={16} color="white" />
      <BodyText level="small" color="white" text={text} style={styles.shrinking} />
    </View>
  );
}

interface SettingsToggleProps {
  readonly name: string;
  readonly value: boolean;
  readonly onChange: (isOn: boolean) => void;
  readonly disableToggle?: boolean;
  /** A help icon after the title opens it. */
  readonly educationText?: string;
  /** They stand between the row and its rule. */
  readonly children?: ReactNode;
}

export function SettingsToggle({ name, value, onChange, disableToggle, educationText, children }: SettingsToggleProps) {
  // With an education text the name is drawn by a separate title next to the help icon, so the row
  // hides its own label. The label is still passed, and the separate title is aria-hidden, so that
  // the name is not announced twice. An empty education text counts as none, both here and in the
  // layout below.
  const toggle = (
    <SwitchRow
      label={name}
      isLabelHidden={!!educationText}
      value={value}
      disabled={disableToggle}
      onValueChange={onChange}
    />
  );
  return (
    <View style={styles.toggle}>
      {educationText ? (
        <View style={styles.row}>
          <View style={styles.explained}>
            <SettingsTitle aria-hidden text={name} style={styles.shrinking} />
            <View>
              <Tooltip trigger={<TooltipTriggerIcon size={16} />}>
                <TooltipText text={educationText} />
              </Tooltip>
            </View>
          </View>
          {toggle}
        </View>
      ) : (
        toggle
      )}
      {children}
      <Divider color="grey5" />
    </View>
  );
}

/** A setting with its setter. One that could not be stored goes back, and the rider is told why. */
export function useStoredSetting<Key extends keyof MemberSettings>(key: Key) {
  const banners = useContainer(BannerService);
  const [value, store] = useMemberSetting(key);
  // Returns nothing, so a caller can't wait for the store and needn't handle its failure. Nothing
  // here resets the value: the return to the old one arrives through the value that
  // useMemberSetting hands out. This code only logs the failure and shows its explanation.
  const change = (changed: MemberSettings[Key]) =>
    void store(changed).catch((failure: unknown) => {
      logFailure(`The setting ${key} was not stored`, failure);
      banners.error.show(explainFailure(failure));
    });
  // The const assertion keeps this a pair of value and setter; without it the type would be an
  // array in which either item could be either of the two.
  return [value, change] as const;
}

interface MemberSettingToggleProps extends Omit<SettingsToggleProps, 'value' | 'onChange'> {
  /**
   * Narrows the key to settings that hold a boolean, since the value goes straight to a switch.
   */
  readonly setting: MemberSettingKeyOf<boolean>;
  /** Takes the place of storing the new value. */
  readonly onChange?: (isOn: boolean) => void;
}

export function MemberSettingToggle({ setting, onChange, ...rest }: MemberSettingToggleProps) {
  const [value, setValue] = useStoredSetting(setting);
  // With an own onChange nothing is stored here, yet the switch still shows the stored setting. It
  // therefore moves only once something else changes that setting.
  return <SettingsToggle {...rest} value={value} onChange={onChange ?? setValue} />;
}

interface SliderRowProps extends Omit<SettingsSliderProps, 'onValueChange' | 'minimumValue'> {
  readonly title: string;
  readonly onDrag: (value: number) => void;
  /** Follows the end of a drag, and every step made by a key. */
  readonly onChosen: (value: number) => void;
}

/**
 * Separates passing values from final ones. A drag through 3 to 5 calls onDrag(3), onDrag(5) and,
 * on release, onChosen(5). A key step to 6 has no sliding start, so the flag is still false and
 * its value goes directly to onChosen(6). The fixed props stand after the spread, so the minimum
 * stays 0 whatever is passed in.
 */
export function SliderRow({ title, onDrag, onChosen, ...slider }: SliderRowProps) {
  // A ref instead of state: the slider's callbacks must see the change at once, and nothing drawn
  // depends on it.
  const isDragging = useRef(false);
  const complete = (value: number) => {
    // Lowered before the value is reported, so that a key step after the drag counts as a choice
    // again.
    isDragging.current = false;
    onChosen(value);
  };
  return (
    <View style={styles.row}>
      <SettingsTitle text={title} style={styles.half} />
      <SettingsSlider
        {...slider}
        minimumValue={0}
        style={styles.half}
        onSlidingStart={() => (isDragging.current = true)}
        onValueChange={(value) => (isDragging.current ? onDrag(value) : onChosen(value))}
        onSlidingComplete={complete}
      />
    </View>
  );
}

/**
 * Both parts of a slider row use "half", so title and slider share the width evenly.
 */
const styles = StyleSheet.create({
  section: { gap: 8, marginBottom: 32 },
  toggle: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  explained: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  shrinking: { flexShrink: 1 },
  half: { flex: 1 },
  warning: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 12,
    borderRadius: 2,
    backgroundColor: colors.error,
  },
});
