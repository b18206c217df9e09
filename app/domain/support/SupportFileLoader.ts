import { SUPPORT_EMAIL } from '@app/api/configuration';
import { inject } from '@app/core/container/inject';
import { FileSystem } from '@app/data/files/FileSystem';
import { downloadFile } from '@platform/files/downloadFile';
import { openLink } from '@platform/links/openLink';
import { MobileArchiveService } from './MobileArchiveService';

export const SUPPORT_FILE_NAME = 'supportfiles.zip';

// Support reads English, so these are not translated.
const OFFLINE_MAIL = {
  subject: '[AppOffline] Share App Logs with Velantor Support',
  body: 'Hi, this application is unable to authenticate login credentials properly due to it being offline, possibly indicating a DNS or network error. See attached logging for more details.',
};
const PLAIN_MAIL = {
  subject: 'Share App Logs with Velantor Support',
  body: 'Hi, please find attached my Velantor App Logs.',
};

/** A web page cannot attach a file to a mail. So the package is downloaded, and the rider attaches it to the mail. */
export class SupportFileLoader {
  static readonly singleton = true;

  constructor(
    private readonly archives = inject(MobileArchiveService),
    private readonly files = inject(FileSystem),
    private readonly browser = { downloadFile, openLink },
  ) {}

  /** Packs the rider's logs, log archives and ride files. Rejects if there is no package to hand over. */
  async sharePackage(isOffline: boolean): Promise<void> {
    const archive = await this.archives.compress(await this.archives.getSupportPackageFiles(), true);
    if (!archive) throw new Error('The support package could not be made');
    try {
      this.shareContent(await this.files.readRaw(archive.path), isOffline);
    } finally {
      await this.files.delete(archive.path).catch(() => undefined);
    }
  }

  private shareContent(content: Uint8Array, isOffline: boolean): void {
    const { subject, body } = isOffline ? OFFLINE_MAIL : PLAIN_MAIL;
    this.browser.downloadFile(SUPPORT_FILE_NAME, 'application/zip', content);
    this.browser.openLink(
      `mailto:${SUPPORT_EMAIL}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`,
    );
  }
}
