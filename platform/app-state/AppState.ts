export type AppStateName = 'active' | 'background';

/** Whether the user has the application in front. */
export interface AppState {
  readonly current: AppStateName;
  onChange(listener: (state: AppStateName) => void): () => void;
}
