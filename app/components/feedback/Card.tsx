import { StyleSheet, type TouchableOpacityProps } from 'react-native';
import { TouchableOpacityScrollable } from '../buttons/TouchableOpacityScrollable';
import { colors } from '../theme/colors';

export interface CardProps extends TouchableOpacityProps {
  readonly borderColor?: 'red' | 'green' | 'default';
  readonly hideBorder?: boolean;
}

const borders: Record<string, string> = { red: colors.red, green: colors.green };

export function Card({ borderColor = 'default', hideBorder = false, style, role: _role, ...rest }: CardProps) {
  const border = hideBorder ? null : { borderWidth: 1, borderColor: borders[borderColor] ?? colors.grey4 };
  return <TouchableOpacityScrollable {...rest} accessibilityRole="button" style={[styles.card, border, style]} />;
}

const styles = StyleSheet.create({
  card: { backgroundColor: colors.grey3, borderRadius: 2 },
});
