/**
 * Asks Chromium again not to delete the data when space runs short. It agrees once the rider has allowed notifications,
 * installed the application or bookmarked it, and shows no question. Other browsers may show one each time.
 */
export async function protectFiles(): Promise<void> {
  const { storage, storageBuckets } = navigator;
  if (!storageBuckets || !(await storage.persist())) return;
  // A bucket stays unprotected until it is opened again.
  for (const name of await storageBuckets.keys()) await storageBuckets.open(name, { persisted: true });
}
