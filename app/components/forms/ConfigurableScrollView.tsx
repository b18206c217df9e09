import { createContext, useCallback, useState } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

type Configure = (properties: ScrollViewProps) => void;

/** Lets a descendant override props of the enclosing scroll view. */
export const CSVContext = createContext<Configure>(() => undefined);

/** A scroll view that its descendants can change: while one is dragged, nothing scrolls. */
export function ConfigurableScrollView(props: ScrollViewProps) {
  const [overrides, setOverrides] = useState<ScrollViewProps>({});
  const configure = useCallback<Configure>((properties) => setOverrides((last) => ({ ...last, ...properties })), []);
  return (
    <CSVContext.Provider value={configure}>
      <ScrollView {...props} {...overrides} />
    </CSVContext.Provider>
  );
}
