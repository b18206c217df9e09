/*
 * Draws the support panel: rows that lead to help, and below them the legal links, the app's
 * version and a trademark notice. A row either stays in the app, by opening a side panel or a
 * modal through its service, or leaves it through `openLink` with an address from `UrlService`.
 * `SupportLinkRow` gives the rows one look and knows nothing of where they lead. The legal links
 * come from `legalLinks` at each render, which keeps their spoken labels in the current language.
 */
import { PODCAST_NAME, WEBSITE_NAME } from '@app/api/configuration';
import { UrlService } from '@app/api/UrlService';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import LinkText from '@app/components/buttons/LinkText';
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Divider } from '@app/components/feedback/Divider';
import { Icon } from '@app/components/icons/Icon';
import { ModalService } from '@app/components/modal/ModalService';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { textOf, tStr } from '@app/core/translation/tStr';
import { DeviceHelpPanel } from '@app/slots/devices';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { legalLinks } from '../legalLinks';
import { ReleaseNotesModal } from './ReleaseNotesModal';

/**
 * Takes no props; the services come from the container. Being an observer, it renders again when
 * observable state that it read changes.
 */
export const SupportPanel = observer(function SupportPanel() {
  useSendScreenViewEvent('support');
  const urls = useContainer(UrlService);
  const panels = useContainer(SidePanelService);
  const modal = useContainer(ModalService);
  const { displayableVersion } = useContainer(SystemInfoProvider);
  // One object serves the messages below, though most need just {website}; the podcast row's hint
  // uses both.
  const values = { website: WEBSITE_NAME, podcast: PODCAST_NAME };
  // The icon has to agree with `onPress` by hand: 'arrow-right' marks the rows that stay in the
  // app, 'web-link' those that leave it, and the latter also carry a hint that announces the exit.
  // In the small print, `name` is split off because it is a message id: it serves as a key that
  // does not change with the language, and `textOf` turns it into the visible text. The rest,
  // address and spoken label, is spread onto the link. A divider precedes each link but the first,
  // so four links get three dividers.
  return (
    <BasicSidePanel title={tStr('Support')} scroll>
      <SupportLinkRow
        title={tStr('Device Troubleshooting')}
        text={tStr('Having trouble pairing a device? Use this tool to troubleshoot your pairing issues.')}
        icon="arrow-right"
        onPress={() => panels.openPrimary(DeviceHelpPanel, {})}
      />
      <SupportLinkRow
        title={tStr('Contact Support')}
        text={tStr('Send an email to get in touch with one of our Customer Support team members.')}
        icon="web-link"
        accessibilityHint={tStr({
          id: 'Contact Support. Select to submit a support request on {website}. This link exits the application.',
          values,
        })}
        onPress={() => openLink(urls.requestUrl())}
      />
      <SupportLinkRow
        title={tStr('Help Center')}
        text={tStr('Visit the Help Center to find answers to all of your training setup questions.')}
        icon="web-link"
        accessibilityHint={tStr({
          id: 'Help Center. Select to visit the Help Center on {website}. This link exits the application.',
          values,
        })}
        onPress={() => openLink(urls.supportUrl())}
      />
      <SupportLinkRow
        title={tStr('Training Blog')}
        text={tStr('Explore the Training blog to learn training and racing tips from the cycling experts.')}
        icon="web-link"
        accessibilityHint={tStr({
          id: 'Training Blog. Select to visit the Training Blog on {website}. This link exits the application.',
          values,
        })}
        onPress={() => openLink(urls.blogUrl())}
      />
      <SupportLinkRow
        title={PODCAST_NAME}
        text={tStr('Listen to the latest episodes of the podcast.')}
        icon="web-link"
        accessibilityHint={tStr({
          id: '{podcast}. Select to visit the podcast landing page on {website}. This link exits the application.',
          values,
        })}
        onPress={() => openLink(urls.podcastUrl())}
      />
      <SupportLinkRow
        title={tStr("What's New?")}
        text={tStr('Browse current and past Velantor App Release Notes.')}
        icon="arrow-right"
        onPress={() => modal.open({ component: ReleaseNotesModal, props: {} })}
      />
      <View style={styles.smallPrint}>
        {Object.values(legalLinks(urls)).map(({ name, ...link }, position) => (
          <Fragment key={name}>
            {position > 0 && <Divider size={20} color="grey6" />}
            <LinkText {...link} text={textOf(name)} />
          </Fragment>
        ))}
        <BodyText
          level="micro"
          color="grey9"
          text={`${tStr('App Version:')} ${displayableVersion}`}
          style={styles.version}
        />
        <LinkText
          url={urls.trainingPeaksUrl()}
          accessibilityHint={tStr(
            'Trademarks. Select to visit the TrainingPeaks website. This link exits the application.',
          )}
        >
          <BodyText
            level="micro"
            color="grey9"
            text={tStr('TSS, NP and IF are trademarks of TrainingPeaks, LLC. Learn more on the TrainingPeaks website.')}
          />
        </LinkText>
      </View>
    </BasicSidePanel>
  );
});

/**
 * Title, text and icon are drawn by the row; the other props go to the touchable.
 */
interface SupportLinkRowProps {
  readonly title: string;
  /**
   * Explains the destination in smaller print under the title.
   */
  readonly text: string;
  /**
   * Chosen by the caller, since the row can't tell from `onPress` whether it leaves the app.
   */
  readonly icon: 'arrow-right' | 'web-link';
  /**
   * Set on the rows that leave the app, to warn screen reader users before they do.
   */
  readonly accessibilityHint?: string;
  /**
   * Does the whole navigation; the row adds nothing to it.
   */
  readonly onPress: () => void;
}

/**
 * `press` collects whatever is not named here, now `accessibilityHint` and `onPress`. A prop added
 * to the interface therefore reaches the touchable unless it is taken out here too. The role is
 * "link" for rows within the app as well. The divider follows each row, so the last one also parts
 * the rows from the small print.
 */
function SupportLinkRow({ title, text, icon, ...press }: SupportLinkRowProps) {
  return (
    <>
      <TouchableOpacityScrollable {...press} accessibilityRole="link" style={styles.row}>
        <View style={styles.texts}>
          <Heading level="8" text={title} />
          <BodyText level="micro" color="grey9" text={text} />
        </View>
        <Icon name={icon} size={12} />
      </TouchableOpacityScrollable>
      <Divider color="grey5" />
    </>
  );
}

/**
 * `flex: 1` gives the texts the width that the icon leaves, so long texts wrap and the icons line
 * up at the right edge. `flex-start` keeps the links of the small print as wide as their text
 * instead of stretching them over the panel.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 24, paddingVertical: 16 },
  texts: { flex: 1, gap: 4 },
  smallPrint: { alignItems: 'flex-start', gap: 14, paddingTop: 24 },
  version: { marginTop: 12 },
});
