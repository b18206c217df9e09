/** Every file of the application lies below it. It has a parent, so that "../databases/" names a place beside it. */
export const ROOT_DIRECTORY = '/documents';
