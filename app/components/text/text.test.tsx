// @vitest-environment document
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { colors } from '../theme/colors';
import { BodyText } from './BodyText';
import { CapsLabel } from './CapsLabel';
import { Heading, type HeadingLevel } from './Heading';
import { scaleText } from './scaleText';

afterEach(cleanup);

const styleOf = (text: string) => screen.getByText(text).style;
/**
 * Compares only the properties named, and passes each name to `expect` so that a failure tells
 * which one differed.
 */
function expectStyle(text: string, expected: Partial<CSSStyleDeclaration>) {
  const style = styleOf(text);
  for (const [name, value] of Object.entries(expected)) expect(style[name as 'color'], name).toBe(value);
}
/**
 * Inline styles read back as decimal channels, so "#a632bf" has to become "rgb(166, 50, 191)"
 * before comparing.
 */
const rgb = (hex: string) =>
  `rgb(${hex
    .match(/[0-9a-f]{2}/g)!
    .map((part) => Number.parseInt(part, 16))
    .join(', ')})`;

test('an empty text gives way to the children', () => {
  render(<BodyText text="">245 W</BodyText>);
  expect(screen.getByText('245 W')).toBeTruthy();
});

// The caller sets only the font size, so the line height of 28 still comes from the "large" level.
test('the temp flag wins over the colour, the caller over the level', () => {
  render(<BodyText text="Draft" temp color="red" level="large" style={{ fontSize: 30 }} />);
  expectStyle('Draft', { color: rgb(colors.temp), fontSize: '30px', lineHeight: '28px' });
});

// The cast lets through a level that has no style. Like a missing level, it leaves the size to the
// "medium" default of body text, 16 on 24.
test.each([undefined, '9' as HeadingLevel])('a heading of level %s is body text in the colour of headings', (level) => {
  render(<Heading level={level} text="Zone 2" />);
  expectStyle('Zone 2', { color: rgb(colors.grey15), fontSize: '16px', lineHeight: '24px' });
  expect(styleOf('Zone 2').fontFamily).toContain('ProximaNova-Regular');
});

// The look is level 4, but the role announces level 2: size and place in the outline are
// independent.
test('a heading is a section to the screen reader, whatever its size', () => {
  render(<Heading level="4" text="Zone 2" />);
  expect(screen.getByRole('heading', { level: 2, name: 'Zone 2' })).toBeTruthy();
  expectStyle('Zone 2', { fontSize: '24px', lineHeight: '28px' });
});

test('labels are drawn in capitals', () => {
  render(<CapsLabel text="Heart Rate" level="small" />);
  expectStyle('Heart Rate', { textTransform: 'uppercase', fontSize: '11px', lineHeight: '11px' });
});

// The later font size of 16 wins over 12, while the line height of 20 remains. Times 1.5 that
// makes 24 and 30; capped at 1.2, it makes 19.2 and 24.
test.each([
  ['follows the device', {}, { fontSize: 24, lineHeight: 30 }],
  ['up to its cap', { maxFontSizeMultiplier: 1.2 }, { fontSize: 19.2, lineHeight: 24 }],
  ['not at all when switched off', { allowFontScaling: false }, { fontSize: 16, lineHeight: 20 }],
])('text on a device set to 150 %% %s', (_name, scaling, expected) => {
  const scaled = scaleText([{ fontSize: 12, lineHeight: 20 }, { fontSize: 16 }], scaling, 1.5);
  // With a factor of 1 the style comes back as the array it was, otherwise as one object. Wrapping
  // and flattening handles both.
  expect(Object.assign({}, ...[scaled].flat())).toMatchObject(expected);
});
