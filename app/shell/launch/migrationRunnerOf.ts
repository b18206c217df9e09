import type { Container } from '@app/core/container/Container';
import { MigrationRunner } from '@app/data/migrations/MigrationRunner';
import { RedrawRideType } from '@app/data/migrations/mobileData';
import { registerImportMigrations, registerMigrations } from '@app/data/migrations/registerMigrations';

/** The migrations are bound in a container of their own, because only a start that has some to run loads them. */
export function migrationRunnerOf(application: Container): MigrationRunner {
  const container = application.createChild();
  registerMigrations(container);
  registerImportMigrations(container);
  container.bind(RedrawRideType).toConstant(async (ride) => {
    const { RideImageService } = await import('@app/domain/pictures/RideImageService');
    await application.get(RideImageService).redraw(ride);
  });
  return container.build(MigrationRunner);
}
