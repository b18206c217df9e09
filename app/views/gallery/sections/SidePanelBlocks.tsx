/*
 * Draws `BasicSidePanel` in four states side by side, inside fixed frames instead of a real side
 * panel. Each entry of the table is spread into the panel as its props, while subtitle, header
 * button and body are the same for all.
 */
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterDescription, SubmissionStatus } from '@app/components/side-panel/blocks/Footer';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * The buttons need a handler, but nothing is to happen here.
 */
const press = () => undefined;
const save = { text: 'Save', onPress: press };
/**
 * Field names have to be props of `BasicSidePanel`, because entries are spread unchanged. The
 * title is also the React key, so a new entry needs one of its own.
 */
const panels: { title: string; footer?: FooterDescription; submissionStatus?: SubmissionStatus; loading?: boolean }[] =
  [
    { title: 'Add Event', footer: { type: 'back-and-success', button2: save } },
    { title: 'Submitting', footer: { type: 'back-and-success', button2: save }, submissionStatus: 'submitting' },
    { title: 'Saved', footer: { type: 'success-only', button2: save }, submissionStatus: 'success' },
    { title: 'Loading', loading: true },
  ];

export default function SidePanelBlocks() {
  return (
    <Specimens title="Panels">
      {panels.map((panel) => (
        <View key={panel.title} style={styles.panel}>
          <BasicSidePanel {...panel} subtitle="Outside" secondaryHeaderButton={{ icon: 'delete', onPress: press }}>
            <BodyText text="Pick a day and a kind. You can move it later." />
          </BasicSidePanel>
        </View>
      ))}
    </Specimens>
  );
}

const styles = StyleSheet.create({ panel: { width: 320, height: 300, backgroundColor: colors.grey2 } });
