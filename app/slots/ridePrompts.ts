import type { NewFtpProps } from '@app/player/prompts/promptServices';
import { slot } from './slot';

/** The result of an FTP test, in a full-screen modal. */
export const NewFTP = slot<NewFtpProps>('NewFTP');

/** The warning that no device gives power. Its controls trigger the bottom-sheet service's registered actions. */
export const NoPowerDataSheet = slot('NoPowerDataSheet');
