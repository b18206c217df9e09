import { createContext, useContext } from 'react';
import type { BlueprintViewModel } from './BlueprintViewModel';

export const BlueprintContext = createContext<BlueprintViewModel | null>(null);

/** The wizard around the calling step. A step exists only while it shows, so it keeps every answer here. */
export function useBlueprint(): BlueprintViewModel {
  const blueprint = useContext(BlueprintContext);
  if (!blueprint) throw new Error('A step of the wizard is shown outside of the wizard');
  return blueprint;
}
