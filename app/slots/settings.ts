import { slot } from './slot';

/** The primary side panel of the workout, sound, equipment and feature settings. */
export const SettingsPanel = slot('SettingsPanel');

/** Asks for the date of birth and the weight, which FTP detection needs. */
export const DobOrWeightFormView = slot<{ readonly onUpdated: () => void }>('DobOrWeightFormView');
