/** The name of a simulated device as riders see it, without the "#" and what follows. */
export const simDeviceNameParser = (name: string): string => name.replace(/#.+$/s, '');
