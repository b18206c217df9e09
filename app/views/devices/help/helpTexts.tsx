/*
 * Shows a help article for a device in a side panel, looked up by its content id in the local
 * database context. Two thin wrappers choose the subtitle and the id, and a shared panel does the
 * loading and drawing. Below the divider it shows one of three things: a loading sign, the article
 * as HTML, or a message that nothing was found.
 */
import { Divider } from '@app/components/feedback/Divider';
import { Loading } from '@app/components/feedback/Loading';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { regularFontFamily } from '@app/components/theme/fonts';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { DbContext } from '@app/data/context/DbContext';
import { HtmlText } from '@platform/controls/HtmlText';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';

export const PairingHelpPanel = observer(function PairingHelpPanel(props: {
  readonly name: string;
  /**
   * Null means that the device has no pairing article. The panel still opens and shows the message
   * instead.
   */
  readonly pairingHelpId: number | null;
}) {
  return <HelpText name={props.name} subtitle={tStr('Pairing Help')} contentId={props.pairingHelpId} />;
});

export function DeviceBestPractices(props: { readonly name: string; readonly bestPracticesId: number }) {
  return <HelpText name={props.name} subtitle="Best Practices" contentId={props.bestPracticesId} />;
}

interface HelpTextProps {
  readonly name: string;
  readonly subtitle: string;
  readonly contentId: number | null;
}

const HelpText = observer(function HelpText({ name, subtitle, contentId }: HelpTextProps) {
  const { dynamicContents } = useContainer(DbContext);
  // A record that is absent, or has no content, is turned into an empty string. This keeps it
  // apart from null, which stands for a load that has not finished; otherwise the loading sign
  // would stay for good.
  const { value: content, hasFailed } = useLoaded(
    contentId,
    async (id) => (await dynamicContents.get(id))?.content ?? '',
  );
  // With an id of 7, this holds while the content is null, and ends when text arrives or the load
  // fails. With a null id it is false from the start, so the message appears at once.
  const isLoading = contentId !== null && content === null && !hasFailed;
  return (
    <BasicSidePanel title={tStr('Device Help')} scroll footer={{ type: 'back-only' }}>
      <Heading level="5" text={name} />
      <BodyText level="small" color="grey10" text={subtitle} />
      <Divider color="grey5" style={styles.divider} />
      {isLoading && <Loading />}
      {content ? <HtmlText html={content} style={textStyle} /> : null}
      {!isLoading && !content && <BodyText level="small" text={tStr('Could not find content.')} />}
    </BasicSidePanel>
  );
});

const textStyle = { fontFamily: regularFontFamily, fontSize: 14, lineHeight: 1.5, color: colors.grey10 };

const styles = StyleSheet.create({ divider: { marginVertical: 20 } });
