/**
 * Takes reports to the service at the address that the build was given, or to the developer console when it was given
 * none. Never fails its caller.
 */
export function makeReportSink(name: string, address: string | undefined): (report: object) => Promise<void> {
  return async (report) => {
    if (!address) {
      console.info(name, report);
      return;
    }
    try {
      const headers = { 'Content-Type': 'application/json' };
      // A report that is on its way survives the page.
      await fetch(address, { method: 'POST', headers, body: JSON.stringify(report), keepalive: true });
    } catch (failure) {
      console.error(`${name} could not be sent`, failure);
    }
  };
}
