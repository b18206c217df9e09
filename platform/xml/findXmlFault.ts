const CUT_OFF_IN_A_TAG = /<[^<>]*$/;

/**
 * What keeps a text from being well-formed XML, or null. The lenient check finds only a text that ends inside a tag.
 */
export function findXmlFault(text: string, strict: boolean): string | null {
  if (!strict) return CUT_OFF_IN_A_TAG.test(text) ? 'the text ends inside a tag' : null;
  const parsed = new DOMParser().parseFromString(text, 'application/xml');
  return parsed.querySelector('parsererror')?.textContent ?? null;
}
