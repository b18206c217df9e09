import { Token } from '../container/Token';

export interface Intensity {
  /** The level that the member picks, 1 to 10. */
  readonly value: number;
  /** The intensity factor that the level stands for. */
  readonly computed: number;
  /** In the current language. */
  readonly text: () => string;
}

/** The levels of perceived exertion. */
export interface IIntensityList {
  readonly intensities: readonly Intensity[];
}

export const IIntensityListType = Token.for<IIntensityList>('IIntensityList');
