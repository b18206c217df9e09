// @vitest-environment document
import { expect, it } from 'vitest';
import { splitHtmlParagraphs } from './ContentRenderer';

// In the second case the line break after the last closing tag is a piece of mere white space. It
// is filtered out, so two paragraphs come back and not three.
it.each([
  ['', []],
  ['<p>One &amp; <b>two</b></p>\r\n<p>Three</p>\r\n', ['One & two', 'Three']],
  ['Over\r\n and<br />under<BR>', ['Over and\r\nunder']],
  ['<a href="https://example.com">More</a>', ['<a href="https://example.com">More']],
])('reads %j as %j', (html, paragraphs) => {
  expect(splitHtmlParagraphs(html)).toEqual(paragraphs);
});

// With false and no paragraph or break tag, the text is returned before any decoding, so the
// entity stays too.
it.each(['Legs\r\nheavy', 'HR <140, power >200 &amp; more'])("shows a rider's own notes as typed: %j", (notes) => {
  expect(splitHtmlParagraphs(notes, false)).toEqual([notes]);
});
