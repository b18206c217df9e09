import { tStr } from '@app/core/translation/tStr';
import { reloadPage } from '@platform/page/page';
import Button from '../buttons/Button';
import { LoadFailed } from '../feedback/onDemand';
import { Icon } from '../icons/Icon';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { AlertScreen } from './AlertScreen';
import { explainFailure } from './explainFailure';

export interface FailureScreenProps {
  readonly failure: unknown;
  readonly title?: string;
  readonly onRetry: () => void;
  /** Pass this if the application works without the step that failed. */
  readonly onContinue?: () => void;
  /** Pass this if only a route or a layer failed. */
  readonly onClose?: () => void;
}

/**
 * Says what failed, and offers to try again. Code that could not be loaded may belong to a version that is gone, and some
 * browsers never load a script again that failed once: then only a reload helps.
 */
export function FailureScreen({
  failure,
  title = tStr('Velantor could not start'),
  onRetry,
  onContinue,
  onClose,
}: FailureScreenProps) {
  useSubscribeToLanguageChanges();
  return (
    <AlertScreen
      symbol={<Icon name="error-filled" size={48} color="red2" />}
      title={title}
      isRaised={onClose !== undefined}
      text={explainFailure(failure)}
    >
      <Button type="primary" text={tStr('Try Again')} onPress={onRetry} />
      {failure instanceof LoadFailed && <Button type="basic" text={tStr('Reload')} onPress={reloadPage} />}
      {onContinue && <Button type="basic" text={tStr('Continue')} onPress={onContinue} />}
      {onClose && <Button type="basic" text={tStr('Close')} onPress={onClose} />}
    </AlertScreen>
  );
}
