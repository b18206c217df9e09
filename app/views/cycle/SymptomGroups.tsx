/*
 * Lays out symptoms by category and subcategory, without deciding how a symptom looks or what a
 * press does. It walks the grouped options in their own order, draws a frame with icon and name
 * for each category, and leaves the content to the caller's renderSubcategory. That lets an
 * editable form and a read-only display share one layout.
 */
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { type ColorName, colors } from '@app/components/theme/colors';
import type { Symptom } from '@app/data/tables/storedRecords';
import type { GroupedSymptoms } from '@app/domain/cycle/symptoms';
import { Fragment, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export function getSymptomCategoryIcon(category: string): GlyphName {
  // The comparison is exact, capitals included; whatever else comes in gets the user icon.
  return category === 'on the bike' ? 'bicycle' : 'user';
}

export interface SymptomGroupsProps {
  readonly options: GroupedSymptoms;
  /** The colour of the surrounding surface. A category's name uses it to cover the frame behind it. */
  readonly backgroundColor: ColorName;
  /**
   * The result is wrapped in a Fragment with the subcategory's name as key, so the caller needs to
   * set none. Names must therefore be unique within a category.
   */
  readonly renderSubcategory: (name: string, symptoms: readonly Symptom[]) => ReactNode;
}

/** A framed box for each category of symptoms, with the category's name set into the frame. */
export function SymptomGroups({ options, backgroundColor, renderSubcategory }: SymptomGroupsProps) {
  return [...options].map(([category, subcategories]) => (
    <View key={category} role="group" aria-label={category} style={styles.fieldSet}>
      <View style={[styles.legend, { backgroundColor: colors[backgroundColor] }]}>
        <Icon name={getSymptomCategoryIcon(category)} />
        <CapsLabel text={category} />
      </View>
      {[...subcategories].map(([name, symptoms]) => (
        <Fragment key={name}>{renderSubcategory(name, symptoms)}</Fragment>
      ))}
    </View>
  ));
}

/**
 * The legend is lifted by 9 so that it sits across the top border, and its background hides the
 * line behind the name. Being absolute, it takes up no room, so the larger top padding keeps the
 * first subcategory clear of it.
 */
const styles = StyleSheet.create({
  fieldSet: {
    marginTop: 16,
    padding: 12,
    paddingTop: 20,
    gap: 16,
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey6,
  },
  legend: {
    position: 'absolute',
    top: -9,
    left: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 6,
  },
});
