/*
 * Renders a translated message into a flat list of texts and elements, then folds the words
 * between numbered tags into the matching elements. The tags are handled after translation, so a
 * language may move them within its sentence.
 */
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { type MessageFormats, renderMessage } from '@app/core/translation/renderMessage';
import { cloneElement, createElement, Fragment, type ReactElement, type ReactNode } from 'react';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface TransProps {
  /** The English text. Numbered tags, as in "<0>Sign up</0> now", wrap words in the elements of `components`. */
  readonly id: string;
  readonly values?: Readonly<Record<string, ReactNode>>;
  readonly formats?: MessageFormats;
  readonly components?: readonly ReactElement[];
}

/** A translated text with screen elements in it. Stands inside a text element. */
export function Trans({ id, values, formats, components = [] }: TransProps) {
  useSubscribeToLanguageChanges();
  const parts = renderMessage(activeLanguage(), id, values, formats);
  // The capturing group keeps the tags in the result: "a <0>b</0>" gives "a ", "<0>", "b", "</0>"
  // and a final empty text.
  const separated = parts.flatMap((part) => (typeof part === 'string' ? part.split(/(<\/?\d+>)/) : [part]));
  return createElement(Fragment, null, ...wrapTagged(separated, components));
}

function wrapTagged(parts: readonly ReactNode[], components: readonly ReactElement[]): ReactNode[] {
  const wrapped: ReactNode[] = [];
  for (let position = 0; position < parts.length; position += 1) {
    const part = parts[position];
    const tag = typeof part === 'string' ? /^<(\d+)>$/.exec(part)?.[1] : undefined;
    const component = components[Number(tag)];
    const end = parts.indexOf(`</${tag}>`, position);
    // A tag without a component or a closing tag stays as plain text.
    if (component && end > 0) {
      wrapped.push(cloneElement(component, undefined, ...wrapTagged(parts.slice(position + 1, end), components)));
      // The loop's own step then passes the closing tag.
      position = end;
    } else {
      wrapped.push(part);
    }
  }
  return wrapped;
}
