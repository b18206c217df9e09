/** The store's prompt for a rating. */
export const InAppReview = {
  /** The platform decides whether a prompt is shown. A page is in no store, so a browser shows none. */
  requestReview(): void {},
};
