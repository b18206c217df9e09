/** Colours of the kinds of calendar annotations. */
export const annotationColors = {
  annotationNote1: '#dbdbdb',
  annotationNote2: '#ff4147',
  annotationNote3: '#ff8449',
  annotationNote4: '#f4d255',
  annotationNote5: '#9ac977',
  annotationNote6: '#1890d1',
  annotationNote7: '#58cbf1',
  annotationNote8: '#ad04df',
  annotationTimeOff: '#9ac977',
  annotationInjury: '#f4d255',
  annotationIllness: '#1890d1',
} as const;
