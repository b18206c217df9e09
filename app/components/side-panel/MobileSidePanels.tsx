/*
 * Draws the service's mobile panels in order and tells each how many are open. Those beyond that
 * number are drawn too, which gives them time to slide out.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { keyOf } from '../layers/layerIdentity';
import { MobileSidePanel } from './MobileSidePanel';
import { SidePanelService } from './SidePanelService';

export const MobileSidePanels = observer(function MobileSidePanels() {
  const { mobilePanels, currPanelIndMobile } = useContainer(SidePanelService);
  return mobilePanels.map((screen, index) => (
    <MobileSidePanel key={keyOf(screen)} index={index} active={currPanelIndMobile} screen={screen} />
  ));
});
