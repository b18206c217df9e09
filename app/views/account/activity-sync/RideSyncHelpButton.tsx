/*
 * Shows a small button that opens the Activity Sync support page outside the app. The visible text
 * is only "Help", so the accessibility label adds where the press leads and that it leaves the
 * application.
 */
import { WEBSITE_NAME } from '@app/api/configuration';
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';

export const RideSyncHelpButton = observer(function RideSyncHelpButton() {
  const urls = useContainer(UrlService);
  return (
    <Button
      type="basic"
      size="small"
      text={tStr('Help')}
      accessibilityLabel={tStr({
        id: 'Help. Select to view Activity Sync help on {website}. This button exits the application.',
        values: { website: WEBSITE_NAME },
      })}
      onPress={() => openLink(urls.rideSyncSupportUrl())}
    />
  );
});
