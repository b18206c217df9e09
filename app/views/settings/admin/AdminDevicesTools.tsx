/*
 * Lists the device maintenance actions for administrators in a modal, one button per entry of the
 * tools table. Pressing a button runs its action at once and hands the resulting promise to the
 * view model's report, which shows a banner if the work fails.
 */
import Button from '@app/components/buttons/Button';
import { BasicModal, ModalFooter } from '@app/components/modal/BasicModal';
import { useContainer } from '@app/core/container/useContainer';
import { DbContext } from '@app/data/context/DbContext';
import { Devices } from '@app/devices/Devices';
import type { AdminViewModel } from './AdminViewModel';

export function AdminDevicesTools({ viewModel }: { readonly viewModel: AdminViewModel }) {
  const { service } = useContainer(Devices);
  const { cachedDevices, deviceNames } = useContainer(DbContext);
  // Empties the two tables one after the other. The ids are read in full before the batch delete,
  // so rows added meanwhile stay.
  const clearCached = async () => {
    for (const rows of [cachedDevices, deviceNames])
      await rows.deleteByIdBatch((await rows.toArrayAsync()).map(({ id }) => id));
  };
  const tools = {
    Lightweight: () => service.goLightweight(),
    Suspend: () => service.suspend(),
    Resume: () => service.resume(),
    'Clear cached': clearCached,
  };
  return (
    <BasicModal title="Admin devices tools">
      <ModalFooter stackVertically>
        {Object.entries(tools).map(([text, run]) => (
          <Button key={text} stretch text={text} onPress={() => void viewModel.report(run())} />
        ))}
      </ModalFooter>
    </BasicModal>
  );
}
