// The code points from U+FDD0 to U+FDEF, amid the Arabic ones, are no characters. Markdown has them stand in for signs.

/** Letters and digits of Hebrew, Arabic and the scripts beside them */
export const rightToLeftLetter = /[\u0590-\u08ff\ufb1d-\ufdcf\ufdf0-\ufdff\ufe70-\ufefc]/

/** Those among them that Arabic and its neighbours have: most are joined to the next one. */
export const arabicLetter = /[\u0600-\u08ff\ufb50-\ufdcf\ufdf0-\ufdff\ufe70-\ufefc]/
