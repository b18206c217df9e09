/*
 * Puts an icon, children and a label into one of the two frames and passes the same variant and
 * level to all of them, so that their colours and sizes agree.
 */
import type { GlyphName } from '../icons/unicodes';
import { ButtonIcon } from './ButtonIcon';
import { ButtonText } from './ButtonText';
import { ScrollableButton, StandardButton, type StandardButtonProps } from './StandardButton';

export interface ThemedButtonProps extends StandardButtonProps {
  readonly text?: string;
  readonly icon?: GlyphName;
  readonly iconSide?: 'left' | 'right';
  readonly allowFontScaling?: boolean;
  /** For buttons inside scrolling lists. */
  readonly isScrollable?: boolean;
}

/** A lower button than `Button`, for rows and cards that are short of room. */
export default function ThemedButton(props: ThemedButtonProps) {
  const {
    text,
    children,
    icon,
    iconSide = 'left',
    allowFontScaling = true,
    isScrollable = false,
    accessible: _accessible,
    importantForAccessibility: _important,
    ...rest
  } = props;
  // These stay in `rest` as well, because the frame needs them too. Left undefined, they become
  // `secondary` and `medium` in each part by its own defaults.
  const { variant, level, isSquare } = rest;
  const Frame = isScrollable ? ScrollableButton : StandardButton;
  const glyph = icon && <ButtonIcon {...{ variant, level, isSquare, iconSide }} name={icon} />;
  // The text names the button unless `rest` brings an `accessibilityLabel`, which then wins. The
  // two props after the spread can't be changed by a caller.
  return (
    <Frame accessibilityLabel={text} {...rest} accessible importantForAccessibility="yes">
      {iconSide === 'left' && glyph}
      {children}
      {text ? <ButtonText variant={variant} fontSize={level} text={text} allowFontScaling={allowFontScaling} /> : null}
      {iconSide === 'right' && glyph}
    </Frame>
  );
}
