import { slot } from './slot';

/** The primary side panel with the ways to help, the release notes and the legal pages. */
export const SupportPanel = slot('SupportPanel');
