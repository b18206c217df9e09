// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { splitHtmlParagraphs } from './ContentRenderer';

it.each([
  ['', []],
  ['<p>One &amp; <b>two</b></p>\r\n<p>Three</p>\r\n', ['One & two', 'Three']],
  ['Over\r\n and<br />under<BR>', ['Over and\r\nunder']],
  ['<a href="https://example.com">More</a>', ['<a href="https://example.com">More']],
])('reads %j as %j', (html, paragraphs) => {
  expect(splitHtmlParagraphs(html)).toEqual(paragraphs);
});

it("keeps a rider's own line breaks when asked", () => {
  expect(splitHtmlParagraphs('Legs\r\nheavy', false)).toEqual(['Legs\r\nheavy']);
});
