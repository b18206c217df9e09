/** The automation id of a control, from its visible label. */
export const testIdParser = (text: string, suffix = ''): string => text.toLowerCase().replace(/\s/g, '') + suffix;
