/*
 * Gathers the open or closed state of the menu and of each kind of layer into observable answers
 * about where the focus is. Most answers are computed from the other services when read; only the
 * screen reader flag, the bottom sheet state and the custom states are stored here. The sheet and
 * the screen reader push their changes in through listeners that the constructor registers. Custom
 * states are kept apart, as a set of keys that owners add and delete, and do not affect
 * `isViewFocused`.
 */
import { inject } from '@app/core/container/inject';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { NavigationService } from '@app/navigation/NavigationService';
import { browserScreenReader, type ScreenReader } from '@platform/screen-reader/browserScreenReader';
import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';
import { BottomSheetService, type BottomSheetServiceState } from '../bottom-sheet/BottomSheetService';
import { ModalService } from '../modal/ModalService';
import { PickerService } from '../picker/PickerService';
import { SidePanelService } from '../side-panel/SidePanelService';

/** Tracks which layer the rider is using, so that the others can hide from the screen reader. */
export class AccessibilityService {
  static readonly singleton = true;

  /**
   * Stays false until the screen reader has answered, which happens after the constructor has
   * returned.
   */
  _screenReaderEnabled = false;
  _bottomSheetState: BottomSheetServiceState = 'closed';
  /**
   * Keys are compared by identity. With `deep` on, MobX would store an observable copy of a plain
   * object, and a lookup with the original would miss it.
   */
  _customState = observable.set<PropertyKey | object>([], { deep: false });

  constructor(
    private readonly navigation: Pick<NavigationService, 'isDrawerOpen'> = inject(NavigationService),
    private readonly modal: Pick<ModalService, 'isOpen'> = inject(ModalService),
    bottomSheet: Pick<BottomSheetService, 'addStateListener'> = inject(BottomSheetService),
    private readonly sidePanels: Pick<
      SidePanelService,
      'mobileSidePanelIsOpen' | 'isTabletPrimaryOpen' | 'isTabletSlideOutOpen' | 'isTabletSlideOverOpen'
    > = inject(SidePanelService),
    private readonly picker: Pick<PickerService, 'isOpen'> = inject(PickerService),
    private readonly messageBus: Pick<MessageBus, 'publish'> = inject(MessageBus),
    screenReader: ScreenReader = browserScreenReader,
  ) {
    // Must come before the listeners are registered: `autoBind` is what lets
    // `_setScreenReaderEnabled` be passed on without losing `this`.
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
    // Listens before asking, so that a change which happens while the answer is under way is not
    // missed.
    screenReader.onChange(this._setScreenReaderEnabled);
    void screenReader.isEnabled().then(this._setScreenReaderEnabled);
    // The sheet calls back from outside any action, so the change is wrapped in one.
    bottomSheet.addStateListener('all', (state) => runInAction(() => (this._bottomSheetState = state)));
  }

  get isScreenReaderEnabled(): boolean {
    return this._screenReaderEnabled;
  }

  get isMenuFocused(): boolean {
    return this.navigation.isDrawerOpen;
  }

  get isModalFocused(): boolean {
    return this.modal.isOpen;
  }

  get isBottomSheetFocused(): boolean {
    // The sheet takes the focus as soon as it starts to open and gives it back as soon as it
    // starts to close, without waiting for the end of either movement.
    return this._bottomSheetState === 'opening' || this._bottomSheetState === 'open';
  }

  get isPickerFocused(): boolean {
    return this.picker.isOpen;
  }

  get isMobileSidePanelFocused(): boolean {
    return this.sidePanels.mobileSidePanelIsOpen;
  }

  get isPrimarySidePanelFocused(): boolean {
    return this.sidePanels.isTabletPrimaryOpen;
  }

  get isSecondarySidePanelFocused(): boolean {
    return this.sidePanels.isTabletSlideOutOpen;
  }

  get isTertiarySidePanelFocused(): boolean {
    return this.sidePanels.isTabletSlideOverOpen;
  }

  /** No layer covers the screen. Custom states are not included: ask `customStateIsFocused` for them. */
  get isViewFocused(): boolean {
    return !(
      this.isMenuFocused ||
      this.isModalFocused ||
      this.isBottomSheetFocused ||
      this.isPickerFocused ||
      this.isMobileSidePanelFocused ||
      this.isPrimarySidePanelFocused ||
      this.isSecondarySidePanelFocused ||
      this.isTertiarySidePanelFocused
    );
  }

  get isCustomStateFocused(): boolean {
    return this._customState.size > 0;
  }

  /** Keys are tokens of their owners: a symbol, or an object. */
  setCustomStateFocused(key: PropertyKey | object, isFocused: boolean): void {
    // Keys are not counted. Adding one twice and deleting it once leaves it unfocused, and
    // deleting an absent key does nothing.
    if (isFocused) this._customState.add(key);
    else this._customState.delete(key);
  }

  customStateIsFocused(key: PropertyKey | object): boolean {
    return this._customState.has(key);
  }

  createCustomStateSetter(key: PropertyKey | object): (isFocused: boolean) => void {
    return (isFocused) => this.setCustomStateFocused(key, isFocused);
  }

  addCustomStateListener(key: PropertyKey | object, listener: (isFocused: boolean) => void): () => void {
    // The listener hears of changes only, not of the value at the time of subscribing. The caller
    // owns the returned function and must call it to stop listening.
    return reaction(
      () => this.customStateIsFocused(key),
      (isFocused) => listener(isFocused),
    );
  }

  clearCustomState(key: PropertyKey | object): void {
    this._customState.delete(key);
  }

  _setScreenReaderEnabled(isEnabled: boolean): void {
    this._screenReaderEnabled = isEnabled;
    // Published for each report that the reader is on, including the first answer at startup.
    // Being turned off is not published.
    if (isEnabled) void this.messageBus.publish(trackedAction('VoiceOverEnabled'));
  }
}
