import { tStr } from '@app/core/translation/tStr';
import type { IIntensityList } from '@app/core/tools/IIntensityList';

export class MobileIntensityList implements IIntensityList {
  readonly intensities = [
    { value: 1, computed: 0.55, text: () => tStr('1 (Recovery)') },
    { value: 2, computed: 0.6, text: () => tStr('2 (Easy)') },
    { value: 3, computed: 0.65, text: () => tStr('3 (Smooth)') },
    { value: 4, computed: 0.7, text: () => tStr('4 (Moderate)') },
    { value: 5, computed: 0.75, text: () => tStr('5 (Tempo)') },
    { value: 6, computed: 0.8, text: () => tStr('6 (Uncomfortable)') },
    { value: 7, computed: 0.85, text: () => tStr('7 (Hard)') },
    { value: 8, computed: 0.9, text: () => tStr('8 (Very Hard)') },
    { value: 9, computed: 0.95, text: () => tStr('9 (Race Pace)') },
    { value: 10, computed: 1, text: () => tStr('10 (All Out)') },
  ];
}
