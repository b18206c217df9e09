/*
 * Checks the announced phrase for typing, deleting and emptying, with visible and hidden text, on
 * iOS and elsewhere. Longer hidden deletions get the same phrase as single ones.
 */
import { expect, it } from 'vitest';
import { describeEdit } from './describeEdit';

it.each([
  ['ab', 'abc', false, true, 'c'],
  ['abc', 'ab', false, true, 'deleted"c"'],
  ['a', '', false, true, 'deleted"a". field empty'],
  ['a', 'ab', true, true, 'bullet'],
  ['abc', 'a', true, true, 'bullet deleted'],
  ['a', '', true, true, 'bullet deleted. field empty'],
  ['a', 'ab', false, false, ''],
  ['ab', '', true, false, 'field empty'],
])('from "%s" to "%s" (hidden: %s, iOS: %s) says "%s"', (before, after, isSecure, isIOS, spoken) => {
  expect(describeEdit({ before, after, isSecure }, isIOS)).toBe(spoken);
});
