/*
 * Shows both button families in their variants and states. The lists below drive the loops, so a
 * value added to one appears in the gallery without further markup. Buttons that have only an icon
 * are given an accessibilityLabel, since they have no text to be read out.
 */
import Button, { type ButtonSize, type ButtonType } from '@app/components/buttons/Button';
import type { ButtonLevel, ButtonVariant } from '@app/components/buttons/StandardButton';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Specimens } from '../Specimens';

const types: ButtonType[] = ['primary', 'secondary', 'basic', 'temp'];
/**
 * The order counts: the square buttons take the first three entries by slice(0, 3), which leaves
 * 'auto' out. Add a new size with that in mind.
 */
const sizes: ButtonSize[] = ['small', 'medium', 'large', 'auto'];
/**
 * Each variant is combined with each level, 3 by 3, which makes 9 themed buttons. The key joins
 * both words, as in 'primarysmall', to stay unique.
 */
const variants: ButtonVariant[] = ['primary', 'secondary', 'temp'];
/**
 * Used a second time for the square close buttons, one for each level.
 */
const levels: ButtonLevel[] = ['small', 'medium', 'large'];

export default function Buttons() {
  return (
    <>
      <Specimens title="Types">
        {types.map((type) => (
          <Button key={type} type={type} text="Start Ride" icon="play" />
        ))}
      </Specimens>
      <Specimens title="Sizes">
        {sizes.map((size) => (
          <Button key={size} size={size} text={size} />
        ))}
      </Specimens>
      <Specimens title="States">
        <Button text="Active" isActive />
        <Button text="Disabled" isDisabled />
        <Button type="primary" text="Disabled" isDisabled />
        <Button text="Next" icon="arrow-right" iconSide="right" />
        {sizes.slice(0, 3).map((size) => (
          <Button key={size} isSquare size={size} icon="settings" accessibilityLabel="Settings" />
        ))}
      </Specimens>
      <Specimens title="Stretched" stacked>
        <Button type="primary" text="Log In" stretch />
      </Specimens>
      <Specimens title="Themed">
        {variants.map((variant) =>
          levels.map((level) => <ThemedButton key={variant + level} {...{ variant, level }} text="Edit" icon="edit" />),
        )}
      </Specimens>
      <Specimens title="Themed, states">
        <ThemedButton text="Wide" stretch="wide" />
        <ThemedButton text="Active" isActive />
        <ThemedButton text="Disabled" disabled />
        {levels.map((level) => (
          <ThemedButton key={level} isSquare level={level} icon="close" accessibilityLabel="Close" />
        ))}
      </Specimens>
    </>
  );
}
