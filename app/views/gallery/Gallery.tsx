/*
 * Renders the component kit as one scrolling page, a headed block for each section file. The files
 * are collected when the module loads, and the section prop narrows the list by name. Everything
 * is drawn inside a small container of its own, so the sections can ask for services without the
 * application running.
 */
import { ScreenInfoContainer } from '@app/components/screen-info/ScreenInfoContainer';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { LAYOUT_SPACING } from '@app/components/theme/layoutConstants';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { type ComponentType, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { galleryContainer } from './galleryContainer';
import { LayeredPage } from './LayeredPage';

/** Every file in sections/ shows one family: its default export, under the name of the file. */
const files = import.meta.glob<{ default: ComponentType }>('./sections/*.tsx', { eager: true });
/**
 * The file name without folder and extension becomes the name: './sections/Buttons.tsx' gives
 * 'Buttons'. It serves as heading, key, filter value and, as 'section-Buttons', as testID, so
 * renaming a file changes all four.
 */
const sections = Object.entries(files).map(([path, { default: Section }]) => ({
  name: path.replace(/^.*\/(.+)\.tsx$/, '$1'),
  Section,
}));

export interface GalleryProps {
  /** Shows one family alone. */
  readonly section?: string;
}

/** All components of the kit in all their states. Development builds only. */
export function Gallery({ section }: GalleryProps) {
  // The function is passed and not called, so React runs it on the first render only and later
  // renders keep the same services.
  const [container] = useState(galleryContainer);
  // The match is exact, including case; a name that fits no file leaves the page empty.
  const shown = sections.filter(({ name }) => !section || name === section);
  return (
    <ContainerProvider container={container}>
      {() => (
        <ScreenInfoContainer role="main" style={styles.page}>
          <LayeredPage>
            <ScrollView contentContainerStyle={styles.content}>
              {shown.map(({ name, Section }) => (
                <View key={name} testID={`section-${name}`} style={styles.section}>
                  <Heading level="3" text={name} />
                  <Section />
                </View>
              ))}
            </ScrollView>
          </LayeredPage>
        </ScreenInfoContainer>
      )}
    </ContainerProvider>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: colors.grey1 },
  content: { padding: LAYOUT_SPACING, gap: 56 },
  section: { gap: 24 },
});
