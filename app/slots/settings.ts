import { slot } from './slot';

/** The primary side panel of the workout, sound, equipment and feature settings. */
export const SettingsPanel = slot('SettingsPanel');
