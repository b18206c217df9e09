// What the footers of a completed ride and of a completed activity have in common.

import { UrlService } from '@app/api/UrlService';
import { useClick } from '@app/components/analytics/useClick';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';

/** Opens the page of a ride or activity on the web site. */
export const AnalyzeButton = observer(function AnalyzeButton(props: {
  readonly id: string;
  readonly isDisabled: boolean;
}) {
  const click = useClick();
  const address = useContainer(UrlService).workoutRecordUrl(props.id);
  return (
    <SidePanelFooterButton
      text={tStr('Analyze')}
      icon="web-link"
      accessibilityLabel={tStr({
        id: 'Analyze this ride on {site}. This button exits the application.',
        values: { site: new URL(address).hostname },
      })}
      isDisabled={props.isDisabled}
      onPress={click('analyze', () => openLink(address))}
    />
  );
});
