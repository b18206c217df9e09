/*
 * Serves the built application from one folder. `answer` turns the path into a file, picks the
 * smallest form that the browser accepts, and sends it with headers for caching, or just a status
 * where no body is due. Paths are checked before the disk is touched, and whatever is not a
 * regular file counts as not found.
 */
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, resolve, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { accepts } from './compression';

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.zip': 'application/zip',
};

/** The build puts a hash of the content into these names. */
const NEVER_CHANGES = /^\/assets\/.+-[\w-]{8}\.\w+$/;

/**
 * Looks at the last part of the path alone: "/a/b.js" names a file, "/v1.2/plan" does not.
 */
const NAMES_A_FILE = /\.[^/]*$/;

/** The build leaves compressed copies beside its files. The smallest comes first. */
const COMPRESSED = [
  { encoding: 'br', extension: '.br' },
  { encoding: 'gzip', extension: '.gz' },
];

interface FoundFile {
  readonly file: string;
  readonly size: number;
  readonly modified: Date;
}

interface SentFile extends FoundFile {
  readonly encoding?: string;
}

/** The built application. Paths that name no file are the application's own and lead to its page. */
export class StaticFiles {
  private readonly root: string;

  constructor(folder: string) {
    // `resolve` makes the folder absolute, which the prefix check in `locate` relies on.
    this.root = resolve(folder);
  }

  async answer(request: IncomingMessage, response: ServerResponse, { pathname: path, search }: URL): Promise<void> {
    if (request.method !== 'GET' && request.method !== 'HEAD') return end(response, 405);
    const found = await this.find(path === '/' ? '/index.html' : path);
    if (!found) {
      // A missing page must give 404 at the root, since a redirect from there would lead to itself
      // for ever.
      if (path === '/' || NAMES_A_FILE.test(path)) return end(response, 404);
      // The page names its files relative to itself, so it works at the root alone.
      response.setHeader('Location', `/${search}`);
      return end(response, 302);
    }

    const sent = await smallestForm(found, request.headers['accept-encoding']);
    // Size and time are those of the form that is sent, in base 36; a size of 1000 gives "rs". The
    // headers for caching are set before the 304, so that it carries them too.
    const tag = `"${sent.size.toString(36)}-${sent.modified.getTime().toString(36)}"`;
    // With `no-cache` a browser may keep the file, but has to ask each time, and the tag then
    // spares it the body.
    response.setHeader('Cache-Control', NEVER_CHANGES.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache');
    response.setHeader('Vary', 'Accept-Encoding');
    response.setHeader('ETag', tag);
    if (request.headers['if-none-match'] === tag) return end(response, 304);

    // The type comes from the original's name, because a compressed copy ends in ".br" or ".gz".
    // The length is that of the copy.
    response.setHeader('Content-Type', TYPES[extname(found.file).toLowerCase()] ?? 'application/octet-stream');
    response.setHeader('Content-Length', sent.size);
    if (sent.encoding) response.setHeader('Content-Encoding', sent.encoding);
    if (request.method === 'HEAD') return end(response, 200);
    await pipeline(createReadStream(sent.file), response);
  }

  /** Nothing outside the folder, and no hidden file, is ever found. */
  private async find(path: string): Promise<FoundFile | null> {
    const file = this.locate(path);
    return file ? lookAt(file) : null;
  }

  private locate(path: string): string | null {
    let name: string;
    try {
      // Decoded before the checks, so that they see "%2e%2e" as the dots it stands for.
      name = decodeURIComponent(path);
    } catch {
      return null;
    }
    // The dot turns "/a.css" into "./a.css". An absolute name would make `resolve` drop the root.
    const file = resolve(this.root, `.${name}`);
    // With the separator, a neighbouring folder whose name merely begins like the root's does not
    // pass.
    const isInside = file.startsWith(this.root + sep);
    return isInside && !name.includes('\0') && !/[\\/]\./.test(name) ? file : null;
  }
}

async function lookAt(file: string): Promise<FoundFile | null> {
  const found = await stat(file).catch(() => null);
  return found?.isFile() ? { file, size: found.size, modified: found.mtime } : null;
}

async function smallestForm(found: FoundFile, accepted = ''): Promise<SentFile> {
  // The order of the list decides, not the browser's. Where a copy is missing the next encoding is
  // tried, and the original is the last resort.
  for (const { encoding, extension } of COMPRESSED) {
    if (!accepts(accepted, encoding)) continue;
    const copy = await lookAt(found.file + extension);
    if (copy) return { ...copy, encoding };
  }
  return found;
}

function end(response: ServerResponse, status: number): void {
  response.statusCode = status;
  response.end();
}
