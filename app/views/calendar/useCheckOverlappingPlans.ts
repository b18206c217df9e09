import { BannerService } from '@app/components/banners/BannerService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer, useOptionalService } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { OverlappingPlansType, OverlappingPlansView } from '@app/slots/plans';
import { useEffect } from 'react';

/** Asks the rider to part two plans that overlap, once, when the screen opens. */
export function useCheckOverlappingPlans(): void {
  const vm = useOptionalService(OverlappingPlansType);
  const panels = useContainer(SidePanelService);
  const banners = useContainer(BannerService);
  const { value: doOverlap } = useLoaded(vm, (plans) => plans.init());

  useEffect(() => {
    if (!vm || !doOverlap) return;
    const end = (message: string, isError: boolean) => {
      banners.calendar.show(message, isError);
      panels.closeAll();
    };
    const props = {
      vm,
      title: tStr('We noticed some overlapping plans'),
      message: tStr(
        'To prevent overlapping training schedules, you can delete the existing plan or change the start date of the new plan.',
      ),
      onSuccess: () => end(tStr('Overlapping plans successfully adjusted'), false),
      onError: () => end(tStr('Error adjusting overlapping plans'), true),
    };
    panels.openPrimary(OverlappingPlansView, props, { preventCloseOnPressOutside: true, preventCloseSwipe: true });
  }, [vm, doOverlap, panels, banners]);
}
