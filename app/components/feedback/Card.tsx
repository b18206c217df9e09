/*
 * A touchable surface with its own background and border, which presents itself as a button unless
 * it holds one.
 */
import { StyleSheet, type TouchableOpacityProps } from 'react-native';
import { TouchableOpacityScrollable } from '../buttons/TouchableOpacityScrollable';
import { colors } from '../theme/colors';

export interface CardProps extends TouchableOpacityProps {
  readonly borderColor?: 'red' | 'green' | 'default';
  readonly hideBorder?: boolean;
  /** Keys and screen readers use a button inside the card, so that they can read the rest as ordinary text. */
  readonly hasOwnButton?: boolean;
}

/**
 * The default has no entry here, so its lookup gives undefined and falls back to grey4.
 */
const borders: Record<string, string> = { red: colors.red, green: colors.green };

export function Card(props: CardProps) {
  // The role is taken out of rest so that it cannot compete with the accessibilityRole set below.
  const { borderColor = 'default', hideBorder = false, hasOwnButton, style, role: _role, ...rest } = props;
  const border = hideBorder ? null : { borderWidth: 1, borderColor: borders[borderColor] ?? colors.grey4 };
  const access = hasOwnButton ? { focusable: false } : ({ accessibilityRole: 'button' } as const);
  // Spread after rest, access wins over the caller's accessibilityRole.
  return <TouchableOpacityScrollable {...rest} {...access} style={[styles.card, border, style]} />;
}

const styles = StyleSheet.create({
  card: { backgroundColor: colors.grey3, borderRadius: 2 },
});
