/*
 * Checks both sides of the redaction: credentials give way to a marker wherever they stand in a
 * text, and text that only mentions such words comes back unchanged.
 */
import { expect, test } from 'vitest';
import { redactSecrets } from './redactSecrets';

/**
 * Base64 hides the password's letters, so the token and the plain password are each looked for
 * below.
 */
const TOKEN = btoa('rider@example.com:s3cret!');

// JSON inside JSON escapes its quotes again, so a value's end depends on the nesting depth.
test.each([
  ['a header', `Authorization: Basic ${TOKEN}`],
  ['a bare token', `sent with Basic ${TOKEN} again`],
  ['a sentence that ends with a token', `refused: Basic ${TOKEN}.`],
  ['a token in other letters', `basic ${TOKEN}`],
  ['headers as JSON', JSON.stringify({ headers: { Authorization: `Basic ${TOKEN}` } })],
  ['a request whose body is JSON text', JSON.stringify({ data: JSON.stringify({ Password: 's3cret!', Name: 'x' }) })],
  ['a password with a quote in it', JSON.stringify({ newPassword: '"s3cret!' })],
  ['what follows an empty token', JSON.stringify({ token: '', password: 's3cret!' })],
  ['what follows a password that ends in a backslash', JSON.stringify({ password: 'a\\', token: 's3cret!' })],
  [
    'the same inside JSON text',
    JSON.stringify({ data: JSON.stringify({ password: '"\\', token: 's3cret!', name: 'x' }) }),
  ],
  ['a token without its scheme', JSON.stringify({ accessToken: TOKEN })],
])('takes the secret out of %s', (_, text) => {
  const redacted = redactSecrets(text);
  // An emptied text would pass the two checks below, but not this one.
  expect(redacted).toContain('[removed]');
  expect(redacted).not.toContain(TOKEN);
  expect(redacted).not.toContain('s3cret');
});

test.each([
  'Basic endurance',
  'Basic Workouts: 3 loaded',
  '{"name":"Token Hill","isPasswordSet":true}',
  'token expired',
])('leaves %s alone', (text) => expect(redactSecrets(text)).toBe(text));
