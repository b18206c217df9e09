/** Whether the device shows clock times as 00:00 to 23:59. */
export async function is24HourTimeFormat(): Promise<boolean> {
  const { hourCycle } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions();
  return hourCycle === 'h23' || hourCycle === 'h24';
}
