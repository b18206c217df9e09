import { isAndroid } from '@platform/device/startFlags';
import './theme.css';

// Scripts that the typeface lacks fall back to the system's own.
const family = (android: string) => `${isAndroid ? android : 'Proxima Nova'}, System`;

export const regularFontFamily = family('ProximaNova-Regular');
export const semiBoldFontFamily = family('ProximaNova-Semibold');
export const boldFontFamily = family('ProximaNova-Bold');
export const extraBoldFontFamily = family('ProximaNova-Extrabld');

export const semiBoldFontWeight = '600';
export const boldFontWeight = 'bold';
export const extraBoldFontWeight = '800';

/** Each face is a family of its own, so family and weight are always set together. */
export const semiBoldFace = { fontFamily: semiBoldFontFamily, fontWeight: semiBoldFontWeight } as const;
export const boldFace = { fontFamily: boldFontFamily, fontWeight: boldFontWeight } as const;
export const extraBoldFace = { fontFamily: extraBoldFontFamily, fontWeight: extraBoldFontWeight } as const;
