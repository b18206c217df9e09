/*
 * Turns the outcome of the XML check into a yes or no, and logs the fault when there is one.
 */
import { logWarning } from '@app/core/logging/failures';
import { findXmlFault } from '@platform/xml/findXmlFault';
import { Token } from '../container/Token';

/** Whether a text is well-formed XML. Never throws. */
export type XmlValidator = (text: string) => boolean;

export const XmlValidtorType = Token.for<XmlValidator>('XmlValidtorType');

export function xmlValidator(strict = true): XmlValidator {
  return (text) => {
    const fault = findXmlFault(text, strict);
    if (fault === null) return true;
    logWarning('>>>> error parsing xml!', fault);
    // Kept apart from the warning, which carries the fault without the text.
    console.debug(text);
    return false;
  };
}
