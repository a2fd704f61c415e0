/** All that needs the parser for markup, which short texts do without. */
export { boundMarkup } from './bounded-markup.ts'
export { splitIntoPieces } from './pieces.ts'
