import { type StandardLevel, TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { action, makeObservable, observable, reaction } from 'mobx';
import { AIR_RESISTANCE, gradeOf, ROLLING_RESISTANCE } from '../../model/road';
import { asBytes } from '../gatt/bytes';
import {
  FtmsControlPoint,
  type FtmsResponse,
  FtmsStatus,
  isRequestControlResponse,
  type StatusValue,
} from '../gatt/fitnessMachine';
import { checkResistanceScale, toTargetWatts } from '../trainerTargets';
import type { FitnessMachineService } from './FitnessMachineService';
import { FitnessMachineSpindownCalibration } from './FitnessMachineSpindownCalibration';
import { isTarget, ProcedureQueue } from './ProcedureQueue';
import { TargetRange } from './TargetRange';

/**
 * Milliseconds before control is asked for, by the number of targets that the machine has refused in a row. Some machines
 * grant control, and refuse each target as not permitted all the same. In the end they are left alone.
 */
const CONTROL_REQUEST_DELAYS = [2000, 2000, 4000, 8000, 16_000, 32_000];
/**
 * A request for control that stays unanswered is repeated after this many milliseconds. Some machines answer none, and
 * obey all the same, so the target goes with the second request.
 */
const CONTROL_REQUEST_REPEAT = 3000;
/**
 * A machine refuses control while a bike computer or another application has it, and for a moment after a quick
 * reconnection. The rider should not have to pair it anew, so control is asked for again, ever later, up to this many
 * milliseconds.
 */
const LONGEST_REFUSAL_PAUSE = 30_000;
/** A machine that was started should send data within this many milliseconds. */
const DATA_LIMIT = 4000;
const DEFAULT_MAX_RESISTANCE = 100;
/** A target power and a resistance level that every machine should take. */
const USUAL_WATTS = 150;
const USUAL_LEVEL = 10;
const { OpCode, Result } = FtmsControlPoint;
const MODES = new Map<number, TrainerMode>([
  [OpCode.SetLoad, TrainerMode.Erg],
  [OpCode.SetResistance, TrainerMode.Resistance],
  [OpCode.SetSimulation, TrainerMode.Standard],
]);
/** Some consoles send no data before they have been stopped, or reset, and then started anew. */
const WAKE_UP_CALLS: readonly (readonly [opCode: number, ...parameters: number[]])[] = [
  [OpCode.StopOrPause, FtmsStatus.StopOrPauseProcedure.Stop],
  [OpCode.Reset],
];

/**
 * Gains and keeps control of a fitness machine, and sends it its targets. It serves one connection. During a calibration,
 * which may run through the control point of the machine's maker, it sends nothing but the calibration's own commands.
 * Observable.
 */
export class FitnessMachineController {
  hasControl = false;
  maintainControl = false;
  /** The modes of those targets that the machine does not support. Some take no resistance level, whatever they answer. */
  readonly refusedModes = observable.set<TrainerMode>();
  readonly calibration: FitnessMachineSpindownCalibration;

  /** The request waits for the control point, which may be discovered late. */
  private isRequestDue = false;
  private isRequestUnanswered = false;
  private answersRequests = false;
  private requestTimer: ReturnType<typeof setTimeout> | undefined;
  private dataTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly wakeUpCalls = [...WAKE_UP_CALLS];
  private refusedTargets = 0;
  /** Null when the machine is left alone. */
  private requestDelay: number | null = CONTROL_REQUEST_DELAYS[0]!;
  private latestTarget = { value: 0, width: 2 };
  private readonly ranges = new Map<number, TargetRange>([
    [OpCode.SetLoad, new TargetRange(USUAL_WATTS)],
    [OpCode.SetResistance, new TargetRange(USUAL_LEVEL)],
  ]);
  private readonly queue: ProcedureQueue;
  private readonly disposers: (() => void)[];

  constructor(
    readonly service: FitnessMachineService,
    private readonly logger: ITaggedLogger,
    private readonly isCalibrating: () => boolean,
    /** The standard gives the resistance one byte, but the trainers of one make want two. */
    private readonly takesWideResistance: boolean,
  ) {
    this.queue = new ProcedureQueue(service);
    this.calibration = new FitnessMachineSpindownCalibration((step) => this.controlSpindown(step), logger);
    makeObservable<this, 'isRequestDue' | 'requestDelay'>(this, {
      hasControl: observable,
      maintainControl: observable,
      isRequestDue: observable,
      requestDelay: observable,
      setMaintainControl: action,
    });
    this.disposers = [
      reaction(
        () => service.controlPointValue?.response,
        (response) => response && this.onResponse(response),
      ),
      reaction(
        () => service.status,
        (status) => status && this.onStatus(status),
      ),
      reaction(
        () => this.lacksControl,
        (lacksControl) => this.onNeedChanged(lacksControl),
        { fireImmediately: true },
      ),
      reaction(isCalibrating, (hasBegun) => hasBegun && this.queue.dropTargets()),
      reaction(
        () => this.isRequestDue && !!service.controlPoint,
        (isDue) => isDue && this.requestControl(),
      ),
    ];
  }

  private get lacksControl(): boolean {
    return this.maintainControl && !this.hasControl && !this.isCalibrating();
  }

  /** The machine has refused control, or forbidden target after target, and has taken none since. */
  get isRefusing(): boolean {
    return this.requestDelay === null || this.requestDelay >= LONGEST_REFUSAL_PAUSE;
  }

  /** In the units of the machine's own range. */
  get maxResistance(): number {
    const maximum = this.service.resistanceRange?.maximum ?? 0;
    return maximum > 0 ? maximum : DEFAULT_MAX_RESISTANCE;
  }

  /**
   * Control is wanted for as long as the machine is connected. When the connection ends, control and a running
   * calibration end too.
   */
  setMaintainControl(isWanted: boolean): void {
    this.maintainControl = isWanted;
    if (isWanted) return;
    this.hasControl = false;
    this.countRefusedTargets(0);
    this.calibration.interrupt();
  }

  async setResistance(scale: number): Promise<void> {
    checkResistanceScale(scale);
    const width = this.takesWideResistance || this.maxResistance > 0xff ? 2 : 1;
    await this.setTarget(OpCode.SetResistance, Math.floor(this.maxResistance * scale), width);
  }

  async setTargetPower(watts: number): Promise<void> {
    await this.setTarget(OpCode.SetLoad, toTargetWatts(watts), 2);
  }

  /** Lets the machine imitate a road without wind. */
  async setRoad(level: StandardLevel): Promise<void> {
    const grade = asBytes(gradeOf(level) * 100, 2);
    await this.write(OpCode.SetSimulation, 0, 0, ...grade, ROLLING_RESISTANCE * 10_000, AIR_RESISTANCE * 100);
  }

  dispose(): void {
    for (const dispose of this.disposers) dispose();
    clearTimeout(this.requestTimer);
    clearTimeout(this.dataTimer);
    this.queue.dispose();
  }

  private setTarget(opCode: number, value: number, width: number): Promise<void> {
    this.latestTarget = { value, width };
    return this.write(opCode, ...asBytes(value, width));
  }

  private write(opCode: number, ...parameters: number[]): Promise<void> {
    return this.queue.add(opCode, parameters);
  }

  /** The rider may ask for a spindown before control was gained, which waits for the end of a calibration. */
  private controlSpindown(step: number): Promise<void> {
    if (!this.hasControl && step === FtmsControlPoint.SpinDownControl.Start) {
      this.send('Request Control', OpCode.RequestControl);
      this.send('Start or Resume', OpCode.StartOrResume);
    }
    return this.write(OpCode.SpinDownControl, step);
  }

  private send(label: string, opCode: number, ...parameters: number[]): void {
    this.write(opCode, ...parameters).catch((failure: unknown) => this.logger.log(`${label} failed:`, failure));
  }

  private onNeedChanged(lacksControl: boolean): void {
    if (!lacksControl) return this.scheduleRequest(null);
    const { requestDelay: delay } = this;
    this.logger.log(delay === null ? 'Targets are refused, so control is not requested again.' : 'Requesting control.');
    this.queue.dropTargets();
    this.scheduleRequest(delay);
  }

  private scheduleRequest(delay: number | null): void {
    this.isRequestDue = false;
    clearTimeout(this.requestTimer);
    if (delay !== null)
      this.requestTimer = setTimeout(
        action(() => (this.isRequestDue = true)),
        delay,
      );
  }

  private requestControl(): void {
    const isRepeated = this.isRequestUnanswered;
    this.isRequestUnanswered = true;
    this.scheduleRequest(CONTROL_REQUEST_REPEAT);
    this.send('Request Control', OpCode.RequestControl);
    if (!isRepeated) return;
    // Its silence means that somebody else has taken control.
    if (this.answersRequests) return this.onControlRefused();
    this.logger.log('No answer to Request Control. Trying the target all the same.');
    this.takeControl();
  }

  /** Some machines send no data until they are started. Others refuse the command, which does no harm. */
  private takeControl(): void {
    if (!this.hasControl && !this.isCalibrating()) this.start();
    this.hasControl = true;
  }

  private onControlRefused(): void {
    this.logger.log('Control was refused.');
    this.isRequestUnanswered = false;
    this.hasControl = false;
    this.requestDelay = Math.min(2 * (this.requestDelay ?? LONGEST_REFUSAL_PAUSE), LONGEST_REFUSAL_PAUSE);
    // A bike that takes no targets may have begun to send its data meanwhile, and needs no further request.
    this.scheduleRequest(this.lacksControl ? this.requestDelay : null);
  }

  private countRefusedTargets(count: number): void {
    this.refusedTargets = count;
    this.requestDelay = CONTROL_REQUEST_DELAYS[count] ?? null;
  }

  private onResponse(response: FtmsResponse): void {
    const isForLatest = this.queue.onAnswer(response.key);
    this.calibration.onResponse(response);
    const isForbidden = response.result === Result.ControlNotPermitted && response.key !== OpCode.StartOrResume;
    this.answersRequests ||= isRequestControlResponse(response);
    if (isRequestControlResponse(response) && response.haveControl) {
      this.isRequestUnanswered = false;
      this.countRefusedTargets(this.refusedTargets);
      this.scheduleRequest(null);
      this.takeControl();
    } else if (isRequestControlResponse(response) || (isForbidden && this.isRequestUnanswered)) {
      this.onControlRefused();
    } else if (isForbidden) {
      this.countRefusedTargets(this.refusedTargets + 1);
      this.loseControl();
    } else if (isTarget(response.key)) {
      this.isRequestUnanswered = false;
      this.countRefusedTargets(0);
      if (isForLatest && !this.isCalibrating()) this.onLatestTargetAnswered(response);
    }
  }

  /** A machine that refuses the low target of a recovery would go on holding that of the interval before. */
  private onLatestTargetAnswered({ key, result }: FtmsResponse): void {
    const { value, width } = this.latestTarget;
    const range = this.ranges.get(key);
    const mode = MODES.get(key)!;
    if (result === Result.Success) {
      range?.onTaken(value);
      this.refusedModes.delete(mode);
      return;
    }
    const { powerRange, resistanceRange } = this.service;
    const isLacking = !range || result === Result.NotSupported;
    const nearest = isLacking ? value : range.onRefused(value, key === OpCode.SetLoad ? powerRange : resistanceRange);
    if (nearest !== value) {
      this.latestTarget = { value: nearest, width };
      this.send('The nearest target', key, ...asBytes(nearest, width));
    } else if (isLacking || (mode === TrainerMode.Resistance && !range.hasTaken)) {
      // A target power may fail because the machine has only just connected, which must not cost the rider ERG mode.
      this.refusedModes.add(mode);
    }
  }

  private start(): void {
    this.send('Start or Resume', OpCode.StartOrResume);
    clearTimeout(this.dataTimer);
    this.dataTimer = setTimeout(
      action(() => this.wakeUp()),
      DATA_LIMIT,
    );
  }

  /** Control may not outlast these calls. It is asked for again, and with it come the start and the target. */
  private wakeUp(): void {
    if (this.service.indoorBikeData || !this.hasControl || this.isCalibrating()) return;
    const call = this.wakeUpCalls.shift();
    if (!call) return;
    this.logger.log('The machine was started, but sends no data. Trying the command', call.join(' '));
    this.send('Waking the machine', ...call);
    this.loseControl();
  }

  private onStatus(status: StatusValue): void {
    this.calibration.onStatus(status);
    if (status.key === FtmsStatus.OpCode.ControlPermissionLost) this.loseControl();
  }

  private loseControl(): void {
    this.logger.log('Lost control.');
    this.hasControl = false;
  }
}
