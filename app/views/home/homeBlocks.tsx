/*
 * Holds the layout blocks that the home screens share: a scrolling column, a card, a titled
 * section and a note that can be closed. Titles and texts come from the caller. IntroNote alone
 * has lasting state, which it reads and writes as a member setting.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import type { MemberSettingKeyOf } from '@app/domain/settings/MemberSettings';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { cardFrame } from '@app/widgets/calendar-cards/CardRow';
import { isTablet } from '@platform/device/startFlags';
import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

/**
 * Serves as the space between blocks and as the page's edge, and is doubled at the bottom: 48 on a
 * tablet, 32 elsewhere.
 */
const GAP = isTablet ? 24 : 16;

/** The scrolling column of a screen. */
export function Page({ maxWidth = 1100, children }: { readonly maxWidth?: number; readonly children: ReactNode }) {
  // Up to maxWidth the column fills the screen; on a wider one it stays at that width, in the
  // middle.
  return <ScrollView contentContainerStyle={[styles.page, { maxWidth }]}>{children}</ScrollView>;
}

/**
 * The caller's style comes last, so it wins over the card's own.
 */
export function Surface(props: { readonly style?: StyleProp<ViewStyle>; readonly children: ReactNode }) {
  return <View style={[styles.surface, props.style]}>{props.children}</View>;
}

export interface SectionProps {
  readonly title: string;
  /** Stands at the other end of the title's line. */
  readonly aside?: ReactNode;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/**
 * The title's line may wrap, so an aside that finds no room goes below the title.
 */
export function Section({ title, aside, style, children }: SectionProps) {
  return (
    <View style={style}>
      <View style={styles.titleLine}>
        <Heading level="6" text={title} />
        {aside}
      </View>
      {children}
    </View>
  );
}

export interface IntroNoteProps {
  /** The note shows until the rider closes it, which turns this setting off. */
  readonly setting: MemberSettingKeyOf<boolean>;
  readonly title: string;
  readonly text: string;
}

export function IntroNote({ setting, title, text }: IntroNoteProps) {
  useSubscribeToLanguageChanges();
  // Closing the note writes false, and the hook's new value then takes the note away.
  const [isShown, setIsShown] = useMemberSetting(setting);
  if (!isShown) return null;
  // The title is part of the close button's label, so that two notes on one screen can be told
  // apart by ear.
  return (
    <View role="note" aria-label={title} style={styles.note}>
      <View style={styles.noteTexts}>
        <BodyText level="small" weight="bold" color="grey15" text={title} />
        <BodyText level="small" color="grey10" text={text} />
      </View>
      <TouchableOpacityScrollable
        role="button"
        accessibilityLabel={tStr({ id: 'Close the note "{title}"', values: { title } })}
        onPress={() => void setIsShown(false)}
        style={styles.close}
      >
        <Icon name="close" size={12} color="grey9" />
      </TouchableOpacityScrollable>
    </View>
  );
}

/**
 * In surface, the margin stands after the spread so that it replaces one from cardFrame; the
 * page's gap spaces the cards. In the note, a border of 3 and a padding of 13 put the text 16 from
 * the edge, as in a card.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1, width: '100%', alignSelf: 'center', gap: GAP, padding: GAP, paddingBottom: 2 * GAP },
  surface: { ...cardFrame, marginBottom: 0, padding: 16 },
  titleLine: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 12,
    marginBottom: 8,
  },
  note: {
    flexDirection: 'row',
    borderLeftWidth: 3,
    borderLeftColor: colors.blue4,
    borderRadius: 2,
    backgroundColor: colors.grey3,
  },
  noteTexts: { flex: 1, gap: 2, paddingVertical: 12, paddingLeft: 13 },
  close: { width: MIN_TOUCH_SIDE, height: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
});
