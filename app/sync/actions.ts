// Every kind of synchronisation, each as its list of work. This file and what it imports load on demand.

import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { Locale } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { MisdatedRides } from '@app/domain/scheduling/MisdatedRides';
import { UnsentRideMatches } from '@app/domain/scheduling/UnsentRideMatches';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SyncActionName } from '@app/domain/sync/ISyncService';
import { type PrimeData, PrimeEndpoint } from '@app/domain/sync/syncEndpoints';
import { when } from 'mobx';
import { CatalogSyncAction, type CatalogItem } from './commands/CatalogSyncAction';
import { Command } from './commands/Command';
import type { Definition } from './commands/Definition';
import { MassUpdateSyncCommand } from './commands/MassUpdateSyncCommand';
import { SyncAction } from './commands/SyncAction';
import { SyncCommand } from './commands/SyncCommand';
import {
  ConstrainedSyncCommand,
  IndividualSyncCommand,
  PrimeSyncCommand,
  RefreshingSyncCommand,
} from './commands/variants';
import { activities } from './definitions/activities';
import { annotations, calendarRecurrences, plannedActivities } from './definitions/calendar';
import { surveyResponses, workoutFavorites } from './definitions/choices';
import * as copied from './definitions/copiedTables';
import { globalSettings, memberSettings } from './definitions/settings';
import { teams } from './definitions/teams';
import { translations } from './definitions/translations';
import { workoutRecords } from './definitions/workoutRecords';
import { workouts } from './definitions/workouts';
import { ArchiveMobileLogsCommand, PushAppZipsCommand, PushLogsCommand } from './logs/logCommands';
import { LogHandler } from './logs/LogHandler';
import { pause, Scheduler, SynchronousScheduler, SyncPauses, Throughput, unlessAborted } from './pacing';
import { ReturnRowsCommand } from './ReturnRowsCommand';

class MemberSyncCommand extends Command {
  private readonly memberSyncService = inject(MemberSyncService);

  async execute(signal: AbortSignal): Promise<void> {
    const { isSent } = await unlessAborted(this.memberSyncService.exchange(signal), signal);
    if (!isSent) throw new Error("The member's changes could not be sent");
  }
}

class MediaSyncCommand extends Command {
  async execute(): Promise<void> {
    await this.context.messageBus.publish({ type: MessageTypes.SyncMedia });
  }
}

/** Runs before the rides and their matches are sent. */
class MisdatedRidesCommand extends Command {
  private readonly rides = inject(MisdatedRides);

  execute(signal: AbortSignal): Promise<void> {
    return unlessAborted(this.rides.correct(), signal);
  }
}

/** Runs before the rides are sent, or the web service would match them by itself. */
class UnsentRideMatchesCommand extends Command {
  private readonly matches = inject(UnsentRideMatches);

  execute(signal: AbortSignal): Promise<void> {
    return unlessAborted(this.matches.send(), signal);
  }
}

const MASS_UPDATED: readonly Definition[] = [
  annotations,
  calendarRecurrences,
  copied.annotationColors,
  copied.annotationTypes,
  copied.antManufacturers,
  copied.classifications,
  copied.cyclingRungmarks,
  copied.cyclingRungmarksHistory,
  copied.deviceDetails,
  copied.dynamicContents,
  copied.externalWorkoutSyncRecords,
  copied.genders,
  copied.planCategories,
  copied.plans,
  copied.progressions,
  copied.ridegrades,
  copied.surveyOptions,
  copied.symptomTracking,
  copied.trainers,
  copied.workoutProfiles,
  memberSettings,
  surveyResponses,
  teams,
  workoutFavorites,
  workoutRecords,
  workouts,
];

/** What the web service has lost goes back before any of its lists is read. If that fails, the action is tried again. */
abstract class DataSyncAction extends CatalogSyncAction {
  protected override async getCommands(signal: AbortSignal): Promise<Command[]> {
    await this.container.build(ReturnRowsCommand).execute(signal);
    return super.getCommands(signal);
  }
}

export class FullSyncAction extends DataSyncAction {
  readonly name = SyncActionName.Full;
  private readonly memberSettingService = inject(IMemberSettingServiceType);
  private readonly logHandler = inject(LogHandler);
  private readonly online = inject(OnlineService);
  private hasLostService = false;

  override async run(signal: AbortSignal): Promise<void> {
    const stopWatching = when(
      () => !this.online.connectionOnline || !this.online.serverIsAvailable,
      () => (this.hasLostService = true),
    );
    await super.run(signal).finally(stopWatching);
  }

  protected override async beforeRun(): Promise<void> {
    this.logHandler.requestCompleteLogs();
  }

  /** Logs that are known to be waiting go first, so that support gets them even when the rest hangs. */
  protected catalog(): CatalogItem[] {
    const hasLogs = this.logHandler.getCompleteLogs().length > 0;
    return hasLogs ? [ArchiveMobileLogsCommand, ...this.data()] : [...this.data(), ArchiveMobileLogsCommand];
  }

  private data(): CatalogItem[] {
    return [
      new MassUpdateSyncCommand(this.container, MASS_UPDATED),
      // The first answer may have told that the web service has lost data since the last action.
      ReturnRowsCommand,
      memberSettings,
      copied.antManufacturers,
      copied.deviceDetails,
      copied.dynamicContents,
      MisdatedRidesCommand,
      UnsentRideMatchesCommand,
      annotations,
      copied.annotationTypes,
      copied.annotationColors,
      copied.genders,
      globalSettings,
      copied.progressions,
      teams,
      copied.trainers,
      copied.cyclingRungmarks,
      copied.cyclingRungmarksHistory,
      copied.workoutProfiles,
      workouts,
      workoutFavorites,
      workoutRecords,
      copied.ridegrades,
      activities,
      copied.activityMetrics,
      copied.activityProgressions,
      copied.customPlanPhases,
      copied.fitnessThresholds,
      copied.memberBiometrics,
      // Both come after the rides, whose upload can turn an occurrence of a series into a planned activity.
      calendarRecurrences,
      plannedActivities,
      MediaSyncCommand,
      copied.externalWorkoutSyncRecords,
      copied.symptomTracking,
      copied.planCategories,
      copied.plans,
      copied.classifications,
      copied.surveyOptions,
      surveyResponses,
      PushAppZipsCommand,
    ];
  }

  /** A member's first run brings years of rides, while the rider is already using the application. */
  protected override async determineThroughput(): Promise<Throughput> {
    await this.memberSettingService.load();
    const isInitial = !this.memberSettingService.value(MemberSettingKey.IsInitialFullSyncComplete);
    return isInitial ? Throughput.Low : Throughput.Normal;
  }

  protected override async afterRunSuccess(signal: AbortSignal): Promise<void> {
    // A first run that has lost the web service is not over: the next one brings the rest, and shows its progress.
    if (!(this.hasLostService && this.hasFailedCommands)) {
      await this.memberSettingService.addOrUpdate(MemberSettingKey.IsInitialFullSyncComplete, true);
    }
    await this.runNested(TranslationSyncAction, signal);
  }
}

const PRIMED: readonly Definition[] = [
  workouts,
  annotations,
  calendarRecurrences,
  copied.cyclingRungmarks,
  workoutRecords,
  activities,
  copied.activityMetrics,
  plannedActivities,
  copied.surveyOptions,
];

/** Brings the weeks around today as fast as it can, with the stubs of all their tables in one request. */
export class PrimeSyncAction extends SyncAction {
  readonly name = SyncActionName.Prime;
  private readonly endpoint = inject(PrimeEndpoint);
  private tables: readonly PrimeSyncCommand[] = [];

  protected override determineThroughput(): Throughput {
    return Throughput.High;
  }

  override async run(signal: AbortSignal): Promise<void> {
    await super.run(signal).finally(() => this.tables.forEach((command) => command.dispose()));
  }

  protected async getCommands(signal: AbortSignal): Promise<Command[]> {
    const { container } = this;
    container.rebind(Scheduler).to(SynchronousScheduler);
    await container.build(ReturnRowsCommand).execute(signal);
    const data = this.fetchData(signal);
    this.tables = PRIMED.map((definition) => new PrimeSyncCommand(container, definition, data));
    await data;
    return [
      new MassUpdateSyncCommand(container, MASS_UPDATED),
      new SyncCommand(container, memberSettings),
      container.build(MisdatedRidesCommand),
      container.build(UnsentRideMatchesCommand),
      ...this.tables,
    ];
  }

  private async fetchData(signal: AbortSignal): Promise<PrimeData> {
    const { data } = await this.endpoint.get(signal);
    if (!Array.isArray(data?.range)) throw new Error('The web service answered without a prime window');
    return data;
  }
}

export class TranslationSyncAction extends DataSyncAction {
  readonly name = SyncActionName.Translation;
  protected catalog = () => translations;

  protected override shouldRun(): boolean {
    const { locale } = this.settings.member;
    return !!locale && locale !== Locale.English;
  }
}

export class PostRideSyncAction extends DataSyncAction {
  readonly name = SyncActionName.PostRide;
  private readonly pauses = inject(SyncPauses);
  private readonly logHandler = inject(LogHandler);

  /** The full synchronisation at the end then knows the log of the ride, and sends it first. */
  protected override async beforeRun(): Promise<void> {
    this.logHandler.requestCompleteLogs();
  }

  protected catalog(): CatalogItem[] {
    return [
      MisdatedRidesCommand,
      UnsentRideMatchesCommand,
      new IndividualSyncCommand(this.container, workoutRecords),
      MemberSyncCommand,
      PushLogsCommand,
      copied.fitnessThresholds,
    ];
  }

  protected override async afterRunSuccess(signal: AbortSignal): Promise<void> {
    await pause(this.pauses.postRide, signal);
    await this.runNested(FullSyncAction, signal);
  }
}

export class MemberSyncAction extends DataSyncAction {
  readonly name = SyncActionName.Member;

  /** The days of planned activities depend on the member's time zone. */
  protected catalog(): CatalogItem[] {
    return [MemberSyncCommand, memberSettings, ...(this.settings.timezoneUpdated === true ? [plannedActivities] : [])];
  }
}

export class MemberSettingSyncAction extends DataSyncAction {
  readonly name = SyncActionName.MemberSetting;
  protected override readonly failsWithCommand = true;
  protected catalog = () => [new IndividualSyncCommand(this.container, memberSettings)];
}

export class ReSyncRideAction extends DataSyncAction {
  readonly name = SyncActionName.ResyncRide;
  protected override readonly failsWithCommand = true;
  protected catalog = () => [MisdatedRidesCommand, new IndividualSyncCommand(this.container, workoutRecords)];
}

export class RefreshRideAction extends DataSyncAction {
  readonly name = SyncActionName.ResyncRide;
  protected override readonly failsWithCommand = true;
  protected catalog = () => [new RefreshingSyncCommand(this.container, workoutRecords)];
}

export class ReSyncSurveyOptionsAction extends DataSyncAction {
  readonly name = SyncActionName.ResyncSurveyOptions;
  protected override readonly failsWithCommand = true;
  protected catalog = () => [new ConstrainedSyncCommand(this.container, copied.surveyOptions)];
}

export class SurveyResponseSyncAction extends DataSyncAction {
  readonly name = SyncActionName.SurveyResponse;
  protected catalog = () => [surveyResponses];
}

export class WorkoutFavoriteSyncAction extends DataSyncAction {
  readonly name = SyncActionName.WorkoutFavorite;
  protected catalog = () => [workoutFavorites];
}

/** When levels change, so does what each ride has added to them. Both are fetched together. */
export class RungmarkSyncAction extends DataSyncAction {
  readonly name = SyncActionName.Rungmark;
  protected catalog = () => [copied.cyclingRungmarks, copied.cyclingRungmarksHistory, copied.activityProgressions];
}

/** Brings the history of the FTP, and of the weight beside it. */
export class FitnessThresholdSyncAction extends DataSyncAction {
  readonly name = SyncActionName.FitnessThreshold;
  protected catalog = () => [copied.fitnessThresholds, copied.memberBiometrics];
}

/**
 * Follows each change of a plan, whose answer lacks what another device has changed before. The calendar comes as a whole,
 * because an activity that has left a series would otherwise show twice.
 */
export class CustomPlanPhasesSyncAction extends DataSyncAction {
  readonly name = SyncActionName.CustomPlanPhases;
  protected catalog = () => [copied.customPlanPhases, annotations, calendarRecurrences, plannedActivities];
}

/** Fills the tables that a change of the level model has emptied. */
export class RidegradesRoleSyncAction extends DataSyncAction {
  readonly name = SyncActionName.RidegradesRole;
  protected catalog = () => [
    activities,
    copied.progressions,
    copied.cyclingRungmarks,
    copied.activityProgressions,
    copied.cyclingRungmarksHistory,
    workoutRecords,
  ];
}

export class WorkoutSyncAction extends DataSyncAction {
  readonly name = SyncActionName.Workout;
  protected catalog = () => [
    teams,
    copied.workoutProfiles,
    workouts,
    copied.plans,
    workoutFavorites,
    copied.ridegrades,
  ];

  /** Each table is tried, but the rider who asked for this must learn that one of them failed. */
  protected override async afterRunSuccess(): Promise<void> {
    if (this.hasFailedCommands) throw new Error('The workouts were not fully synchronized');
  }
}
