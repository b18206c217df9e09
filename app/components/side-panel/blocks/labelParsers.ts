/** The automation id of a control, from its visible label. */
export const testIdParser = (text: string, suffix = ''): string => text.toLowerCase().replace(/\s/g, '') + suffix;

/** The name of a simulated device as riders see it, without the "#" and what follows. */
export const simDeviceNameParser = (name: string): string => name.replace(/#.+$/s, '');
