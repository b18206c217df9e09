import { createContext, useContext } from 'react';
import { Heading, type HeadingProps } from '../text/Heading';

/** The id by which the nearest layer finds its title. */
export const LayerTitleId = createContext<string | undefined>(undefined);

/** For a title that is no `LayerTitle`. */
export const useLayerTitleId = () => useContext(LayerTitleId);

/** The heading that names its layer, for a screen reader too. Each layer has one at most. */
export const LayerTitle = (props: HeadingProps) => <Heading id={useLayerTitleId()} {...props} />;
