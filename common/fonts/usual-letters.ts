/*
 * What devices have in the place of usual fonts mostly lacks their letters for other scripts, and those of other fonts are
 * wider. These names are for the letters alone. Some devices have the first one as a font.
 */

/** for Hebrew letters as wide as Arial's, and as Calibri's */
export const arialHebrew = 'Arial Hebrew'
export const calibriHebrew = 'Calibri Hebrew'
/** for Arabic letters as wide as Arial's, and as those of Times New Roman */
export const arialArabic = 'Arabic of Arial'
export const timesArabic = 'Arabic of Times'
