/** The kinds of banner, in the order of their slots. */
export const bannerIntents = ['error', 'warning', 'success', 'info', 'calendar', 'sync'] as const;

export type BannerIntent = (typeof bannerIntents)[number];
