import type { NodeJson } from '../document-json.ts'
import { round } from '../round.ts'
import { cellPadding } from './tables/cell-margins.ts'
import { borderAttrs } from './tables/read-table.ts'
import type { ReadParagraph } from './text/paragraph-reader.ts'
import { paragraphHeight } from './text/text-extent.ts'

/** A drawing at one side of the text, which flows beside it in the file. Lengths are px. */
export interface SideDrawing {
  /** the line that holds it */
  readonly line: NodeJson
  readonly side: 'left' | 'right'
  readonly width: number
  readonly height: number
}

/**
 * The engine's text keeps out of a drawing's whole band. So what flows beside one stands with it in a
 * table: whole paragraphs, as many as are about as high as the drawing.
 */
export class TextBesideDrawing {
  readonly #drawing: SideDrawing
  /** px that the lines beside the drawing are wide */
  readonly width: number
  #height = 0

  /** `width` is that of the lines above and below. */
  constructor(drawing: SideDrawing, width: number) {
    this.#drawing = drawing
    this.width = width - drawing.width - 2 * cellPadding
  }

  /** Adds the paragraph's height, unless that would leave more room empty below the drawing than beside it. */
  takes({ parts, above, below, breaksPage, properties, text }: ReadParagraph): boolean {
    if (breaksPage || above.length > 0 || below.length > 0) return false
    const { width, height } = this.#drawing
    const missing = height - this.#height
    const added = parts.length === 0 ? 0 : paragraphHeight(text, properties, this.width)
    if (missing < text.lineHeight || (added - missing) * width > missing * this.width) return false
    this.#height += added
    return true
  }

  toTable(content: NodeJson[]): NodeJson {
    const { line, side, width } = this.#drawing
    const columns = [
      { width: round(this.width + 2 * cellPadding), cell: cellOf(content) },
      { width: round(width + 2 * cellPadding), cell: cellOf([line]) },
    ]
    if (side === 'left') columns.reverse()
    const cells = columns.map(({ cell }) => cell)
    return {
      type: 'table',
      attrs: { colgroup: columns.map(column => ({ width: column.width })), indent: -cellPadding },
      content: [{ type: 'table_row', attrs: { height: 1 }, content: cells }],
    }
  }
}

function cellOf(content: NodeJson[]): NodeJson {
  const borders = ['Left', 'Top', 'Right', 'Bottom'].map(side => borderAttrs(side))
  return { type: 'table_cell', attrs: Object.assign({ verticalAlign: 'top' }, ...borders), content }
}
