import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readColor, readShare, readTwips } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { listTableParts, repeated } from '../table-parts.ts'
import { makeBorders } from './paragraph-properties.ts'
import { noSection, type SectionLook } from './section-look.ts'

/** 1/20 pt of a column that says nothing of its width: 3 cm */
const usualWidth = 1700
const coveredCell = 'table:covered-table-cell'

/** A cell that reaches over rows, as the rows below it see it. */
interface Span {
  /** of its cell, which the covered ones mostly don't repeat */
  readonly style: string | undefined
  rowsLeft: number
  readonly columns: number
}

export function writeTable(
  table: XmlElement,
  styles: OdfStyles,
  writeContent: (cell: XmlElement) => readonly XmlElement[],
  section = noSection,
  beginPage = () => {},
): XmlElement {
  const look = styles.propertiesOf('table', table.attributes['table:style-name'])
  const columns = readWidths(table, look, styles, section)
  const headings = childrenNamed(table, 'table:table-header-rows')
    // What doesn't fit a page isn't repeated on the next one.
    .filter(part => childrenNamed(part, 'text:soft-page-break').length === 0)
    .flatMap(part => listTableParts(part, 'table:table-row'))
  const source: RowSource = {
    widths: columns.isOpen ? [] : columns.widths,
    spans: new Map(),
    styles,
    writeContent,
    ground: groundOf(look) ?? section.ground,
    headings: new Set(headings),
    partsCell: partsCell(table),
  }
  const starts = new Set(findPageStarts(table))
  return makeElement('w:tbl', {}, [
    makeTableProperties(look, columns, section),
    makeElement(
      'w:tblGrid',
      {},
      columns.widths.map(width => makeElement('w:gridCol', { 'w:w': width })),
    ),
    ...listTableParts(table, 'table:table-row').map(row => {
      // Of equal rows, which are one, the first.
      if (starts.delete(row)) beginPage()
      return makeRow(row, source)
    }),
  ])
}

const rowParts = /^table:table-(?:rows|header-rows|row-group)$/

/** The rows that their author saw at the top of a page. */
function findPageStarts(parent: XmlElement): XmlElement[] {
  const parts = elements(parent)
  return parts.flatMap((part, index) => {
    if (rowParts.test(part.name)) return findPageStarts(part)
    const begins = parts[index - 1]?.name === 'text:soft-page-break'
    return begins && part.name === 'table:table-row' ? [part] : []
  })
}

function makeTableProperties(
  look: Properties,
  { share, isOpen }: TableWidths,
  section: SectionLook,
): XmlElement {
  const ownLeft = readTwips(look.get('fo:margin-left')) ?? 0
  // One that is as wide as the page's text would end beyond that.
  const left = share === undefined ? ownLeft + section.left : ownLeft
  const alignment = look.get('table:align')
  return makeElement('w:tblPr', {}, [
    isOpen ? undefined : makeElement('w:tblLayout', { 'w:type': 'fixed' }),
    share === undefined
      ? undefined
      : makeElement('w:tblW', { 'w:type': 'pct', 'w:w': Math.round(share * 5000) }),
    /^rl/.test(look.get('style:writing-mode') ?? '') ? makeElement('w:bidiVisual') : undefined,
    alignment === 'center' || alignment === 'right'
      ? makeElement('w:jc', { 'w:val': alignment })
      : makeElement('w:tblInd', { 'w:w': left, 'w:type': 'dxa' }),
    // Its border is lined up with the text around it; each cell says how far its own text stands off.
    makeElement('w:tblCellMar', {}, [
      makeElement('w:left', { 'w:w': 0, 'w:type': 'dxa' }),
      makeElement('w:right', { 'w:w': 0, 'w:type': 'dxa' }),
    ]),
  ])
}

interface TableWidths {
  /** 1/20 pt, or parts of the table's width */
  readonly widths: readonly number[]
  /** of the room between the margins, where the table has no width of its own */
  readonly share?: number
  /** The file says nothing of the columns: their text decides. */
  readonly isOpen?: boolean
}

function readWidths(
  table: XmlElement,
  look: Properties,
  styles: OdfStyles,
  section = noSection,
): TableWidths {
  const columns = listTableParts(table, 'table:table-column').map(({ attributes }) =>
    styles.propertiesOf('table-column', attributes['table:style-name']),
  )
  const own = columns.map(column => readTwips(column.get('style:column-width')))
  const parts = columns.map(column =>
    Number.parseInt(column.get('style:rel-column-width') ?? '', 10),
  )
  if (!own.some(Boolean) && !parts.some(part => part > 0)) {
    return { widths: own.map(() => usualWidth), share: 1, isOpen: true }
  }
  if (own.some(Boolean) || !parts.every(part => part > 0)) {
    const widths = own.map(width => width ?? usualWidth)
    // The room in a section is another one than that between the margins.
    const hasAllRoom = section.left === 0 && section.right === 0
    return hasAllRoom && reachesMargins(look) ? { widths, share: 1 } : { widths }
  }
  const whole = parts.reduce((sum, part) => sum + part, 0)
  const width = readTwips(look.get('style:width'))
  if (width) return { widths: parts.map(part => Math.round((part / whole) * width)) }
  return { widths: parts, share: readShare(look.get('style:rel-width')) ?? 1 }
}

/**
 * Such a table is as wide as the room for it, whatever it was when the file was written. So is one of which scripts say
 * nothing.
 */
function reachesMargins(look: Properties): boolean {
  const hasMargin = ['left', 'right'].some(side => readTwips(look.get(`fo:margin-${side}`)))
  const usual = look.has('style:width') ? undefined : 'margins'
  return (look.get('table:align') ?? usual) === 'margins' && !hasMargin
}

interface RowSource {
  /** what cells have behind them, unless they say something else */
  readonly ground: string | undefined
  readonly widths: readonly number[]
  /** The cell around the table has the line at its left. */
  readonly partsCell: boolean
  /** the rows that stand on each page */
  readonly headings: ReadonlySet<XmlElement>
  /** by the column that they begin in */
  readonly spans: Map<number, Span>
  readonly styles: OdfStyles
  readonly writeContent: (cell: XmlElement) => readonly XmlElement[]
}

function makeRow(row: XmlElement, table: RowSource): XmlElement {
  const { spans, styles } = table
  const look = styles.propertiesOf('table-row', row.attributes['table:style-name'])
  const source = { ...table, ground: groundOf(look) ?? table.ground }
  const height = readTwips(look.get('style:row-height') ?? look.get('style:min-row-height'))
  const cells: XmlElement[] = []
  const all = elements(row).flatMap(repeated)
  let next = 0
  // Some programs leave out the cells that another one covers.
  const skipCovered = (count: number) => {
    for (let skipped = 0; skipped < count && all[next]?.name === coveredCell; skipped++) next++
  }
  for (let column = 0; next < all.length; ) {
    const cell = all[next++]!
    const span = spans.get(column)
    if (span && cell.name === coveredCell) {
      cells.push(makeCell(withStyle(cell, span.style), column, span.columns, 'continue', source))
      if (--span.rowsLeft === 0) spans.delete(column)
      column += span.columns
      skipCovered(span.columns - 1)
      continue
    }
    const { attributes } = cell
    const columns = Math.max(1, Number(attributes['table:number-columns-spanned']) || 1)
    const rows = Number(attributes['table:number-rows-spanned']) || 1
    const style = attributes['table:style-name']
    if (rows > 1) spans.set(column, { style, rowsLeft: rows - 1, columns })
    cells.push(makeCell(cell, column, columns, rows > 1 ? 'restart' : undefined, source))
    column += columns
    skipCovered(columns - 1)
  }
  return makeElement('w:tr', {}, [
    makeElement('w:trPr', {}, [
      height ? makeElement('w:trHeight', { 'w:val': height, 'w:hRule': 'atLeast' }) : undefined,
      look.get('fo:keep-together') === 'always' ? makeElement('w:cantSplit') : undefined,
      table.headings.has(row) ? makeElement('w:tblHeader') : undefined,
    ]),
    ...cells,
  ])
}

function withStyle(cell: XmlElement, style: string | undefined): XmlElement {
  if (!style || cell.attributes['table:style-name']) return cell
  return { ...cell, attributes: { ...cell.attributes, 'table:style-name': style } }
}

function makeCell(
  cell: XmlElement,
  column: number,
  columns: number,
  merge: 'restart' | 'continue' | undefined,
  { widths, styles, writeContent, ground, partsCell }: RowSource,
): XmlElement {
  const whole = lookOfCell(cell, styles)
  const look = partsCell && column === 0 ? withoutLeftLine(whole) : whole
  const width = widths.slice(column, column + columns).reduce((sum, one) => sum + one, 0)
  const content = writeContent(cell)
  return makeElement('w:tc', {}, [
    makeElement('w:tcPr', {}, [
      makeElement('w:tcW', { 'w:w': width, 'w:type': 'dxa' }),
      columns > 1 ? makeElement('w:gridSpan', { 'w:val': columns }) : undefined,
      merge ? makeElement('w:vMerge', { 'w:val': merge }) : undefined,
      ...makeLook(look),
      ground && !groundOf(look) ? makeGround(ground) : undefined,
    ]),
    ...(content.length > 0 ? content : [makeElement('w:p')]),
  ])
}

/** Whether a table is but the rows and columns that a cell is parted into. */
const partsCell = ({ attributes }: XmlElement) => attributes['table:is-sub-table'] === 'true'

/** One that is parted has no look of its own: the line at its left is that of its parts. */
function lookOfCell(cell: XmlElement, styles: OdfStyles): Properties {
  const [parts] = elements(cell)
  if (!parts || !partsCell(parts)) {
    return styles.propertiesOf('table-cell', cell.attributes['table:style-name'])
  }
  const first = listTableParts(parts, 'table:table-row').flatMap(row => elements(row))[0]
  const look = styles.propertiesOf('table-cell', first?.attributes['table:style-name'])
  const line = look.get('fo:border-left') ?? look.get('fo:border')
  return line === undefined ? noLook : new Map([['fo:border-left', line]])
}

const noLook: Properties = new Map()

const withoutLine = new WeakMap<Properties, Properties>()

function withoutLeftLine(look: Properties): Properties {
  const changed = withoutLine.get(look) ?? new Map([...look, ['fo:border-left', 'none']])
  withoutLine.set(look, changed)
  return changed
}

/** How lines run that aren't upright */
const directions: ReadonlyMap<string, string> = new Map([
  ['bt-lr', 'btLr'],
  ['tb-rl', 'tbRl'],
  ['tb-rl90', 'tbRl'],
])

/** A long table has thousands of cells that look alike. */
const written = new WeakMap<Properties, readonly XmlElement[]>()

export function makeLook(look: Properties): readonly XmlElement[] {
  let elements = written.get(look)
  if (!elements) {
    const ground = groundOf(look)
    const place = look.get('style:vertical-align')
    const mode = look.get('loext:writing-mode') ?? look.get('style:writing-mode')
    const direction = directions.get(mode ?? '')
    elements = [
      makeElement('w:tcBorders', {}, [...makeBorders(look), ...makeDiagonals(look)]),
      ...(ground ? [makeGround(ground)] : []),
      ...(place === 'middle' || place === 'bottom'
        ? [makeElement('w:vAlign', { 'w:val': place === 'middle' ? 'center' : place })]
        : []),
      ...(direction ? [makeElement('w:textDirection', { 'w:val': direction })] : []),
      makePadding(look),
    ]
    written.set(look, elements)
  }
  return elements
}

function makeDiagonals(look: Properties): XmlElement[] {
  const has = (name: string) => (look.get(`style:diagonal-${name}`) ?? 'none') !== 'none'
  const line = { 'w:val': 'single', 'w:sz': 4 }
  return [
    ...(has('tl-br') ? [makeElement('w:tl2br', line)] : []),
    ...(has('bl-tr') ? [makeElement('w:tr2bl', line)] : []),
  ]
}

export function groundOf(look: Properties): string | undefined {
  return readColor(look.get('fo:background-color'))
}

function makeGround(color: string): XmlElement {
  return makeElement('w:shd', { 'w:val': 'clear', 'w:fill': color })
}

function makePadding(look: Properties): XmlElement {
  const sides = ['top', 'left', 'bottom', 'right'].map(side => {
    const space = readTwips(look.get(`fo:padding-${side}`) ?? look.get('fo:padding'))
    return makeElement(`w:${side}`, { 'w:w': space ?? 0, 'w:type': 'dxa' })
  })
  return makeElement('w:tcMar', {}, sides)
}

/** Programs name the tables in shapes apart, as older ones expect none there. */
export function asTable(element: XmlElement): XmlElement {
  if (!element.name.startsWith('loext:table')) return element
  const children = element.children.map(child => (isElement(child) ? asTable(child) : child))
  return { ...element, name: element.name.replace('loext:', 'table:'), children }
}
