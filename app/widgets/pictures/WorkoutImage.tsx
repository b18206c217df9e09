/*
 * Chooses what stands for a workout on a card, and draws the profile of its course as SVG.
 * WorkoutImage tries its cases in a fixed order and the first that fits wins: the picture of a
 * recorded ride, an icon where there is no course to draw, a bicycle for an outdoor workout, and
 * last the course. The size is settled before that, with a missing side derived from the other, so
 * that the cases agree on it. CourseProfile then lays the points out on a plane whose horizontal
 * axis counts seconds and leaves the scaling to the viewBox.
 */
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { Icon } from '@app/components/icons/Icon';
import { colors } from '@app/components/theme/colors';
import { IMAGE_HEIGHT, IMAGE_WIDTH } from '@app/components/theme/layoutConstants';
import type { ActivityType, OpenType, ProgressionId, RacePriority } from '@app/core/enumerations';
import { generateCourseDataLinepoints, workoutDuration } from '@app/formats/pictures/chartLines';
import type { PictureSize } from '@app/formats/pictures/svgText';
import { type CoursePoint, isFreeRide } from '@app/formats/workout-file/WorkoutFile';
import { memo } from 'react';
import Svg, { Line, Polygon, Polyline, Rect, type SvgProps } from 'react-native-svg';
import { getProgressionColor } from '../levels/zones';
import { IconBox, RecordImage, type RecordImageProps } from './RecordImage';

export interface WorkoutImageProps extends Partial<PictureSize>, Omit<SvgProps, 'width' | 'height'> {
  readonly points?: readonly CoursePoint[] | null;
  /** The zone that the workout trains. Its colour fills the course. */
  readonly progressionId?: ProgressionId | null;
  /**
   * Its stored picture takes precedence over the course, unless the workout is skipped.
   */
  readonly workoutRecord?: RecordImageProps['record'] | null;
  readonly type?: ActivityType;
  readonly openType?: OpenType;
  /**
   * Matters only where no course can be drawn: the icon is then that of a race.
   */
  readonly racePriority?: RacePriority | null;
  readonly isOutside?: boolean;
  readonly isSkipped?: boolean;
  /** Draws the course of an outdoor workout in place of a bicycle. */
  readonly showOutsideImage?: boolean;
  readonly transparentBackground?: boolean;
  /**
   * Applies to the stored picture alone.
   */
  readonly preserveSvgAspectRatio?: string;
  /**
   * Sets the size of the activity icon: 32 in landscape, 44 otherwise.
   */
  readonly orientation?: 'portrait' | 'landscape';
}

/** In seconds. */
const SHORTEST_COURSE = 120;

/** The stored picture of a ride, else the course of its workout, else an icon for the kind of activity. */
export const WorkoutImage = memo(function WorkoutImage(props: WorkoutImageProps) {
  // Whatever remains in svgProps reaches only the drawn course; stored pictures and icons do not
  // receive it.
  const {
    width,
    height,
    points,
    progressionId,
    workoutRecord,
    type,
    openType,
    racePriority,
    isOutside,
    isSkipped,
    showOutsideImage,
    transparentBackground,
    preserveSvgAspectRatio,
    orientation,
    ...svgProps
  } = props;
  const size = sizeOf(width, height);

  if (workoutRecord && !isSkipped) {
    return (
      <RecordImage
        {...size}
        record={workoutRecord}
        transparentBackground={transparentBackground}
        preserveSvgAspectRatio={preserveSvgAspectRatio}
      />
    );
  }
  if (!points || isFreeRide(points)) {
    // A record gets this far only if the workout is skipped. Without a course, nothing is shown
    // for it, not even an icon.
    if (workoutRecord) return null;
    return (
      <IconBox {...size}>
        {racePriority ? (
          <Icon name="race" color="grey15" size={32} />
        ) : (
          <ActivityTypeIcon
            activityType={type}
            openType={openType}
            color="grey15"
            size={orientation === 'landscape' ? 32 : 44}
          />
        )}
      </IconBox>
    );
  }
  // This comes after the check of the points, so an outdoor workout without a course gets the icon
  // of its activity and not this bicycle.
  if (isOutside && !showOutsideImage) {
    return (
      <IconBox {...size}>
        <Icon name="bicycle" color="grey15" size={24} />
      </IconBox>
    );
  }
  // An outdoor course is green whatever zone it trains; the zone colours indoor courses only.
  const tint = isOutside ? colors.green : getProgressionColor(progressionId);
  return <CourseProfile {...svgProps} {...size} points={points} tint={tint} />;
});

/**
 * Fills in a missing side in the proportions of the standard picture. If that were 200 by 100, a
 * height of 50 alone would give a width of 100, and no sides at all would give 200 by 100. Two
 * given sides are kept as they are, whatever their proportions.
 */
function sizeOf(width?: number, height?: number): PictureSize {
  const shownWidth = width ?? (height === undefined ? IMAGE_WIDTH : (height * IMAGE_WIDTH) / IMAGE_HEIGHT);
  return { width: shownWidth, height: height ?? (shownWidth * IMAGE_HEIGHT) / IMAGE_WIDTH };
}

interface CourseProfileProps extends PictureSize, Omit<SvgProps, 'width' | 'height'> {
  readonly points: readonly CoursePoint[];
  readonly tint: string;
}

function CourseProfile({ width, height, points, tint, ...svgProps }: CourseProfileProps) {
  // A card asks for a picture before it has been measured.
  if (!(width > 0 && height > 0)) return null;
  // A course of 90 seconds is laid out on 120 units and so is not stretched over the full width.
  // The minimum also keeps the viewBox from having no width when the course is empty.
  const right = Math.max(SHORTEST_COURSE, workoutDuration(points));
  // Gives the viewBox the proportions of the box on screen, so that a unit is equally long both
  // ways. An hour in a box of 300 by 100 becomes 3600 by 1200, or 12 units to a pixel.
  const bottom = (right * height) / width;
  const outline = generateCourseDataLinepoints(right, bottom, points);
  // The outline serves twice: open as a stroked line, and closed through the two lower corners as
  // the filled area. The white line at half height is drawn before the fill, which therefore
  // covers it wherever the course rises above the middle. Its thickness is a quarter of a pixel:
  // 1200 / (4 * 100) makes 3 units of 12 to the pixel.
  return (
    <Svg
      width={width}
      height={height}
      viewBox={`0 0 ${right} ${bottom}`}
      preserveAspectRatio="xMinYMin meet"
      {...svgProps}
    >
      <Rect width={right} height={bottom} fill={colors.black} />
      <Polyline points={outline} fill="none" stroke={tint} strokeLinejoin="bevel" />
      <Line
        x1={0}
        y1={bottom / 2}
        x2={right}
        y2={bottom / 2}
        stroke={colors.white}
        strokeWidth={bottom / (4 * height)}
      />
      <Polygon points={`${right},${bottom} 0,${bottom} ${outline}`} fill={tint} />
    </Svg>
  );
}
