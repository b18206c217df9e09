/*
 * Shows a side panel with the given title and a fixed notice. The title goes through tStr here, so
 * callers pass it untranslated.
 */
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';

/** Stands for every side panel that is still to come. */
export function PlaceholderPanel({ title }: { readonly title: string }) {
  // Renders the panel again after a change of language, so that both texts are translated anew.
  useSubscribeToLanguageChanges();
  return (
    <BasicSidePanel title={tStr(title)}>
      <BodyText color="grey9" text={tStr('This screen is on its way.')} style={{ padding: 16 }} />
    </BasicSidePanel>
  );
}
