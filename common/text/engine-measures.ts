/*
 * The distances and factors of the document engine that its drawing, its style sheets and whoever makes documents for it
 * share. Style sheets get them as custom properties (`office/styles/measures.ts`). Lengths are px.
 */

/** What text has that names nothing; the size is in pt. */
export const usualFont = { family: 'Arial', size: 11 } as const
