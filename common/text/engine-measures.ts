/*
 * The distances and factors of the document engine, each once. The engine draws by them, its style sheets get what they need
 * of them as custom properties, and whoever makes documents for it counts on them. Lengths are px.
 */

/** The font of texts that name none; its size is in pt. */
export const usualFont = { family: 'Arial', size: 11 } as const

/** The CSS line height of single spacing */
export const singleLineHeight = 1.2

/** Raised and lowered letters are drawn at this share of the size that is set for them. */
export const scriptSize = 0.8

/** Capitals that stand for small letters are drawn at this share of the text's size. */
export const smallCapitals = 0.8

/** between tab stops that nobody set */
export const tabStep = 30

/** from a list's marker to the text beside it, and from each level of a list to the next deeper one */
export const markerIndent = 30

/** from the side of a text to the words of a list's item, whose `level` counts from 0 */
export const indentOfItem = (level: number): number => markerIndent * (level + 1)

/** on each side of a marker's text */
export const markerPadding = 2

/** between a marker that is aligned to the right and the text, in documents and on slides */
export const markerSpace = { document: 15, slide: 7 } as const

/** around pictures and charts in a line */
export const objectBorder = 2

/** between a cell's text and the lines at its sides */
export const cellPadding = 6

/** how thick the lines around a cell are that says nothing of them */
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
