import { BannerService } from '@app/components/banners/BannerService';
import { SIDE_PANEL_CLOSE_DURATION, SidePanelService } from '@app/components/side-panel/SidePanelService';
import { ContainerType } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { delay } from '@app/core/tools/timing';
import { tStr } from '@app/core/translation/tStr';
import { OverlappingPlansViewModel } from '@app/domain/plans/custom/OverlappingPlansViewModel';
import { NavigationService } from '@app/navigation/NavigationService';
import { OverlappingPlansView } from '@app/slots/plans';

const OVERLAP_PANEL_KEY = 'OverlappingPlansView';

/** If any plans overlap, asks the rider to move or delete some of them. */
export class OverlapCheck {
  static readonly belongsToRider = true;

  private isPutOff = false;

  constructor(
    private readonly container = inject(ContainerType),
    private readonly panels = inject(SidePanelService),
    private readonly banners = inject(BannerService),
    private readonly navigation = inject(NavigationService),
  ) {}

  /** For a screen that opens. It does not insist: a rider who has put the question off is asked at the next start. */
  async remind(title: string, route: string): Promise<void> {
    if (!this.isPutOff) await this.run(title, route);
  }

  /** The answer can take as long as the device is offline, so the panel opens only while `route` still shows. */
  async run(title: string, route: string | undefined): Promise<void> {
    const { panels } = this;
    const vm = this.container.build(OverlappingPlansViewModel);
    if (!(await vm.init().catch(() => false))) return;
    // Panels that have just been closed must slide away first.
    await delay(SIDE_PANEL_CLOSE_DURATION + 100);
    const isOpen =
      panels.isMobilePanelOpen(OVERLAP_PANEL_KEY) || panels.isTabletPanelOpen(OVERLAP_PANEL_KEY, 'primary');
    if (isOpen || this.navigation.currentTopLevelRouteName !== route) return;

    let hasAnswered = false;
    const end = (message: string, isError: boolean) => {
      hasAnswered = true;
      this.banners.calendar.show(message, isError);
    };
    panels.open('primary', {
      component: OverlappingPlansView,
      key: OVERLAP_PANEL_KEY,
      config: {
        preventCloseOnPressOutside: true,
        preventCloseSwipe: true,
        onClose: () => void (this.isPutOff = !hasAnswered),
      },
      props: {
        vm,
        title,
        message: tStr(
          'To prevent overlapping training schedules, you can delete the existing plan or change the start date of the new plan.',
        ),
        onSuccess: () => end(tStr('Overlapping plans successfully adjusted'), false),
        onError: () => end(tStr('Error adjusting overlapping plans'), true),
      },
    });
  }
}
