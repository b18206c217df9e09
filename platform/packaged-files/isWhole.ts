const DATABASE_START = 'SQLite format 3\0';
/** The end record of an archive without a comment, as ours are. */
const ARCHIVE_END = 'PK\x05\x06';
const ARCHIVE_END_SIZE = 22;

/** Whether the bytes are a complete database or archive, and not a truncated download or another page. */
export function isWhole(content: Uint8Array): boolean {
  return (
    isWholeDatabase(content) || textAt(content, content.length - ARCHIVE_END_SIZE, ARCHIVE_END.length) === ARCHIVE_END
  );
}

/** A database states its own size in its header. */
function isWholeDatabase(content: Uint8Array): boolean {
  if (textAt(content, 0, DATABASE_START.length) !== DATABASE_START) return false;
  const header = new DataView(content.buffer, content.byteOffset);
  return header.getUint16(16) * header.getUint32(28) === content.length;
}

function textAt(content: Uint8Array, position: number, length: number): string {
  return String.fromCharCode(...content.subarray(Math.max(0, position), Math.max(0, position + length)));
}
