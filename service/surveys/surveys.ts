import { readRecording } from '../activities/Recording';
import { updateLevels } from '../levels/updateLevels';
import { record, textId } from '../server/input';
import type { Resource } from '../server/Resource';
import { storeRow } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { classifyRide } from './classifyRide';
import {
  type Classification,
  classificationsOf,
  readSurveyResponse,
  surveyOptionsOf,
  surveyResponsesOf,
} from './Survey';

const readId = record({ id: textId });

/** The service has no questions to ask yet, so no ride has options and none waits for an answer. */
const toModel = (classification: Classification) => ({ ...classification, surveyOptions: [] });

export const surveyResources: readonly Resource[] = [
  {
    ...synchronised('v1/classifications', classificationsOf, { toModel }),
    post: (request) => {
      const classification = classifyRide(request, readId(request.body).id, readRecording(request.body));
      updateLevels(request);
      return { body: toModel(classification) };
    },
  },
  synchronised('v1/surveyoptions', surveyOptionsOf),
  {
    ...synchronised('v1/surveyresponses', surveyResponsesOf),
    put: (request) => {
      const response = storeRow(surveyResponsesOf(request), readSurveyResponse(request.body));
      updateLevels(request);
      return { body: response };
    },
  },
  { path: 'v1/surveyresponses/options/:ride', get: () => ({ body: [] }) },
  { path: 'v1/surveyresponses/check', get: () => ({ body: null }) },
];
