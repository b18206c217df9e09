import { inject } from '@app/core/container/inject';
import { prepareToSpeak, speak } from '@platform/screen-reader/speak';
import { when } from 'mobx';
import { concatMap, ignoreElements, startWith, Subject, timer } from 'rxjs';
import { AccessibilityService } from './AccessibilityService';

/** Screen readers merge or drop texts that arrive closer together. */
const GAP_MS = 250;

/** Speaks texts one after another, in the order given. It says nothing while no screen reader is on. */
export class QueuedAnnouncer {
  static readonly singleton = true;

  private readonly texts = new Subject<string>();

  constructor(private readonly accessibility = inject(AccessibilityService)) {
    when(() => accessibility.isScreenReaderEnabled, prepareToSpeak);
    this.texts.pipe(concatMap((text) => timer(GAP_MS).pipe(ignoreElements(), startWith(text)))).subscribe(speak);
  }

  announce(text: string): void {
    if (text && this.accessibility.isScreenReaderEnabled) this.texts.next(text);
  }
}
