/*
 * Sets out the text components at each listed level, so that sizes and weights can be compared.
 * One body line mixes accented Latin, Cyrillic and Chinese characters, which shows whether the
 * font, or its fallback, covers them.
 */
import { BodyText, type BodyTextLevel } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading, type HeadingLevel } from '@app/components/text/Heading';
import { Specimens } from '../Specimens';

/**
 * The type rejects a level that does not exist, but does not notice one left out; a new level has
 * to be added by hand. The same goes for the body levels.
 */
const headings: HeadingLevel[] = ['1', '2', '3', '4', '5', '6', '7', '8'];
const levels: BodyTextLevel[] = ['micro', 'small', 'medium', 'large', 'extra-large'];

export default function Text() {
  return (
    <>
      <Specimens title="Headings" stacked>
        {headings.map((level) => (
          <Heading key={level} level={level} text={`${level} Sweet Spot 245 W`} />
        ))}
        <Heading level="4" temp text="Not finished" />
      </Specimens>
      <Specimens title="Body" stacked>
        {levels.map((level) => (
          <BodyText key={level} level={level} text={`Keep your cadence above 85 rpm. (${level})`} />
        ))}
        <BodyText weight="semibold" text="Semibold" />
        <BodyText weight="bold" text="Bold" />
        <BodyText text="Łódź, Kraków, Škoda, Đorđe; Тренировка; 訓練" />
      </Specimens>
      <Specimens title="Labels">
        <CapsLabel text="Heart Rate" />
        <CapsLabel text="Heart Rate" level="small" />
      </Specimens>
    </>
  );
}
