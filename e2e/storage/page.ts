/*
 * Puts a kit on the window, through which a test driving the page can open the storage and reach
 * the tab lock, the timers and the check for a full disk. Opening gives the database connection
 * and the file system over one and the same storage.
 */
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { isDiskFull } from '@platform/storage/isDiskFull';
import { openStorage } from '@platform/storage/openStorage';
import { TabLock } from '@platform/tab-lock/TabLock';
import { WorkerTimers } from '@platform/timers/WorkerTimers';

/** Opens the storage as the launch does, and exposes it to the journeys. */
async function open() {
  const storage = await openStorage();
  const db = new MobileDbConnection(await storage.openDatabase('/databases/test.sqlite'));
  const files = new MobileFileSystem(storage.files);
  // Opening again finds the table in place and keeps its rows.
  await db.executeSql('CREATE TABLE IF NOT EXISTS Ride (id INTEGER PRIMARY KEY, batch INTEGER, name TEXT)');
  return { storage, db, files };
}

const kit = { open, isDiskFull, TabLock, WorkerTimers };

declare global {
  interface Window {
    kit: typeof kit;
    opened: Awaited<ReturnType<typeof open>>;
    lock: TabLock;
    lost: boolean;
    replaced: boolean;
    reportLine(count: number): Promise<void>;
    reportHalfway(): Promise<void>;
  }
}

window.kit = kit;
