/*
 * Stores a value as JSON text, but null as null, not as the text "null".
 */
import { nullableConverter } from './nullableConverter';
import { objectToString } from './objectToString';

export const nullableObjectToString = nullableConverter(objectToString);
