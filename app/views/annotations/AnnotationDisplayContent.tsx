/*
 * Renders the read-only body of an annotation: title, colour swatch with the date range, and the
 * description if there is one. The colour is looked up from its id and the dates are formatted for
 * the current locale.
 */
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { annotationColors } from '@app/components/theme/annotationColors';
import { keepsColors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { useAnnotationColor } from './useAnnotationColors';

/**
 * The short weekday followed by the locale's short date, in English for example Tue, Mar 10, 2026.
 */
export const ANNOTATION_DATE_FORMAT = 'ddd, ll';

export interface AnnotationDisplayContentProps {
  /**
   * Asks for just the fields it draws, so a plain object will do as well as a full annotation, and
   * the colour may be left out.
   */
  readonly annotation: Pick<Annotation, 'title' | 'text' | 'date' | 'endDate'> & { readonly colorId?: number };
}

export const AnnotationDisplayContent = observer(function AnnotationDisplayContent({
  annotation: { title, text, date, endDate, colorId },
}: AnnotationDisplayContentProps) {
  const { withLocale } = useDateFormatter();
  // Applies both when no colour id is given and when the lookup finds nothing for it.
  const backgroundColor = useAnnotationColor(colorId) ?? annotationColors.annotationNote1;
  // Both ends are formatted even if they fall on the same day.
  const range = [date, endDate].map((day) => withLocale(day, ANNOTATION_DATE_FORMAT)).join(' – ');
  return (
    <View>
      <Heading level="5" text={title} />
      <View style={styles.range}>
        <View style={[styles.swatch, { backgroundColor }]} />
        <BodyText level="micro" text={range} testID="annotationDates" style={styles.dates} />
      </View>
      {text ? <ContentRenderer name={tStr('Description')} content={text} stripCarriageReturns={false} /> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  range: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 8, marginBottom: 24 },
  swatch: { ...keepsColors, width: 12, height: 12, borderRadius: 2 },
  dates: { flexShrink: 1 },
});
