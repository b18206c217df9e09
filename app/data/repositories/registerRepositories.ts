import type { Container } from '@app/core/container/Container';
import type { ConcreteClass } from '@app/core/container/Token';
import { GlobalSettingRepository } from './GlobalSettingRepository';
import { MigrationRepository } from './MigrationRepository';
import * as plainRepositories from './plainRepositories';
import { WorkoutRecordRepository } from './WorkoutRecordRepository';

export function registerRepositories(container: Container): void {
  const repositories: ConcreteClass<object>[] = [
    ...Object.values(plainRepositories),
    GlobalSettingRepository,
    MigrationRepository,
    WorkoutRecordRepository,
  ];
  for (const repository of repositories) container.bind(repository).toSelf().asSingleton();
}
