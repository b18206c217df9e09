// Workout and ride files are read leniently: a number ends at the first character that does not belong to it, and a
// field without one is not a number.

export const readInteger = (field: string | undefined) => Number.parseInt(field ?? '', 10);

export const readDecimal = (field: string | undefined) => Number.parseFloat(field ?? '');
