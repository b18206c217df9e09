/*
 * Shows the side panel of one outside service: what is synced, the terms, and one footer button. A
 * connected service can be disconnected here, after a confirmation in an overlay; for the others
 * the button opens the website, where connecting takes place. The texts come from the provider's
 * info and the connection state from RideSyncService. The progress and the error of a
 * disconnection pass through sidePanelState, which the panel displays.
 */
import { WEBSITE_NAME } from '@app/api/configuration';
import { UrlService } from '@app/api/UrlService';
import LinkText from '@app/components/buttons/LinkText';
import { Divider } from '@app/components/feedback/Divider';
import { FormNotification } from '@app/components/forms/FormNotification';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { Icon } from '@app/components/icons/Icon';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterButton } from '@app/components/side-panel/blocks/Footer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { IntegrationTokenType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { type DataDispositionChoice, RideSyncService } from '@app/domain/outside-services/RideSyncService';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type LegalLink, legalLinks } from '../legalLinks';
import type { ProviderInfo, SyncSectionTexts } from './providerInfo';
import { ProviderLogo } from './ProviderLogo';
import { RideSyncDisconnectOverlay } from './RideSyncDisconnectOverlay';

/** The panel stays until the website has had time to cover it. */
const CLOSING_DELAY = 1000;

/** What is exchanged with one outside service, and the way to connect or disconnect it. */
export const RideSyncProviderPanel = observer(function RideSyncProviderPanel({
  info,
}: {
  readonly info: ProviderInfo;
}) {
  const { provider, name } = info;
  const rideSync = useContainer(RideSyncService);
  const urls = useContainer(UrlService);
  const panels = useContainer(SidePanelService);
  const overlay = useOverlayContext();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();

  // Closes the overlay first, so that the panel beneath it can show the progress and a possible
  // error.
  const onConfirm = (choice: DataDispositionChoice) => {
    overlay.close();
    // The service's result is reduced to true, and a failure to one general message in the rider's
    // language. The original reason does not reach the panel.
    void runFormSubmitFn(() =>
      rideSync.disconnectProvider(provider, choice).then(
        () => true,
        () => Promise.reject(new Error(tStr('Something went wrong, please try again.'))),
      ),
    );
  };
  const disconnect: FooterButton = {
    text: tStr('Disconnect'),
    props: { type: 'secondary' },
    // The overlay gets the name and the callback as its props. Nothing is disconnected until it
    // calls onConfirm with the rider's choice.
    onPress: () => overlay.openCustom(RideSyncDisconnectOverlay, { name, onConfirm }),
  };
  const manage: FooterButton = {
    text: tStr('Manage Settings'),
    props: {
      icon: 'web-link',
      iconSide: 'right',
      accessibilityLabel: tStr({
        id: 'Manage Settings. Select to manage your {name} preferences on {website}. This link exits the application.',
        values: { name, website: WEBSITE_NAME },
      }),
    },
    // Opens the website first and closes the panels a second later. In the opposite order the
    // rider would see the panel vanish before the website appears.
    onPress: () => {
      openLink(urls.rideSyncUrl());
      setTimeout(() => panels.closeAll(), CLOSING_DELAY);
    },
  };
  const { heading, introduction, sections } = info.content();
  // The connection state picks the footer button, so Manage Settings is also the way to connect a
  // service. The terms get the name of the enum member, found by its value, rather than the
  // display name from the info.
  return (
    <BasicSidePanel
      scroll
      title={tStr('Activity Sync')}
      titleIconNode={<ProviderLogo provider={provider} size={24} />}
      submissionStatus={sidePanelState.submissionStatus}
      footer={{ type: 'success-only', button2: rideSync.isProviderConnected(provider) ? disconnect : manage }}
    >
      <View style={styles.column}>
        {sidePanelState.error && <FormNotification type="error" text={sidePanelState.error} />}
        <Heading level="6" text={heading} />
        <BodyText level="small" text={introduction} />
        {sections.map((section) => (
          <SyncSection key={section.title} {...section} />
        ))}
        <SyncTermsNotice name={IntegrationTokenType[provider]} />
      </View>
    </BasicSidePanel>
  );
});

/**
 * Titles and items also serve as React keys, so they must be unique within their list. The bullet
 * is hidden from screen readers, because the list roles already tell them that these are items.
 */
function SyncSection({ title, subtitle, kind, items }: SyncSectionTexts) {
  return (
    <View style={styles.section}>
      <View style={styles.header}>
        <View style={styles.fill}>
          <Heading level="8" text={title} />
          {subtitle && <BodyText level="small" color="grey9" text={subtitle} />}
        </View>
        {kind && <Icon name={kind} size={24} />}
      </View>
      <Divider color="grey5" />
      <View role="list" style={styles.items}>
        {items.map((item) => (
          <View key={item} role="listitem" style={styles.item}>
            <BodyText aria-hidden level="small" text="•" />
            <BodyText level="small" text={item} style={styles.fill} />
          </View>
        ))}
      </View>
    </View>
  );
}

const SyncTermsNotice = observer(function SyncTermsNotice({ name }: { readonly name: string }) {
  const { terms, privacy, disclaimer } = legalLinks(useContainer(UrlService));
  // A legal link calls its text "name", while LinkText expects "text", so it is renamed and the
  // remaining properties are passed on as they are. The links are inline because they stand in the
  // middle of a sentence.
  const link = ({ name: text, ...rest }: LegalLink) => <LinkText {...rest} text={text} isInline hasUnderline />;
  const lead = tStr({ id: 'By syncing your rides with {name}, you agree to the', values: { name } });
  return (
    <BodyText level="micro" color="grey9" style={styles.terms}>
      {lead} {link(terms)}, {link(privacy)} and {link(disclaimer)}.
    </BodyText>
  );
});

/**
 * The fill style gives a text the width that is left beside an icon or a bullet, so a long line
 * wraps instead of pushing past the edge.
 */
const styles = StyleSheet.create({
  column: { gap: 16 },
  fill: { flex: 1 },
  section: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey5 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 16, padding: 16 },
  items: { padding: 16, gap: 8 },
  item: { flexDirection: 'row', gap: 8 },
  terms: { textAlign: 'center' },
});
