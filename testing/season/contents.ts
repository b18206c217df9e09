/*
 * Compares what two devices of one rider have stored. Each device is flattened into a map from a
 * readable key to a JSON string, and the two maps are compared key by key, leaving out the fields
 * that belong to one device. An empty result means that they agree.
 */
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { ICalendarRecurrenceServiceType } from '@app/domain/scheduling/CalendarRecurrenceService';
import { ISurveyResponseServiceType } from '@app/domain/surveys/rideOutcomes';
import type { TestDevice } from '../testDevice';

/**
 * The keys become the first word of each entry, and so of the reported difference.
 */
const SERVICES = {
  planned: IPlannedActivityServiceType,
  series: ICalendarRecurrenceServiceType,
  note: IAnnotationServiceType,
  ride: WorkoutRecordService,
  answer: ISurveyResponseServiceType,
  level: CyclingRungmarkService,
};

/** What each device knows for itself. */
const OWN_FIELDS = /: (updated|imagesLastGenerated|motivation)$/;

/** Describes where two devices of one rider differ. */
export async function differences(one: TestDevice, other: TestDevice): Promise<string[]> {
  const [here, there] = [await contentsOf(one), await contentsOf(other)];
  // Takes the keys of both sides, so a row that only one device has is reported too, field by
  // field, with "undefined" for the other.
  return [...new Set([...here.keys(), ...there.keys()])]
    .filter((key) => !OWN_FIELDS.test(key) && here.get(key) !== there.get(key))
    .map((key) => `${key} is ${here.get(key)} on one device, and ${there.get(key)} on the other`);
}

async function contentsOf({ container, members }: TestDevice): Promise<ReadonlyMap<string, string>> {
  const { ftp, weightKg } = members.loggedInMember;
  const contents = new Map([['member', JSON.stringify({ ftp, weightKg })]]);
  for (const [kind, identifier] of Object.entries(SERVICES)) {
    const service = container.get<{ load(): Promise<void>; entityList: readonly { id: unknown; toJS(): object }[] }>(
      identifier as never,
    );
    // The rows are read from `entityList` only after `load` has resolved.
    await service.load();
    for (const row of service.entityList) {
      const name = `${kind} ${String(row.id)}`;
      // A ride 7 with a `tss` of 50 becomes the key "ride 7: tss" with the value "50". JSON text
      // lets nested values be compared with `===`.
      for (const [field, value] of Object.entries(row.toJS())) contents.set(`${name}: ${field}`, JSON.stringify(value));
    }
  }
  return contents;
}
