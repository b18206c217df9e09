/*
 * Scrolls the fields of a form, shares the form state with them through a context, and reveals a
 * wrong field after a submission. Items register their views by id in a map; when a submission has
 * ended, the views whose ids have errors are handed to `revealFirst`.
 */
import { revealFirst } from '@platform/focus/revealFirst';
import { createContext, type ReactNode, type RefObject, useContext, useEffect, useMemo, useRef } from 'react';
import { ScrollView, type ScrollViewProps, type View } from 'react-native';
import type { FormState } from './FormState';

export interface ScrollingFormContextValue {
  addFormItemRef(id: string, view: RefObject<View | null>): void;
  readonly formState: FormState;
}

export const ScrollingFormContext = createContext<ScrollingFormContextValue | null>(null);

export function useScrollingFormContext(): ScrollingFormContextValue {
  const context = useContext(ScrollingFormContext);
  if (!context) throw new Error('A form item needs a ScrollingForm around it');
  return context;
}

export interface ScrollingFormProps extends ScrollViewProps {
  readonly formState: FormState;
  readonly children?: ReactNode;
}

/** The scrolling part of a form. A submission that leaves errors brings the first wrong field into view. */
export function ScrollingForm({ formState, children, ...rest }: ScrollingFormProps) {
  // Kept in a ref, so registering a view causes no render. The map keeps the order of
  // registration, whatever the order of the keys in `errors`.
  const items = useRef(new Map<string, RefObject<View | null>>());
  const context = useMemo(
    () => ({
      formState,
      addFormItemRef: (id: string, view: RefObject<View | null>) => void items.current.set(id, view),
    }),
    [formState],
  );

  const { errors, submitCount, isSubmitting = false } = formState;
  // The count already dealt with. It starts at the current one, so mounting with old errors moves
  // nothing, and errors that change under the same count are ignored.
  const judged = useRef(submitCount);
  useEffect(() => {
    // Some forms raise `submitCount` first and find their errors only during the submission.
    if (isSubmitting || submitCount === judged.current) return;
    judged.current = submitCount;
    revealFirst([...items.current].filter(([id]) => errors[id]).map(([, view]) => view.current));
  }, [errors, submitCount, isSubmitting]);

  return (
    <ScrollView keyboardShouldPersistTaps="handled" {...rest}>
      <ScrollingFormContext.Provider value={context}>{children}</ScrollingFormContext.Provider>
    </ScrollView>
  );
}
