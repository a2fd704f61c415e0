/*
 * Checks when a table with a place of its own becomes a box over the text and when it stays an
 * ordinary table. `table` writes the XML from raw place attributes, and `boxesBeside` converts it
 * with a paragraph after it and picks the settings of the shapes in the first paragraph found. The
 * cases vary place, width, height, number of cells and lists around the limits in `tableAside`.
 * Sizes go in as twips and mostly come out as px, 15 twips to one px.
 */
import { expect, it } from 'vitest'
import type { DrawingJson } from '../../document-json.ts'
import { bodyOf, type OtherParts, p } from '../testing/convert-body.ts'

interface Look {
  readonly rows?: number
  /**
   * Twips of the only column: the usual 3000 are 200 px.
   */
  readonly width?: number
  readonly cell?: string
  readonly text?: string
}

/** Twips. Without any margins said, the text is 9360 wide and begins 1440 from the paper's edges. */
function table(place: string, { rows = 1, width = 3000, cell = '', text = p('a') }: Look = {}) {
  // A row is at least 600 twips high, 40 px, so `rows` sets the least height of the table: 40 rows
  // take 1600 px.
  const row = `<w:tr><w:trPr><w:trHeight w:val="600"/></w:trPr><w:tc><w:tcPr>${cell}</w:tcPr>${text}</w:tc></w:tr>`
  return `<w:tbl><w:tblPr><w:tblpPr ${place}/></w:tblPr><w:tblGrid><w:gridCol w:w="${width}"/></w:tblGrid>${row.repeat(rows)}</w:tbl>`
}

/** The drawings over the text that follows the table. */
const boxesBeside = (xml: string, others?: OtherParts) =>
  (bodyOf(xml + p('text'), others).find(({ type }) => type === 'paragraph')?.content ?? [])
    .filter(({ type }) => type === 'shape')
    .map(({ attrs }) => attrs!.config as DrawingJson)

const inText = 'w:vertAnchor="text" w:horzAnchor="margin"'
/**
 * 600 px of the 624 that the text has. The 24 px left over are too few for text beside the table.
 */
const wholeWidth = 9000

// Only the settings named in a case are compared. A `left` of 520 puts the table's right side at
// the paper's edge, 624 + 96 - 200, though `w:tblpX` asks for 600. Tables of the whole width still
// become boxes here, because they begin at least a line below their paragraph (360 / 15 = 24 px)
// or count from the page (6000 / 15 = 400 px).
it.each<[string, string, Look, object]>([
  ['beside the text', `${inText} w:tblpXSpec="right" w:tblpY="1"`, {}, { alignment: 'over' }],
  ['on the paper', 'w:horzAnchor="margin" w:tblpX="9000"', {}, { left: expect.closeTo(520, 0) }],
  [
    'on the paper, with text that is said to run from side to side',
    'w:horzAnchor="margin" w:tblpX="9000"',
    { cell: '<w:textDirection w:val="lrTb"/>' },
    { left: expect.closeTo(520, 0) },
  ],
  ['below the first lines', `${inText} w:tblpY="900"`, { width: wholeWidth }, { top: 60 }],
  ['below a single line', `${inText} w:tblpY="360"`, { width: wholeWidth }, { top: 24 }],
  [
    'with empty lines beside it, however little room is there',
    'w:vertAnchor="page" w:tblpY="6000"',
    { width: wholeWidth },
    { obstacle: { right: expect.closeTo(597, 0) } },
  ],
  [
    'at a place of the page',
    'w:vertAnchor="page" w:tblpY="6000"',
    { width: wholeWidth },
    { alignment: 'over-page', top: 400 },
  ],
  [
    'in the margin, turned and higher than half of the page',
    'w:vertAnchor="page" w:horzAnchor="page" w:tblpX="200" w:tblpY="600"',
    { width: 600, rows: 1, cell: '<w:textDirection w:val="btLr"/>' },
    { alignment: 'over-page', deg: 270 },
  ],
])('stands %s', (_case, place, look, config) => {
  // A turned text has the box itself below it.
  expect(boxesBeside(table(place, look)).at(-1)).toMatchObject(config)
})

it('is a box that cuts nothing off', () => {
  const [paragraph] = bodyOf(table(`${inText} w:tblpY="900"`) + p('text'))
  expect(paragraph!.content![0]!.content![0]!.attrs).toMatchObject({ isOpen: true })
})

it('stands on the page that the paragraph below it ends', () => {
  const pageBreak = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>'
  const [paragraph, end] = bodyOf(table('w:tblpY="6000"') + pageBreak + p('text'))
  expect(paragraph!.content).toMatchObject([{ type: 'shape' }])
  expect(end!.type).toBe('page_break')
})

it('stands on the page before a paragraph that begins the next one', () => {
  // The box gets a paragraph of its own before the break: within the one that holds the text, it
  // would land a page too late.
  const [above, end, below] = bodyOf(table('w:tblpY="6000"') + p('text', '<w:pageBreakBefore/>'))
  expect(above!.content).toMatchObject([{ type: 'shape' }])
  expect([end!.type, below!.content]).toMatchObject(['page_break', [{ type: 'text' }]])
})

it('leaves the drawings of the paragraph below where that would begin without it', () => {
  // 9525 EMU are one px, so the bar stands 1000 px below the start of its paragraph.
  const place = '<wp:positionV relativeFrom="paragraph"><wp:posOffset>9525000</wp:posOffset>'
  const bar = `<w:r><w:drawing><wp:anchor>${place}</wp:positionV><wp:extent cx="952500" cy="95250"/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:prstGeom prst="rect"/></wps:spPr></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
  // 20 rows of 40 px without room beside them stay in the text. Counted from below these 800 px,
  // the bar would stand too low, so it moves to a paragraph above the table and keeps its `top` of
  // 1000.
  const high = table(`${inText} w:tblpY="1"`, { width: wholeWidth, rows: 20 })
  const [above, ...others] = bodyOf(`${high}<w:p>${bar}<w:r><w:t>a</w:t></w:r></w:p>`)
  expect(above!.content).toMatchObject([{ type: 'shape', attrs: { config: { top: 1000 } } }])
  expect(others.map(({ type, content }) => [type, content!.length])).toEqual([
    ['table', 20],
    ['paragraph', 1],
  ])
})

it.each<[string, string, Look]>([
  ['takes the whole width', `${inText} w:tblpY="1"`, { width: wholeWidth }],
  ['may need another page', `${inText} w:tblpXSpec="right"`, { rows: 40 }],
])('stays in the text where it %s', (_case, place, look) => {
  expect(boxesBeside(table(place, look))).toEqual([])
  // No boxes alone could also mean that the table got lost.
  expect(bodyOf(table(place, look)).some(({ type }) => type === 'table')).toBe(true)
})

it('stands beside the text with many cells only where it leaves room for any', () => {
  const place = `${inText} w:tblpY="900"`
  const boxes = (width: number) => {
    const oneColumn = table(place, { rows: 8, width: width / 8 })
    // Repeats every cell and grid column 8 times, which makes 64 cells, just above `mostCells`. So
    // starting 60 px down is no longer enough, and only the narrower table, with 357 px beside it,
    // becomes a box.
    return boxesBeside(oneColumn.replace(/<w:(?:tc>.*?<\/w:tc|gridCol .*?\/)>/g, '$&'.repeat(8)))
  }
  expect([boxes(4000), boxes(wholeWidth)].map(({ length }) => length)).toEqual([1, 0])
})

it('is as high as its style has it when it may need another page', () => {
  const spaced = (px: number) => `<w:pPr><w:spacing w:after="${px * 15}"/></w:pPr>`
  const usual = `<w:docDefaults><w:pPrDefault>${spaced(40)}</w:pPrDefault></w:docDefaults>`
  const styles = `${usual}<w:style w:type="table" w:styleId="T">${spaced(0)}</w:style>`
  // 13 rows take at least 520 px, which still fits a box. The 40 px after each paragraph make them
  // too high, unless the style sets that space to 0.
  const unstyled = table(`${inText} w:tblpXSpec="right"`, { rows: 13 })
  const styled = unstyled.replace('<w:tblPr>', '$&<w:tblStyle w:val="T"/>')
  const boxes = [unstyled, styled].map(xml => boxesBeside(xml, { styles }).length)
  expect(boxes).toEqual([0, 1])
})

it('counts rows in content controls when it looks for one that may need another page', () => {
  const rows = table(`${inText} w:tblpXSpec="right"`, { rows: 40 })
  // `replace` changes only the first match, so one control holds all 40 rows. If they were missed,
  // the table would have no height and pass as a box.
  const controlled = rows
    .replace('<w:tr>', '<w:sdt><w:sdtContent><w:tr>')
    .replace('</w:tbl>', '</w:sdtContent></w:sdt></w:tbl>')
  expect(boxesBeside(controlled)).toEqual([])
})

it.each([
  ['bullet', 1],
  ['decimal', 0],
])('stands aside with lists unless their numbers go on in the text (%s)', (format, boxes) => {
  const numbering = `<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="${format}"/><w:lvlText w:val="%1"/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
  const text = p('a', '<w:numPr><w:numId w:val="1"/></w:numPr>')
  const place = `${inText} w:tblpXSpec="right" w:tblpY="1"`
  expect(boxesBeside(table(place, { text }), { numbering })).toHaveLength(boxes)
})

it('is as high as its lines with the bullets in them', () => {
  const look = '<w:rPr><w:rFonts w:ascii="Symbol"/></w:rPr>'
  const numbering = `<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="bullet"/><w:lvlText w:val="\uf0b7"/>${look}</w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
  const heightWith = (id: number) => {
    // An id of 0 means no list, which gives the height without bullets to compare with.
    const text = p('a', `<w:numPr><w:numId w:val="${id}"/></w:numPr>`).repeat(10)
    const place = `${inText} w:tblpXSpec="right" w:tblpY="1"`
    return Number(boxesBeside(table(place, { text }), { numbering })[0]!.height)
  }
  // Each makes its line 1 px higher.
  expect(heightWith(1) - heightWith(0)).toBeCloseTo(10, 0)
})
