import { Token } from '../container/Token';
import { tStr } from './tStr';

/** For services that translate and are told how by their container. */
export const translator = { tStr };

export type Translator = typeof translator;
export const TranslatorType = Token.for<Translator>('Translator');
