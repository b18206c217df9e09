import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { MaxWidthLayout } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { LAYOUT_SPACING } from '@app/components/theme/layoutConstants';
import { renderHtmlParagraphs } from '@app/widgets/details/ContentRenderer';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, type TouchableOpacityProps, View } from 'react-native';

/** A piece of the catalogue is "primary" on a screen of its own, and "secondary" in a side panel. */
export type BrowseVariant = 'primary' | 'secondary';

/** The scrolling column of a screen of the catalogue. */
export function BrowseColumn({ children }: { readonly children: ReactNode }) {
  return (
    <ScrollView contentContainerStyle={styles.scrolled}>
      <MaxWidthLayout>
        <View style={styles.column}>{children}</View>
      </MaxWidthLayout>
    </ScrollView>
  );
}

/** The text of a description that the catalogue delivers as HTML. */
export function Paragraphs({ html }: { readonly html: string }) {
  if (!html) return null;
  return <View>{renderHtmlParagraphs(html, BodyText, { level: 'small', style: styles.paragraph })}</View>;
}

export interface CardLeadProps extends Pick<TouchableOpacityProps, 'role' | 'accessibilityLabel' | 'onPress'> {
  readonly text: string;
  readonly icon?: GlyphName;
}

/** The foot of a card, which says where a press on the card leads. Keys and screen readers reach the card by it. */
export function CardLead({ text, icon = 'arrow-tail-thick-right', ...button }: CardLeadProps) {
  return (
    <TouchableOpacityScrollable role="button" accessibilityLabel={text} {...button} style={styles.lead}>
      <CapsLabel text={text} color="grey15" style={styles.leadText} />
      <Icon name={icon} size={14} color="red2" />
    </TouchableOpacityScrollable>
  );
}

const styles = StyleSheet.create({
  scrolled: { flexGrow: 1, padding: LAYOUT_SPACING },
  column: { gap: 24 },
  paragraph: { marginBottom: 12 },
  lead: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 'auto', paddingTop: 8 },
  leadText: { flexShrink: 1 },
});
