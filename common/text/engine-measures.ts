/*
 * The distances and factors of the document engine, each once. The engine draws by them, its style sheets get what they need
 * of them as custom properties, and whoever makes documents for it counts on them. Lengths are px.
 */

/** What text has that names nothing; the size is in pt. */
export const usualFont = { family: 'Arial', size: 11 } as const

/** The CSS line height of single spacing */
export const singleLineHeight = 1.2

/** Raised and lowered letters are drawn at this share of the size that is set for them. */
export const scriptSize = 0.8

/** Capitals that stand for small letters are drawn at this share of the text's size. */
export const smallCapitals = 0.8

/** between tab stops that nobody set */
export const tabStep = 30

/** between where the text of a list's first line begins and its marker */
export const markerIndent = 30

/** on each side of a marker's text */
export const markerPadding = 2

/** between a marker that is aligned to the right and the text, in documents and on slides */
export const markerSpace = { document: 15, slide: 7 } as const

/** around pictures and charts in a line */
export const objectBorder = 2

/** between a cell's text and the lines at its sides */
export const cellPadding = 6

/** of the lines around cells that say nothing */
export const cellBorder = 1

/** above and below the text of headers and footers */
export const headerPadding = 11

/** between two pages or slides on the screen, also those of PDF files */
export const shownPageGap = 20

/** For style sheets, on the element around a document */
export const measureVariables = {
  '--orli-o-cell-padding': `${cellPadding}px`,
  '--orli-o-page-gap': `${shownPageGap}px`,
} as const
