import { Icon } from '@app/components/icons/Icon';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { fromMilliseconds } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { type PictureOwner, type StoredPicture, StoredPictures } from '@app/domain/pictures/StoredPictures';
import type { AspectRatio } from '@app/domain/rides/rideFilePaths';
import { type Drawing, paintDrawing } from '@app/formats/pictures/drawing';
import { PICTURE_BACKGROUND, type PictureSize } from '@app/formats/pictures/svgText';
import { Canvas, type Pen } from '@platform/canvas/Canvas';
import { Picture } from '@platform/controls/Picture';
import { whenIdle } from '@platform/scheduling/whenIdle';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

export interface RecordImageProps extends PictureSize {
  /** A ride, or an activity of any sport. */
  readonly record: PictureOwner & { readonly isOutside?: boolean; readonly type?: ActivityType };
  readonly ratio?: AspectRatio;
  readonly transparentBackground?: boolean;
  readonly preserveSvgAspectRatio?: string;
}

/** The stored picture of a ride or activity. */
export const RecordImage = observer(function RecordImage(props: RecordImageProps) {
  const { record, ratio, width, height, transparentBackground = false, preserveSvgAspectRatio } = props;
  const picture = useStoredPicture(record, ratio);
  const size = { width, height };
  const backgroundColor = transparentBackground ? 'transparent' : PICTURE_BACKGROUND;

  if (picture?.kind === 'png') return <Picture {...size} uri={`data:image/png;base64,${picture.base64}`} fit="cover" />;
  if (picture?.kind === 'svg') {
    return (
      <View style={[size, { backgroundColor }]}>
        <PaintedDrawing {...size} drawing={picture.drawing} chartAspect={preserveSvgAspectRatio} />
      </View>
    );
  }
  const bicycle = record.isOutside ? 'bicycle' : 'bicycle-indoor';
  const waiting = record.type === ActivityType.Running ? 'run' : bicycle;
  return (
    <IconBox {...size} backgroundColor={backgroundColor} isBusy={!picture}>
      {picture && <Icon name={picture.kind === 'broken' ? 'error' : waiting} size={24} color="grey6" />}
    </IconBox>
  );
});

interface PaintedDrawingProps extends PictureSize {
  readonly drawing: Drawing;
  readonly chartAspect?: string;
}

/** Painting takes a tenth of the time in which the browser shows the same file as an image. */
function PaintedDrawing({ width, height, drawing, chartAspect }: PaintedDrawingProps) {
  const paint = useCallback(
    (pen: Pen) => paintDrawing(pen, drawing, { width, height }, chartAspect),
    [drawing, width, height, chartAspect],
  );
  return <Canvas isStill width={width} height={height} paint={paint} />;
}

/** Returns null until the file is read. A list that reuses the component never shows the previous row's picture. */
function useStoredPicture({ id, imagesLastGenerated }: PictureOwner, ratio?: AspectRatio): StoredPicture | null {
  const pictures = useContainer(StoredPictures);
  // An entity hands out a new copy of its date at every access, so the effect depends on the date's number.
  const drawnAt = imagesLastGenerated?.valueOf() ?? null;
  const [read, setRead] = useState<{ id: string; picture: StoredPicture } | null>(null);
  useEffect(() => {
    let isCurrent = true;
    // A picture takes longer than the rest of its card, so a busy device reads none for rows that are scrolled past.
    const cancel = whenIdle(async () => {
      const picture = await pictures.read(
        { id, imagesLastGenerated: drawnAt === null ? null : fromMilliseconds(drawnAt) },
        ratio,
      );
      if (isCurrent) setRead({ id, picture });
    });
    return () => {
      isCurrent = false;
      cancel();
    };
  }, [pictures, id, drawnAt, ratio]);
  return read?.id === id ? read.picture : null;
}

interface IconBoxProps extends PictureSize {
  readonly backgroundColor?: string;
  /** The picture is still being read. */
  readonly isBusy?: boolean;
  readonly children: ReactNode;
}

/** Stands in for a picture. */
export function IconBox({ width, height, backgroundColor = colors.black, isBusy, children }: IconBoxProps) {
  return (
    <View aria-busy={isBusy} style={[styles.box, { width, height, backgroundColor }]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ box: { alignItems: 'center', justifyContent: 'center' } });
