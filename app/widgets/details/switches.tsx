import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { Divider } from '@app/components/feedback/Divider';
import { colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, Switch, type SwitchProps, View } from 'react-native';

const SIDE_LINE = 20;

/** A frame whose buttons share its width. One of them is selected. */
export function WorkoutDetailsButtonContainer(props: { readonly hideSideLines?: boolean; children: ReactNode }) {
  const line = !props.hideSideLines && <Divider size={SIDE_LINE} color="grey5" />;
  return (
    <View style={styles.row}>
      {line}
      <View style={styles.frame}>{props.children}</View>
      {line}
    </View>
  );
}

export function WorkoutDetailsButton({ isSelected, style, ...rest }: ButtonProps & { readonly isSelected: boolean }) {
  return (
    <Button
      type="basic"
      size="small"
      aria-pressed={isSelected}
      {...rest}
      textStyle={{ color: isSelected ? colors.grey15 : colors.grey7 }}
      style={[styles.button, isSelected && styles.selected, style]}
    />
  );
}

export function ToggleSwitch({ style, ...rest }: SwitchProps) {
  return (
    <Switch
      trackColor={{ true: colors.green, false: colors.grey6 }}
      thumbColor={colors.white}
      activeThumbColor={colors.white}
      {...rest}
      style={[rest.disabled && styles.disabled, style]}
    />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  frame: { flex: 1, flexDirection: 'row', padding: 3, borderWidth: 1, borderRadius: 4, borderColor: colors.grey5 },
  button: { flex: 1 },
  selected: { backgroundColor: colors.grey5 },
  disabled: { opacity: 0.6 },
});
