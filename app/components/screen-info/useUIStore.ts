import { useContainer } from '@app/core/container/useContainer';
import { UIStore } from './UIStore';

/** The screen information, for a component that is an `observer`. */
export const useUIStore = (): UIStore => useContainer(UIStore);
