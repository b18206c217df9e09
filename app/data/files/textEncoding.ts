/*
 * Converts between the chunks that callers pass and the bytes on the disk, in UTF-8 or Base64.
 */
import type { FileChunk, FileEncoding } from './FileSystem';

const encoder = new TextEncoder();
/**
 * `ignoreBOM` keeps a leading byte order mark in the text, so it is not lost when the text is
 * written back.
 */
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
/** The most arguments that can safely be spread into one function call. */
const CALL_LIMIT = 0x8000;

export function toBytes(chunk: FileChunk, encoding: FileEncoding): Uint8Array {
  // Bytes ignore the encoding and are returned uncopied.
  if (typeof chunk !== 'string') return chunk;
  if (encoding === 'utf8') return encoder.encode(chunk);
  return Uint8Array.from(atob(chunk), (character) => character.charCodeAt(0));
}

export function toText(bytes: Uint8Array, encoding: FileEncoding): string {
  if (encoding === 'utf8') return decoder.decode(bytes);
  let characters = '';
  for (let start = 0; start < bytes.length; start += CALL_LIMIT) {
    characters += String.fromCharCode(...bytes.subarray(start, start + CALL_LIMIT));
  }
  // Encoded once at the end: 32,768 is not a multiple of 3, so separately encoded parts would
  // carry padding in the middle.
  return btoa(characters);
}
