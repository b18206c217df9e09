/** Which occurrences of a repeating activity an edit or a deletion means. */
export enum UpdateSelection {
  ThisOnly,
  /** This one and the later ones that are not completed. */
  ThisAndFuture,
}
