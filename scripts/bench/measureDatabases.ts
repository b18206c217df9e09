import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { openMemoryDatabase, openMemoryEngine } from '@platform/sqlite/openMemoryDatabase';
import { startService } from '@service/startService';
import { launchChromium } from '../../e2e/chromium';
import { type DatabaseFigures, measureDatabase } from './database/measureDatabase';
import { timeEngine } from './database/timeEngine';

/** In the browser's private files, through the storage worker: what riders have. */
export async function measureInBrowser(page: string): Promise<DatabaseFigures> {
  const service = await startService({ staticFolder: page });
  const browser = await launchChromium();
  try {
    const tab = await browser.newPage();
    await tab.goto(service.address);
    return await tab.evaluate(() => window.measureDatabase());
  } finally {
    await browser.close();
    await service.stop();
  }
}

/** In the memory of this process, without a worker: what the data layer itself costs. */
export async function measureInMemory(packaged: Uint8Array): Promise<DatabaseFigures> {
  const engine = await openMemoryEngine(packaged);
  return measureDatabase(new MobileDbConnection(await openMemoryDatabase(packaged)), (task) =>
    timeEngine(engine, task),
  );
}
