/** Screen readers choose their voice by the page's language, and the browser its hyphenation and glyph forms. */
export function setPageLanguage(locale: string): void {
  document.documentElement.lang = locale;
}
