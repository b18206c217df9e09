/** Hears of thrown errors and rejected promises that no code handles. The browser still reports them in its console. */
export function onUnhandledError(listener: (error: unknown) => void): () => void {
  const onError = ({ error, message }: ErrorEvent) => listener(error ?? message);
  const onRejection = ({ reason }: PromiseRejectionEvent) => listener(reason);
  addEventListener('error', onError);
  addEventListener('unhandledrejection', onRejection);
  return () => {
    removeEventListener('error', onError);
    removeEventListener('unhandledrejection', onRejection);
  };
}
