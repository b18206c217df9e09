import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';

const SHORT = 64;

/**
 * Copies strings into and out of the engine's memory. Most are short ASCII, for which a loop is faster than
 * `TextEncoder`.
 */
export class WasmText {
  private readonly encoder = new TextEncoder();
  private readonly decoder = new TextDecoder();
  private capacity = 0;
  private address = 0;
  /** Bytes of the text written last. */
  length = 0;

  constructor(private readonly sqlite3: Sqlite3Static) {}

  /** Gives the address of the text in UTF-8. It stays valid until the next call. */
  write(text: string): number {
    if (text.length > SHORT || !this.writePlain(text)) this.writeEncoded(text);
    this.sqlite3.wasm.heap8u()[this.address + this.length] = 0;
    return this.address;
  }

  read(address: number, length: number): string {
    const heap = this.sqlite3.wasm.heap8u();
    if (length > SHORT) return this.decoder.decode(heap.subarray(address, address + length));
    let text = '';
    for (let at = address; at < address + length; at++) {
      const byte = heap[at]!;
      if (byte > 127) return this.decoder.decode(heap.subarray(address, address + length));
      text += String.fromCharCode(byte);
    }
    return text;
  }

  private writePlain(text: string): boolean {
    this.reserve(SHORT + 1);
    const heap = this.sqlite3.wasm.heap8u();
    for (let index = 0; index < text.length; index++) {
      const unit = text.charCodeAt(index);
      if (unit > 127) return false;
      heap[this.address + index] = unit;
    }
    this.length = text.length;
    return true;
  }

  private writeEncoded(text: string): void {
    const bytes = this.encoder.encode(text);
    this.reserve(bytes.length + 1);
    this.sqlite3.wasm.heap8u().set(bytes, this.address);
    this.length = bytes.length;
  }

  private reserve(bytes: number): void {
    if (bytes <= this.capacity) return;
    this.capacity = Math.max(bytes, 4096);
    this.address = this.sqlite3.wasm.realloc(this.address, this.capacity);
  }
}
