/*
 * Binds the repositories as singletons; `Object.values` takes up each export of
 * `plainRepositories`, so a class added there needs no change here.
 */
import { bindSingletons } from '@app/core/container/bindSingletons';
import type { Container } from '@app/core/container/Container';
import { GlobalSettingRepository } from './GlobalSettingRepository';
import * as plainRepositories from './plainRepositories';
import { WorkoutRecordRepository } from './WorkoutRecordRepository';

export function registerRepositories(container: Container): void {
  bindSingletons(container, ...Object.values(plainRepositories), GlobalSettingRepository, WorkoutRecordRepository);
}
