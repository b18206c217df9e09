/*
 * Makes an icon into a button that can serve as a tooltip's trigger. The tooltip clones it with an
 * `onPress`, which goes to the button, as does the accessibility label; the remaining props style
 * the icon.
 */
import { tStr } from '@app/core/translation/tStr';
import { TouchableOpacity } from 'react-native';
import { TouchTarget } from '../buttons/TouchTarget';
import { Icon, type IconProps } from '../icons/Icon';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface TooltipTriggerIconProps extends Omit<IconProps, 'onPress'> {
  /** Given by the tooltip that it triggers. */
  readonly onPress?: () => void;
}

export function TooltipTriggerIcon({
  onPress,
  accessibilityLabel,
  name = 'support',
  ...rest
}: TooltipTriggerIconProps) {
  // The fallback label is translated during render, so a language change has to render it again.
  useSubscribeToLanguageChanges();
  return (
    <TouchableOpacity
      activeOpacity={0.6}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? tStr({ id: 'Help' })}
    >
      <TouchTarget />
      <Icon {...rest} name={name} />
    </TouchableOpacity>
  );
}
