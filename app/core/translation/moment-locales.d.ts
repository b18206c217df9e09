/**
 * Lets imports of the library's locale files compile, typed as any.
 */
declare module 'moment/locale/*';
