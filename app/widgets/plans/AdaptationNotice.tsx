import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import {
  AdaptationCheckNotification,
  PlanAdaptationViewModel,
} from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { AdaptPendingNotification } from '@app/slots/plans';
import { openAdaptOverview } from '@app/widgets/calendar-cards/plannedCardActions';
import { observer } from 'mobx-react-lite';

/** Null while the rider has nothing to be told. */
function useNotice() {
  const [isWanted] = useMemberSetting(MemberSettingKey.ShowAdaptPlan);
  const { status } = useContainer(PlanAdaptationViewModel);
  return isWanted && status !== AdaptationCheckNotification.NoCheckRequired ? status : null;
}

/** What a screen leaves free below its last row, so that it can be scrolled out from under the notice. */
export const useRoomForNotice = () => (useNotice() === null ? 0 : 80);

/** Floats over the bottom of a screen while the plan is checked, and when it has changes to offer. */
export const AdaptationNotice = observer(function AdaptationNotice() {
  const status = useNotice();
  const panels = useContainer(SidePanelService);
  const modals = useContainer(ModalService);
  if (status === null) return null;
  return <AdaptPendingNotification status={status} previewAdaptations={() => openAdaptOverview(panels, modals)} />;
});
