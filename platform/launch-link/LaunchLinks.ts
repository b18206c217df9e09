/** Links that open the application at a certain screen, as "velantor://calendar". */
export interface LaunchLinks {
  /** The link that started the application, or null. */
  getInitialLink(): string | null;
  /** Told of every link that is opened while the application runs. Gives a function that ends the subscription. */
  addListener(listener: (link: string) => void): () => void;
}
