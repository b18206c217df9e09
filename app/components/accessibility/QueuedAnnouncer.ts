import { inject } from '@app/core/container/inject';
import { prepareToSpeak, speak } from '@platform/screen-reader/speak';
import { when } from 'mobx';
import { concatMap, ignoreElements, startWith, Subject, timer } from 'rxjs';
import { AccessibilityService } from './AccessibilityService';

/** Screen readers merge or drop texts that arrive closer together. */
const GAP_MS = 250;

/** Speaks texts one after another, in the order given. While no screen reader is on, only answers are spoken. */
export class QueuedAnnouncer {
  static readonly singleton = true;

  private readonly texts = new Subject<string>();

  constructor(private readonly accessibility = inject(AccessibilityService)) {
    when(() => accessibility.isScreenReaderEnabled, prepareToSpeak);
    this.texts.pipe(concatMap((text) => timer(GAP_MS).pipe(ignoreElements(), startWith(text)))).subscribe(speak);
  }

  announce(text: string): void {
    if (this.accessibility.isScreenReaderEnabled) this.answer(text);
  }

  /** Speaks in any case. It is for the answer to a key, which tells nothing new to a rider who can see the screen. */
  answer(text: string): void {
    if (text) this.texts.next(text);
  }
}
