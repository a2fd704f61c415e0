/*
 * Names for the Hebrew and Arabic letters of usual fonts. Devices without these fonts have others in their place, which mostly
 * lack such letters, so that they come from a third font and are wider. All names but the first are made up: no device has
 * such fonts. `css-families.ts` says which font is taken where none was fitted to them.
 */

/** for Hebrew letters as wide as Arial's, and as Calibri's */
export const arialHebrew = 'Arial Hebrew'
export const calibriHebrew = 'Calibri Hebrew'
/** for Arabic letters as wide as Arial's, and as those of Times New Roman */
export const arialArabic = 'Arabic of Arial'
export const timesArabic = 'Arabic of Times'
