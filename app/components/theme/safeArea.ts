import type { ViewStyle } from 'react-native';

type Edge = 'Top' | 'Right' | 'Bottom' | 'Left';

/** Keeps content clear of notches and system bars at the given edges. */
export const safeArea = (...edges: Edge[]): ViewStyle =>
  Object.fromEntries(edges.map((edge) => [`padding${edge}`, `env(safe-area-inset-${edge.toLowerCase()})`]));
