import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { ROUTES } from '@app/navigation/routes';
import { OverlapCheck } from '@app/widgets/plans/OverlapCheck';
import { useEffect } from 'react';

/** Asks the rider to move or delete plans that overlap, when the screen opens. */
export function useCheckOverlappingPlans(): void {
  const check = useContainer(OverlapCheck);
  useEffect(() => void check.remind(tStr('We noticed some overlapping plans'), ROUTES.CALENDAR), [check]);
}
