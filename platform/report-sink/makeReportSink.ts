/**
 * Sends reports to the service at the given address, or prints them to the developer console when there is none. Never
 * fails its caller.
 */
export function makeReportSink(name: string, address: string | undefined): (report: object) => Promise<void> {
  return async (report) => {
    if (!address) {
      console.info(name, report);
      return;
    }
    try {
      const headers = { 'Content-Type': 'application/json' };
      // With `keepalive`, the browser completes the request even if the page closes.
      await fetch(address, { method: 'POST', headers, body: JSON.stringify(report), keepalive: true });
    } catch (failure) {
      console.error(`${name} could not be sent`, failure);
    }
  };
}
