// @vitest-environment document
import { ActivityType, OpenType } from '@app/core/enumerations';
import { cleanup, render, screen } from '@testing-library/react';
import { readdirSync } from 'node:fs';
import { afterEach, expect, test } from 'vitest';
import ActivityTypeIcon from './ActivityTypeIcon';
import { Icon } from './Icon';
import { type GlyphName, unicodes } from './unicodes';

// Several tests use the test id `icon`; a tree left mounted by one would make `getByTestId` find
// two elements in the next and throw.
afterEach(cleanup);

test('every glyph has a drawing at its own code point', () => {
  // The names start with four hex digits, so sorting them as text gives the order of the code
  // points, which is also the order of the table. A missing, extra or misnamed drawing fails the
  // comparison.
  const drawings = readdirSync('assets/icons/svg').sort();
  const table = Object.entries(unicodes).map(([name, text]) => `${text.codePointAt(0)!.toString(16)}-${name}.svg`);
  expect(drawings).toEqual(table);
  // Pins the end of the table: e879 is 121 past e800, so there are 122 glyphs. Adding one means
  // changing this line.
  expect(table.at(-1)).toBe('e879-period-medium.svg');
});

test('a name without a glyph draws nothing', () => {
  // The cast gets a name past the type check that the table does not have.
  render(<Icon name={'unicorn' as GlyphName} testID="icon" />);
  expect(screen.getByTestId('icon').textContent).toBe('');
});

test('an icon is announced only when it has a name', () => {
  render(
    <>
      <Icon />
      <Icon name="ant" accessibilityLabel="ANT+" />
    </>,
  );
  expect(screen.getByRole('img', { name: 'ANT+' }).textContent).toBe(unicodes.ant);
  // The unnamed icon is hidden and has no role, so just the named one counts as an image.
  expect(screen.getAllByRole('img')).toHaveLength(1);
});

// The second row shows the open type overruling the activity; the fourth and fifth show the
// fallback.
test.each([
  [ActivityType.Running, OpenType.None, 'run'],
  [ActivityType.Running, OpenType.SoloRide, 'bicycle'],
  [ActivityType.Swimming, undefined, 'swim'],
  [ActivityType.Walking, undefined, 'cross-training'],
  [undefined, undefined, 'cross-training'],
] as const)('activity %s, ridden as %s, shows %s', (activityType, openType, glyph) => {
  render(<ActivityTypeIcon activityType={activityType} openType={openType} testID="icon" />);
  expect(screen.getByTestId('icon').textContent).toBe(unicodes[glyph]);
});

test('a group ride has a drawing of its own', () => {
  render(<ActivityTypeIcon openType={OpenType.GroupRide} activityType={ActivityType.Running} testID="icon" />);
  // A font icon would be a text element here, so the tag tells the two apart.
  expect(screen.getByTestId('icon').tagName).toBe('svg');
});
