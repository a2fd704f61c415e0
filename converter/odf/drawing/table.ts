/*
 * Writes a table as a DrawingML table within a graphic frame. The columns are settled first, as
 * their number limits both the rows and the cells of each row. Cells are then written from left to
 * right, since a covered cell depends on the span before it. CellLooks gives the look of a cell
 * and makeCell turns it into text, margins, borders and fill; for a sheet of another file the look
 * passes through slideCellLook in between.
 */
import { mostTableCells } from '../../drawing/drawing-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { coveredCell, listTableParts, repeated } from '../table-parts.ts'
import { CellLooks } from './cell-looks.ts'
import type { FrameScale } from './frame-scale.ts'
import { makeGraphicFrame } from './graphic-frame.ts'
import { makeFill } from './paint/fill.ts'
import { makeBorder } from './paint/line.ts'
import type { Place } from './place.ts'
import type { ShapeSource } from './shape-source.ts'
import type { ShapeStyle } from './shape-style.ts'
import { slideCellLook } from './sheet-cells.ts'
import { textDirections } from './text/text-directions.ts'

/** XML elements that a cell is written with: its borders, its text and what holds them */
const elementsOfCell = 40

/** EMU between the sides of a cell and its text, where the file doesn't say it: 2.5 and 1.25 mm */
const usualPadding = { across: 90_000, down: 45_000 } as const

/** Writes the table that a frame of a slide holds. `scale` is given for a sheet of another file, whose cells look otherwise. */
export function writeTable(
  frame: XmlElement,
  table: XmlElement,
  place: Place,
  style: ShapeStyle,
  source: ShapeSource,
  scale?: FrameScale,
): XmlElement {
  const { styles, parts } = source
  const { across, down } = scale ?? { across: 1, down: 1 }
  const columns = listTableParts(table, 'table:table-column')
  const rows = listTableParts(table, 'table:table-row')
  const looks = new CellLooks(table, rows.length, columns, styles)
  const widths = columns.map(({ attributes }) => {
    const look = styles.propertiesOf('table-column', attributes['table:style-name'])
    const width = readEmu(look.get('style:column-width'))
    // A stated width is scaled: 1,000,000 at 0.5 gives 500,000. A column without one gets an equal
    // share of the frame, such as 2,000,000 for each of four in 8,000,000, which is in the measure
    // of the slide already and isn't scaled.
    return Math.round(width === undefined ? place.width / columns.length : width * across)
  })
  // Keeps rows times columns within the limit; later rows are left out. The lower bound of 1
  // avoids a division by zero for a table without columns.
  const shown = rows.slice(0, Math.floor(mostTableCells / Math.max(1, widths.length)))
  const written = shown.map((row, rowAt) => {
    const look = styles.propertiesOf('table-row', row.attributes['table:style-name'])
    const height = readEmu(look.get('style:row-height') ?? look.get('style:min-row-height'))
    // Repeated cells are spread out before the cut, so that the index of a cell is its column.
    // Cells beyond the grid are dropped.
    const cells = elements(row).flatMap(repeated).slice(0, widths.length)
    // The budget is charged before the cells are made, with 200 elements for a row of five.
    parts.budget.addElements(cells.length * elementsOfCell)
    /** Covered cells before it belong to one beside them, others to one above. */
    let spanEnd = 0
    // A row without a height gets an equal share of the frame, counted over all rows of the table
    // and not just those shown.
    return makeElement(
      'a:tr',
      { h: Math.round(height === undefined ? place.height / rows.length : height * down) },
      cells.map((cell, columnAt) => {
        // Covered cells are written too, as each row needs a cell for each column of the grid. If
        // a cell in column 1 spans three, spanEnd becomes 4: covered cells in columns 2 and 3
        // merge to the left, while one in column 5 merges upwards.
        if (cell.name === coveredCell) {
          return makeElement('a:tc', columnAt < spanEnd ? { hMerge: 1 } : { vMerge: 1 })
        }
        spanEnd = columnAt + Number(cell.attributes['table:number-columns-spanned'] ?? 1)
        const own = looks.lookOf(cell, row, rowAt, columnAt)
        return makeCell(cell, scale ? slideCellLook(cell, own, scale) : own, style, source)
      }),
    )
  })
  const grid = widths.map(w => makeElement('a:gridCol', { w }))
  // The grid has to come before the rows in a DrawingML table.
  const content = makeElement('a:tbl', {}, [makeElement('a:tblGrid', {}, grid), ...written])
  return makeGraphicFrame(frame, place, content, parts)
}

function makeCell(
  cell: XmlElement,
  look: Properties,
  style: ShapeStyle,
  source: ShapeSource,
): XmlElement {
  const { attributes } = cell
  const get = (property: string) => look.get(property)
  // Only a missing padding is replaced by the usual one; a padding of 0 stays 0.
  const padding = (side: string, usual: number) =>
    readEmu(sideOf(look, 'frame:padding', side)) ?? usual
  const border = (element: string, side: string) =>
    makeBorder(element, sideOf(look, 'fo:border', side))
  // The property of drawings goes before the general one, and whatever is neither middle nor
  // bottom stands at the top.
  const anchor = get('draw:textarea-vertical-align') ?? get('style:vertical-align')
  // The text writer asks for a look at each list level; in a cell they all get the look of the
  // cell. The rest of the surroundings, such as tabs and list style, is still that of the frame.
  const cellStyle = { ...style, properties: look, text: { ...style.text, lookAt: () => look } }
  return makeElement(
    'a:tc',
    {
      gridSpan: attributes['table:number-columns-spanned'],
      rowSpan: attributes['table:number-rows-spanned'],
    },
    [
      ...source.writeText(cell, cellStyle),
      makeElement(
        'a:tcPr',
        {
          marL: padding('left', usualPadding.across),
          marR: padding('right', usualPadding.across),
          marT: padding('top', usualPadding.down),
          marB: padding('bottom', usualPadding.down),
          anchor: anchor === 'middle' ? 'ctr' : anchor === 'bottom' ? 'b' : 't',
          vert: textDirections.get(Number(get('style:rotation-angle'))),
        },
        [
          border('a:lnL', 'left'),
          border('a:lnR', 'right'),
          border('a:lnT', 'top'),
          border('a:lnB', 'bottom'),
          makeFill(look, source.styles, source.parts, 'frame'),
        ],
      ),
    ],
  )
}
