/** The glyphs of the icon font, in the order of their code points. New ones are added at the end. */
const glyphNames = [
  'add-notes', 'android', 'ant', 'apple', 'arrow-down', 'arrow-left', 'arrow-right', 'arrow-tail-down',
  'arrow-tail-left', 'arrow-tail-right', 'arrow-tail-thick-down', 'arrow-tail-thick-left', 'arrow-tail-thick-right',
  'arrow-tail-up', 'arrow-tail-thick-up', 'arrow-up', 'bar-graph', 'battery-25', 'battery-50', 'battery-100',
  'battery-75', 'bicycle-indoor', 'bicycle', 'blog', 'bluetooth', 'cadence', 'calendar', 'checklist',
  'checkmark-filled', 'checkmark-thick', 'checkmark', 'close-filled', 'close', 'copy', 'cross-platform',
  'cross-training', 'data-pull', 'data-push-pull', 'data-push', 'delete', 'download', 'edit', 'zeduvuraic-trainer',
  'email-series', 'error-filled', 'error', 'fast-forward', 'filter', 'hamburger', 'handle', 'heart-rate',
  'information', 'iphone', 'line-graph', 'live-chat', 'live-data', 'locked', 'minus', 'more', 'move', 'notes',
  'notification', 'paired', 'pause', 'personal-record-filled', 'personal-record', 'phase-one', 'phase-three',
  'phase-two', 'pin-filled', 'pin', 'play', 'plus', 'podcast', 'power-meter', 'pull-thick', 'pull', 'push-thick',
  'push', 'race', 'refresh', 'rewind', 'run', 'search', 'season-pr', 'settings', 'share', 'signal', 'sound-high',
  'sound-low', 'sound-mid', 'sound-off', 'speed-cadence', 'speed', 'star-filled', 'star', 'stop', 'support-filled',
  'support', 'swim', 'team', 'thumbs-up', 'timer', 'toggles', 'vl', 'unlocked', 'unpaired', 'user', 'video',
  'speedwatt', 'web-link', 'window-expand', 'window-reduce', 'windows', 'workout-designer', 'workout-instructions',
  'zoom-in', 'zoom-out', 'menstrual-tracking', 'period-heavy', 'period-light', 'period-medium',
] as const;

/**
 * A union of the literal names, which `as const` keeps from widening to `string`. Adding a name to
 * the list extends the type and the table together.
 */
export type GlyphName = (typeof glyphNames)[number];

/**
 * The code point of the first glyph, in Unicode's private use area. Each name's position is added
 * to it: `add-notes` at 0 gets e800, `android` at 1 gets e801 and `period-medium` at 121 gets
 * e879. A name inserted or removed in the middle would shift all later ones away from their
 * drawings in the font.
 */
const FIRST_CODE_POINT = 0xe800;

/** The one-character text that draws each glyph. */
export const unicodes = Object.fromEntries(
  glyphNames.map((name, position) => [name, String.fromCodePoint(FIRST_CODE_POINT + position)]),
) as Readonly<Record<GlyphName, string>>;
