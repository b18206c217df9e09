/*
 * Shows a bold white text as a link and hands its url to openLink when pressed. The spoken label
 * is separate from the visible text.
 */
import { BodyText } from '@app/components/text/BodyText';
import { openLink } from '@platform/links/openLink';
import { StyleSheet, TouchableOpacity } from 'react-native';

export interface WebLinkProps {
  readonly text: string;
  readonly url: string;
  /** Names the page for a screen reader. */
  readonly label: string;
  readonly hint?: string;
  readonly testID?: string;
}

/** A word that leads to the maker's website. */
export function WebLink({ text, url, label, hint, testID }: WebLinkProps) {
  return (
    <TouchableOpacity
      accessibilityRole="link"
      accessibilityLabel={label}
      accessibilityHint={hint}
      testID={testID}
      style={styles.link}
      onPress={() => openLink(url)}
    >
      <BodyText weight="bold" color="white" text={text} />
    </TouchableOpacity>
  );
}

/**
 * The minimum height keeps the pressable area at least 44 high however small the text is.
 */
const styles = StyleSheet.create({ link: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 4 } });
