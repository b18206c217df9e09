import { sampleRiders } from '@service/sample/sampleRiders';
import { type RunningService, type ServiceOptions, startService } from '@service/startService';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { launchChromium, WITHOUT_UNSEEN_PAGES } from './chromium';

/** The folder of the built application. Set VELANTOR_PAGES to test another build. */
export const PAGES = process.env.VELANTOR_PAGES || fileURLToPath(new URL('../dist', import.meta.url));

export const SCREENS = {
  phone: { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true },
  tablet: { viewport: { width: 1180, height: 820 }, hasTouch: true, isMobile: true },
} satisfies Record<string, BrowserContextOptions>;

export type Screen = keyof typeof SCREENS;
export const screens = Object.keys(SCREENS) as Screen[];

/** What the browser itself prints about a request that failed. */
const FAILED_REQUEST = /^Failed to load resource|net::ERR_/;
/**
 * SQLite's pool logs this when it frees a slot that the previous page had named but not yet written. It is harmless.
 */
const FREED_PLACE = 'Disassociating file with bad digest.';
/** A page that starts slowly on a busy machine uses its preloaded files later than the browser expects. */
const SLOW_START = 'was preloaded using link preload but not used';
const BLOCKED_WORKER = 'Service Worker registration blocked by Playwright';

/** A fresh phone or tablet: nothing is installed on it, and nobody is signed in. */
export class Device {
  /** Errors and warnings in the console, and errors that no code handled. */
  readonly complaints: string[] = [];

  constructor(
    readonly context: BrowserContext,
    readonly address: string,
  ) {
    context.on('weberror', (event) => this.complaints.push(String(event.error())));
    context.on('console', (message) => {
      const text = message.text();
      const isExpected =
        FAILED_REQUEST.test(text) || [FREED_PLACE, BLOCKED_WORKER].includes(text) || text.includes(SLOW_START);
      if (['error', 'warning'].includes(message.type()) && !isExpected) this.complaints.push(text);
    });
  }

  /** Another tab with the application. It is still starting. `path` follows the application's address, as "?tablet=1". */
  async open(path = ''): Promise<Page> {
    const page = await this.context.newPage();
    await page.goto(this.address + path);
    return page;
  }
}

/** The local web service with fresh data, and the built application on it. */
export class Application {
  private devices: Device[] = [];

  private constructor(
    readonly service: RunningService,
    private readonly folder: string,
    private readonly browserFlags: readonly string[],
  ) {}

  static async start(
    pages = PAGES,
    browserFlags: readonly string[] = [],
    options: ServiceOptions = {},
  ): Promise<Application> {
    const folder = await mkdtemp(join(tmpdir(), 'velantor-'));
    const service = await startService({ staticFolder: pages, dataFile: join(folder, 'service.sqlite'), ...options });
    return new Application(service, folder, browserFlags);
  }

  /**
   * The service worker copies the whole application onto each device, which takes seconds. A journey that needs it, as
   * one that starts without a network does, sets `serviceWorkers` to "allow".
   */
  async newDevice(screen: Screen, options: BrowserContextOptions = {}): Promise<Device> {
    const settings = { locale: 'en-US', reducedMotion: 'reduce', serviceWorkers: 'block', ...SCREENS[screen] } as const;
    const context = await launchChromium('', { ...settings, ...options }, [WITHOUT_UNSEEN_PAGES, ...this.browserFlags]);
    const device = new Device(context, this.service.address);
    this.devices.push(device);
    return device;
  }

  /**
   * Ends a journey, and fails it if any page logged an error or a warning that the journey has not removed from
   * `complaints`.
   */
  async putDevicesAway(): Promise<void> {
    const devices = this.devices;
    this.devices = [];
    await Promise.all(
      devices.map(async ({ context }) => {
        // A page may still be waiting for a request that a journey answers.
        await context.unrouteAll({ behavior: 'ignoreErrors' });
        await context.close();
      }),
    );
    const complaints = devices.flatMap((device) => device.complaints);
    if (complaints.length) throw new Error(`The application complained:\n${complaints.join('\n')}`);
  }

  async stop(): Promise<void> {
    await this.service.stop();
    await rm(this.folder, { recursive: true, force: true });
  }
}

/** Signs a sample rider in from the login screen, and goes through the welcome screens to the first section. */
export async function signIn(page: Page, username = 'robin'): Promise<void> {
  await enterCredentials(page, username);
  const form = page.getByTestId('birth-month');
  const skip = page.getByTestId('onboardingSkip');
  const header = page.getByRole('banner');
  await form.or(skip).or(header).first().waitFor();
  if (await form.isVisible()) await completeAccount(page);
  await skip.or(header).first().waitFor();
  if (await skip.isVisible()) await skip.click();
  await header.waitFor();
}

/** Fills in a new rider's form, and sends it. A form in another language needs its words. */
export async function completeAccount(page: Page, month = 'March', send = 'Continue'): Promise<void> {
  await page.locator('[inputmode=numeric]').fill('230');
  await page.locator('[inputmode=decimal]').fill('68,5');
  for (const [field, name] of Object.entries({ month, day: '4', year: '1992' })) {
    await page.getByTestId(`birth-${field}`).click();
    await page.getByRole('radio', { name, exact: true }).click();
  }
  await page.getByRole('button', { name: send }).click();
}

/** Fills in the login screen and sends it, by default with the sample rider's own password. */
export async function enterCredentials(page: Page, username: string, password = passwordOf(username)): Promise<void> {
  await page.getByTestId('usernameInput').fill(username);
  await page.getByTestId('passwordInput').fill(password);
  await page.getByTestId('loginButtonEnabled').click();
}

/** The browser loses a reload that comes while the page moves through its history, so a rider tries again. */
export async function reload(page: Page): Promise<void> {
  await page.reload({ timeout: 10_000 }).catch(() => page.reload());
}

/** Simulates the rider's return to the tab. A headless browser never hides a page by itself. */
export async function comeBack(page: Page): Promise<void> {
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
}

/**
 * Waits until the service worker has cached the application, so that it starts without a network. The device must allow
 * service workers.
 */
export async function waitUntilKept(page: Page): Promise<void> {
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
}

export function passwordOf(username: string): string {
  const rider = sampleRiders.find(({ member }) => member.Username === username);
  if (!rider) throw new Error(`There is no sample rider ${username}`);
  return rider.password;
}
