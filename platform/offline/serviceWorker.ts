/// <reference lib="webworker" />
import type { NotificationPress } from '../notification/ongoingNotification';

declare const self: ServiceWorkerGlobalScope;
/** Written in by the build: every file of the application, and a name that changes with any of them. */
declare const __OFFLINE_FILES__: readonly string[];
declare const __OFFLINE_VERSION__: string;

const CACHE = `velantor-${__OFFLINE_VERSION__}`;
const isApplicationFile = new Set(__OFFLINE_FILES__.map((file) => new URL(file, self.registration.scope).href));
const startPage = new URL('./', self.registration.scope).href;
/** The build names these files after their content. */
const neverChanges = (url: string) => url.startsWith(new URL('./assets/', self.registration.scope).href);

async function install(): Promise<void> {
  const urls = [startPage, ...isApplicationFile];
  const responses = await Promise.all(urls.map(load));
  const cache = await caches.open(CACHE);
  await Promise.all(responses.map((response, position) => cache.put(urls[position]!, response)));
  // The next page load then gets this version, even if a tab of the old one is still open.
  await self.skipWaiting();
}

/** A captive portal answers with its own page. If that were cached, the rider would see it from then on. */
async function load(url: string): Promise<Response> {
  const response = await fetch(url, { cache: neverChanges(url) ? 'default' : 'reload' });
  const isOurs = url === startPage ? namesOurFiles(await response.clone().text()) : !isPage(response);
  if (!response.ok || !isOurs) throw new Error(`${url} did not arrive`);
  return response;
}

const namesOurFiles = (page: string) => __OFFLINE_FILES__.some((file) => page.includes(file));
const isPage = ({ headers }: Response) => headers.get('Content-Type')?.startsWith('text/html') ?? false;

/** An open page still requests the files of its own version, and may outlive several updates. Each takes some megabytes. */
const KEPT_VERSIONS = 4;

async function removeEarlierVersions(): Promise<void> {
  const versions = (await caches.keys()).filter((name) => name.startsWith('velantor-'));
  await Promise.all(versions.slice(0, -KEPT_VERSIONS).map((name) => caches.delete(name)));
}

/**
 * The browser stores a script's compiled code with the copy in this cache. A script that a worker takes from the HTTP
 * cache would be compiled again.
 */
async function fromCache(url: string, request: Request): Promise<Response> {
  const cache = await caches.open(CACHE);
  return (await cache.match(url)) ?? (await caches.match(url)) ?? fetch(request);
}

/** The page names its files relative to itself, so it works at its own address alone. */
async function openPage(request: Request): Promise<Response> {
  const { origin, pathname, search } = new URL(request.url);
  if (origin + pathname === startPage) return fromCache(startPage, request);
  const isAnotherPage = pathname.endsWith('.html') && !pathname.endsWith('/index.html');
  return isAnotherPage ? fetch(request) : Response.redirect(startPage + search);
}

/** A press on a notification's button goes to the page. A press on the notification itself brings the page forward. */
async function forwardPress({ action, notification }: NotificationEvent): Promise<void> {
  const pages = await self.clients.matchAll({ type: 'window' });
  const [latest] = pages;
  if (!latest) return notification.close();
  if (!action) return void (await latest.focus());
  for (const page of pages) page.postMessage({ tag: notification.tag, pressId: action } satisfies NotificationPress);
}

self.addEventListener('notificationclick', (event) => event.waitUntil(forwardPress(event)));
self.addEventListener('install', (event) => event.waitUntil(install()));
self.addEventListener('activate', (event) => event.waitUntil(removeEarlierVersions().then(() => self.clients.claim())));
self.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.method !== 'GET') return;
  if (request.mode === 'navigate') event.respondWith(openPage(request));
  else if (neverChanges(request.url) || isApplicationFile.has(request.url))
    event.respondWith(fromCache(request.url, request));
});
