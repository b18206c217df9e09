/*
 * Supplies the help panels that the settings sections open, each a short text with a link to a
 * longer article. The exported panels just choose texts and an article; `InfoPanel` does the
 * drawing and opens the link. They take no props, because a section passes the bare component on
 * to `SidePanelService`.
 */
import { UrlService } from '@app/api/UrlService';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

interface InfoPanelProps {
  readonly title: string;
  /**
   * The texts within one panel must differ, since each serves as the React key of its paragraph.
   */
  readonly paragraphs: readonly { readonly heading?: string; readonly text: string }[];
  /**
   * The names of the `UrlService` methods that may be used, so a misspelt article does not
   * compile.
   */
  readonly article: 'calibrationUrl' | 'trainerModesUrl' | 'wattlinkSupportUrl';
}

const InfoPanel = observer(function InfoPanel({ title, paragraphs, article }: InfoPanelProps) {
  const urls = useContainer(UrlService);
  // The address is asked for when the button is pressed, not when the panel is drawn. Calling
  // through `urls[article]()` keeps `urls` as `this` inside the method.
  const onPress = () => void openLink(urls[article]());
  return (
    <BasicSidePanel
      title={title}
      scroll
      footer={{ type: 'back-and-success', button2: { text: tStr('Learn More'), onPress, props: { icon: 'web-link' } } }}
    >
      {paragraphs.map(({ heading, text }) => (
        <View key={text} style={styles.paragraph}>
          {heading && <Heading level="7" text={heading} />}
          <BodyText level="small" text={text} />
        </View>
      ))}
    </BasicSidePanel>
  );
});

/**
 * A function rather than a constant, so the text is translated at each render and not once when
 * the module loads. The manual zero section and its help panel share it, which keeps their advice
 * the same.
 */
export const zeroingAdvice = () =>
  tStr(
    'Your power meter should be zeroed prior to riding for accurate readings. Remove weight from pedals before calibrating.',
  );

export const SpindownCalibrationInfo = observer(function SpindownCalibrationInfo() {
  const heading = tStr('Spindown Calibration');
  const text = tStr(
    'Perform a quick spindown calibration to ensure the power readings from your zeduvuraic trainer are accurate. You should recalibrate your device before every workout for accurate power data.',
  );
  return <InfoPanel title={tStr('Calibration')} paragraphs={[{ heading, text }]} article="calibrationUrl" />;
});

export const ManualCalibrationInfo = observer(function ManualCalibrationInfo() {
  // The advice is the same sentence the rider has just seen in the section; what the panel adds is
  // the heading and the article.
  const paragraphs = [{ heading: tStr('Manual Calibration'), text: zeroingAdvice() }];
  return <InfoPanel title={tStr('Calibration')} paragraphs={paragraphs} article="calibrationUrl" />;
});

export const TrainerModeInfo = observer(function TrainerModeInfo() {
  // The first paragraph has no heading and serves as an introduction. The other three describe the
  // modes that `trainerModeOptions` can offer, whichever of them this trainer allows, so a mode
  // added there needs a text here.
  const paragraphs = [
    {
      text: tStr(
        'Zeduvuraic trainers can be used in three different modes. Velantor will automatically display the modes that are supported by your trainer.',
      ),
    },
    {
      heading: tStr('Erg Mode'),
      text: tStr('Control the resistance of your trainer to automatically hold you to power targets.'),
    },
    {
      heading: tStr('Resistance Mode'),
      text: tStr('Set your trainer to a constant resistance that does not change as you increase your speed.'),
    },
    {
      heading: tStr('Standard Mode'),
      text: tStr('Set your trainer to increase resistance as you increase your speed.'),
    },
  ];
  return <InfoPanel title={tStr('Trainer Mode')} paragraphs={paragraphs} article="trainerModesUrl" />;
});

export const WattlinkInfo = observer(function WattlinkInfo() {
  const heading = tStr('Using Power Meters with Smart Trainers');
  const text = tStr(
    'Use power readings from your power meter to automatically control the resistance of your zeduvuraic trainer. Additionally, you can manually adjust the power data on your zeduvuraic trainer to more accurately measure your power while you train.',
  );
  return <InfoPanel title={tStr('Wattlink')} paragraphs={[{ heading, text }]} article="wattlinkSupportUrl" />;
});

const styles = StyleSheet.create({ paragraph: { gap: 6, marginBottom: 20 } });
