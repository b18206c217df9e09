import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { decodeHTML } from 'entities';
import type { ComponentType, ReactElement } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

/** The plain text of each paragraph. The result may still look like markup, so it must only ever be shown as text. */
export function splitHtmlParagraphs(html: string, stripCarriageReturns = true): string[] {
  // A rider's own notes are no markup, though they may look like it: "HR <140, power >200".
  if (!stripCarriageReturns && !/<\/p>|<br\s*\/?>/.test(html)) return [html];
  return html
    .split('</p>')
    .filter((piece) => piece.trim() !== '')
    .map((piece) => (stripCarriageReturns ? piece.replaceAll('\r\n', '') : piece))
    .map((piece) => decodeHTML(piece.replace(/<br\s*\/?>/g, '\r\n').replace(/<\/?[^/]*?\/?>/g, '')));
}

/** The bottom margin of the style is the space between paragraphs; the last one has none. */
export function renderHtmlParagraphs(
  html: string,
  Paragraph: ComponentType<BodyTextProps>,
  props: BodyTextProps,
  stripCarriageReturns = true,
): ReactElement[] {
  return splitHtmlParagraphs(html, stripCarriageReturns).map((text, index, all) => (
    <Paragraph {...props} key={index} text={text} style={[props.style, index === all.length - 1 && styles.last]} />
  ));
}

export interface ContentRendererProps {
  readonly name?: string;
  /** HTML, of which only paragraphs and line breaks are kept. */
  readonly content?: string;
  /** A rider's own notes pass false, so that their line breaks stay. */
  readonly stripCarriageReturns?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

export function ContentRenderer({ name, content = '', stripCarriageReturns, style }: ContentRendererProps) {
  return (
    <View style={[styles.section, style]}>
      {name ? <Heading text={name} level="7" style={styles.name} /> : null}
      {renderHtmlParagraphs(content, BodyText, { level: 'small', style: styles.paragraph }, stripCarriageReturns)}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginBottom: 24 },
  name: { marginBottom: 4 },
  paragraph: { marginBottom: 12 },
  last: { marginBottom: 0 },
});
