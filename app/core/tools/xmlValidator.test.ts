// @vitest-environment document
import { expect, test, vi } from 'vitest';
import { xmlValidator } from './xmlValidator';

// The lenient check lets these faults pass, even the empty text, but not a tag that is cut off in
// the middle.
test.each([
  ['<svg xmlns="http://www.w3.org/2000/svg"><path d="M0 0"/></svg>', true, true],
  ['<svg><path></svg>', false, true],
  ['<svg width=5></svg>', false, true],
  ['<svg/><svg/>', false, true],
  ['<svg><path d="M0', false, false],
  ['', false, true],
])('%s: strictly %s, leniently %s', (text, strict, lenient) => {
  const report = vi.spyOn(console, 'warn').mockReturnValue();
  expect(xmlValidator()(text)).toBe(strict);
  expect(xmlValidator(false)(text)).toBe(lenient);
  // A rejection warns once, so a text that both validators refuse counts two.
  expect(report).toHaveBeenCalledTimes(Number(!strict) + Number(!lenient));
  report.mockRestore();
});
