/*
 * Converts small tables written as WordprocessingML and checks the nodes that come out: rows and
 * merged cells, column widths, borders, margins, row heights and the place on the page. The
 * helpers at the top build the XML, and tableOf and bodyOf run the conversion. In the result, a
 * table's content is its rows, a row's content its cells and a cell's content its blocks, which is
 * why so many tests go down by content![0]. Lengths go in as twips, 15 to a px, and are expected
 * back in px; the sizes of lines go in as eighths of a point, so 6 is 1 px.
 */
import { describe, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { bodyOf, lineHeightOf, marksOf, p, textOf } from '../testing/convert-body.ts'

/**
 * The properties come before the paragraph, inside w:tcPr, so a test can hand over spans, widths,
 * borders or margins as plain XML.
 */
const cell = (text: string, properties = '') =>
  `<w:tc><w:tcPr>${properties}</w:tcPr>${p(text)}</w:tc>`
const row = (cells: string, properties = '') =>
  `<w:tr><w:trPr>${properties}</w:trPr>${cells}</w:tr>`
/**
 * The paragraph's mark is hidden in both kinds of row. With a look, its text "a" is hidden as well
 * and nothing is left to see; without one, "b" still shows, and so the row has to stay.
 */
const hiddenRow = (look: string) =>
  row(`<w:tc>${p(look ? 'a' : 'b', '<w:rPr><w:vanish/></w:rPr>', look)}</w:tc>`, '<w:hidden/>')
/**
 * The widths are twips: grid(1500, 3000) stands for columns of 100 and 200 px.
 */
const grid = (...widths: number[]) =>
  `<w:tblGrid>${widths.map(width => `<w:gridCol w:w="${width}"/>`).join('')}</w:tblGrid>`

/**
 * Looks among the outermost blocks, since a table that opens the text has a paragraph before it.
 * If the table was turned into text or put into a box, this gives undefined, and the test fails at
 * its next step.
 */
function tableOf(inside: string, styles?: string): NodeJson {
  return bodyOf(`<w:tbl>${inside}</w:tbl>`, { styles }).find(({ type }) => type === 'table')!
}

/** In the text, or in a box beside it */
const hasTable = (body: string) => JSON.stringify(bodyOf(body)).includes('"type":"table"')

/** Each row's cells: their text, with rows x columns where they are merged. */
function cellsOf({ content }: NodeJson): string[] {
  // Slots that a merged cell covers are still nodes of their row, without text. A cell over two
  // columns followed by "b" therefore reads "a1x2 /  / b".
  return content!.map(({ content: cells }) =>
    cells!
      .map(node => {
        const { rowspan = 1, colspan = 1 } = node.attrs ?? {}
        const span = rowspan === 1 && colspan === 1 ? '' : `${rowspan}x${colspan}`
        // textOf ends a paragraph with "|". Given a string, replace takes away the first one
        // alone, so a cell with a second paragraph would still show a bar.
        return textOf(node.content!).replace('|', '') + span
      })
      .join(' / '),
  )
}

it('stand no deeper in each other than they have room, with all their text', () => {
  let inside = p('x')
  // Each round puts what there is so far into the first cell of a new table and a "y" into the
  // second, which makes nine tables around a single "x".
  for (let depth = 0; depth < 9; depth++) {
    const row = `<w:tr><w:tc>${inside}${p('')}</w:tc><w:tc>${p('y')}</w:tc></w:tr>`
    inside = `<w:tbl><w:tblPr><w:tblLayout w:type="fixed"/></w:tblPr>${row}</w:tbl>`
  }
  const blocks = JSON.stringify(bodyOf(inside))
  // Some of the nine tables have to be given up, but not their text: one "x" and nine times "y"
  // make the 10 that are counted next.
  expect(blocks.match(/"table"/g)!.length).toBeLessThan(8)
  expect(blocks.match(/"text":"[xy]"/g)).toHaveLength(10)
})

it('stand in each other as long as a browser lays them out in no time, with all their text', () => {
  // Hides the helper of the same name: this one returns XML with the same content in each cell,
  // and converts nothing.
  const tableOf = (rows: number, columns: number, inside: string) =>
    `<w:tbl>${`<w:tr>${`<w:tc>${inside}${p('')}</w:tc>`.repeat(columns)}</w:tr>`.repeat(rows)}</w:tbl>`
  // 25 rows of 50 cells are 1,250 cells. The outermost table has three cells, so this one is there
  // three times, with 3,750 cells in all.
  const innermost = tableOf(25, 50, p('x'))
  const blocks = JSON.stringify(bodyOf(tableOf(1, 3, tableOf(1, 1, tableOf(1, 1, innermost)))))
  // 2 of the 3 innermost ones
  expect(blocks.match(/"type":"table"/g)).toHaveLength(1 + 3 + 3 + 2)
  // The third of the innermost tables is no table any more, yet its 1,250 texts are counted here
  // like those of the other two.
  expect(blocks.match(/"text":"x"/g)).toHaveLength(3 * 1250)
})

it('have no more columns than a page has room for, or else stand there as text', () => {
  const convert = (columns: number) => {
    // Bookmarks stand between the cells, and the last row is wrapped in a content control. Neither
    // may hide what is beside or inside it, and neither may count as a column.
    const marked = `<w:bookmarkStart w:id="1" w:name="a"/><w:bookmarkEnd w:id="1"/>${cell('a')}`
    const control = `<w:sdt><w:sdtContent>${row(cell('b'))}</w:sdtContent></w:sdt>`
    return bodyOf(`<w:tbl>${row(marked.repeat(columns))}${control}</w:tbl>`)
  }
  // 63 columns still make a table. With 200, the cells become plain text: 200 times "a" and the
  // "b" from the content control are the 201 below.
  expect(convert(63).map(({ type }) => type)).toContain('table')
  const blocks = convert(200)
  expect(blocks.map(({ type }) => type)).not.toContain('table')
  expect(JSON.stringify(blocks).match(/"text":"[ab]"/g)).toHaveLength(201)
})

it('leave text as much room as the space between their cells does', () => {
  // 30 twips are 2 px. They come back as room at the four sides of the text in the cell.
  const spacing = '<w:tblPr><w:tblCellSpacing w:w="30" w:type="dxa"/></w:tblPr>'
  const [text] = tableOf(spacing + row(cell('a'))).content![0]!.content![0]!.content!
  const { paddingTop, paddingBottom, indentLeft, indentRight } = text!.attrs!
  expect([paddingTop, paddingBottom, indentLeft, indentRight]).toEqual([2, 2, 2, 2])
})

it('are as high as in the file, however many rows they have, with the px above a first one', () => {
  const heightsOf = (blocks: NodeJson[]) =>
    blocks.at(-1)!.content!.map(({ attrs }) => Number(attrs!.height))
  // 400 twips are 26.67 px, but rows have whole px. Rounded alike, 30 rows would be 780 or 810 px
  // high; a mix of 26 and 27 gives the exact 800.
  const table = `<w:tbl>${row(cell('a'), '<w:trHeight w:val="400"/>').repeat(30)}</w:tbl>`
  const heights = heightsOf(bodyOf(p('a') + table))
  expect(new Set(heights)).toEqual(new Set([26, 27]))
  expect(heights.reduce((sum, height) => sum + height, 0)).toBe(800)
  // 16838 twips are 1122.5 px, the height of an A4 page. This table opens the text, so a px goes
  // to what stands above it, and 1121 whole ones are left for the row.
  const page = row(cell('a'), '<w:trHeight w:val="16838"/>')
  expect(heightsOf(bodyOf(`<w:tbl>${page}</w:tbl>`))).toEqual([1121])
})

it('have double lines where their cells stand a little apart, with a line each', () => {
  // Converts a single cell in a table with the given space between cells and lines at the given
  // sides, and returns the width and style of the line below that cell.
  const bottomOf = (spacing: number, sides: string[], own = '') => {
    const look = sides.map(side => `<w:${side} w:val="outset" w:sz="6"/>`).join('')
    const line = `<w:tblBorders>${look}</w:tblBorders>`
    const apart = `<w:tblPr><w:tblCellSpacing w:w="${spacing}" w:type="dxa"/>${line}</w:tblPr>`
    const { attrs } = tableOf(apart + row(cell('a', own))).content![0]!.content![0]!
    return [attrs?.borderBottomWidth, attrs?.borderBottomStyle]
  }
  // A space of 15 twips is 1 px, and the line of the cell and that of the table are drawn as one
  // double line. At 60 twips, or 4 px, they are too far apart for that, and without insideH there
  // is no second line to join.
  expect(bottomOf(15, ['bottom', 'insideH'])).toEqual([4, 'double'])
  expect(bottomOf(60, ['bottom', 'insideH'])).toEqual([1, undefined])
  expect(bottomOf(15, ['bottom'])).toEqual([1, undefined])
  // A cell that refuses the line above it gets the same line below it as one that says nothing.
  const noLine = '<w:tcBorders><w:top w:val="nil"/></w:tcBorders>'
  expect(bottomOf(15, ['bottom'], noLine)).toEqual([1, undefined])
})

describe('cells', () => {
  // The last entry has one string for each row that should be left, so a row that goes is simply
  // missing there. In "a2x2 /  / b", the empty part is the slot that "a" covers. A span of
  // 1,000,000,000 is cut to 128, which leaves 127 covered slots beside the cell.
  const cases: readonly (readonly [fact: string, inside: string, cells: string[]])[] = [
    [
      'merge in both directions over slots that stay',
      grid(1500, 1500, 1500) +
        row(cell('a', '<w:gridSpan w:val="2"/><w:vMerge w:val="restart"/>') + cell('b')) +
        row(cell('', '<w:gridSpan w:val="2"/><w:vMerge/>') + cell('c')) +
        row(cell('d') + cell('e') + cell('f')),
      ['a2x2 /  / b', ' /  / c', 'd / e / f'],
    ],
    [
      'leave room before and after a short row',
      grid(1500, 1500, 1500) +
        row(cell('a') + cell('b') + cell('c')) +
        row(cell('d'), '<w:gridBefore w:val="1"/><w:gridAfter w:val="1"/>'),
      ['a / b / c', ' / d / '],
    ],
    [
      'span no more than a table can have',
      row(cell('a', '<w:gridSpan w:val="1000000000"/>')),
      [`a1x128${' / '.repeat(127)}`],
    ],
    [
      'run from right to left where told',
      `<w:tblPr><w:bidiVisual/></w:tblPr>${grid(1500, 1500, 1500)}` +
        row(cell('a') + cell('b', '<w:gridSpan w:val="2"/>')) +
        row(cell('c') + cell('d') + cell('e')),
      ['b1x2 /  / a', 'e / d / c'],
    ],
    [
      'cover those that older files keep beside them',
      grid(1500, 1500, 1500) +
        row(cell('a', '<w:hMerge w:val="restart"/>') + cell('', '<w:hMerge/>') + cell('b')) +
        row(cell('c') + cell('d') + cell('e')),
      ['a1x2 /  / b', 'c / d / e'],
    ],
    ['go with a deleted row', row(cell('a')) + row(cell('b'), '<w:del/>'), ['a']],
    [
      'go with a row that is hidden with all its text',
      ['<w:vanish/>', ''].map(look => hiddenRow(look)).join('') + row(cell('c')),
      ['b', 'c'],
    ],
    ['are gone where they are deleted', row(cell('a') + cell('b', '<w:cellDel/>')), ['a']],
  ]
  it.each(cases)('%s', (_fact, inside, cells) => {
    expect(cellsOf(tableOf(inside))).toEqual(cells)
  })

  // The paragraph is put in before the table. Other tests count on it when they look for a nested
  // table at index 1 of its cell.
  it('begin with a paragraph even when they hold a table first', () => {
    const inner = `<w:tbl>${row(cell('in'))}</w:tbl>`
    const table = tableOf(row(`<w:tc>${inner}${p('after')}</w:tc>`))
    const kinds = table.content?.[0]?.content?.[0]?.content?.map(({ type }) => type)
    expect(kinds).toEqual(['paragraph', 'table', 'paragraph'])
  })
})

describe('widths', () => {
  // The widths that the table itself has for its columns, rounded, as shares of a width needn't be
  // whole px.
  const widths = (inside: string) =>
    (tableOf(inside).attrs!.colgroup as { width: number }[]).map(({ width }) => Math.round(width))

  it('are those of the grid, or of the cells without one', () => {
    // Widths in twips: 1500 and 3000 become 100 and 200 px. The cells say none here, so the grid
    // alone decides.
    expect(widths(grid(1500, 3000) + row(cell('a') + cell('b')))).toEqual([100, 200])
    const wide = '<w:tcW w:w="3000" w:type="dxa"/>'
    // Without a grid, the cells decide. A width may also carry its own unit: 1in is 96 px.
    expect(widths(row(cell('a', wide) + cell('b', '<w:tcW w:w="1in"/>')))).toEqual([200, 96])
  })

  it('may be a share of the text', () => {
    // In w:tblW, pct counts fiftieths of a percent, so 2500 is one half.
    const half = '<w:tblPr><w:tblW w:w="2500" w:type="pct"/></w:tblPr>'
    // The text of a letter page with margins of an inch is 624 px wide.
    expect(widths(half + grid(100, 100) + row(cell('a') + cell('b')))).toEqual([156, 156])
    // Half of the text is 312 px. The grid says no more than how to share them: 9000 to 3000 is
    // three to one, which gives 234 and 78.
    expect(widths(half + grid(9000, 3000) + row(cell('a') + cell('b')))).toEqual([234, 78])
  })

  it('keep theirs where a table in a cell takes a part of that, whatever its own grid counts in', () => {
    const share =
      '<w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblLayout w:type="fixed"/></w:tblPr>'
    // The inner grid of twice 32,767 twips would be over 4,000 px wide. As the table asks for 5000
    // fiftieths of a percent, the whole width of its cell, these numbers mustn't push the outer
    // column beyond its 300 px.
    const inner = `<w:tc><w:tbl>${share}${grid(32_767, 32_767)}${row(cell('a') + cell('b'))}</w:tbl>${p('')}</w:tc>`
    expect(widths(grid(3000, 4500) + row(cell('a') + inner))).toEqual([200, 300])
  })

  // A row whose cells each say a width: a number stands for twips, while a string such as '25%'
  // brings its own unit.
  const sized = (...each: (number | string)[]) =>
    row(each.map(w => cell('a', `<w:tcW w:w="${w}" w:type="dxa"/>`)).join(''))
  const title = row(cell('t', '<w:gridSpan w:val="2"/><w:tcW w:w="4500" w:type="dxa"/>'))
  const fixed = '<w:tblPr><w:tblLayout w:type="fixed"/></w:tblPr>'
  const wide = '<w:tblPr><w:tblW w:w="9000" w:type="dxa"/></w:tblPr>'
  // The cells win over a grid that says nothing: 1500 and 3000 against twice 2250 give 100 and 200
  // px. Where they ask for 200 px each and the grid has 100, the grid wins. 25% and 75% of 624 px
  // are 156 and 468. In a table of 9000 twips, or 600 px, columns of 100 and 200 px grow to 200
  // and 400.
  it.each<[fact: string, inside: string, widths: number[]]>([
    ['differ and the grid says nothing', grid(2250, 2250) + sized(1500, 3000), [100, 200]],
    ['differ and are fixed', fixed + grid(2250, 2250) + sized(1500, 3000), [100, 200]],
    ['have a grid too narrow for a letter', fixed + grid(100, 100) + sized(1500, 3000), [100, 200]],
    ['make up a single column', grid(9000) + sized(1500), [100]],
    ['stand below a merged title', grid(100, 100) + title + sized(1500, 3000), [100, 200]],
    ['have more room than the table', grid(1500, 1500) + sized(3000, 3000), [100, 100]],
    ['are shares', grid(100, 100) + sized('25%', '75%'), [156, 468]],
    ['take up less than the table', wide + grid(1500, 3000) + sized(1500, 3000), [200, 400]],
  ])('come from the cells or the grid, where the cells %s', (_fact, inside, expected) => {
    expect(widths(inside)).toEqual(expected)
  })

  it('tell the columns that cells reach over where nothing else does', () => {
    // The cells end at 9000, at 3000, 6000 and 9000, and at 4500 and 9010 twips. 9010 counts as
    // the same edge as 9000, so there are four edges and four columns, though the grid names
    // three. The first cell spans all four, and the middle one of the second row spans two.
    const rows = [sized(9000), sized(3000, 3000, 3000), sized(4500, 4510)].join('')
    const table = tableOf(grid(3000, 3000, 3000) + rows)
    expect(cellsOf(table)).toEqual(['a1x4 /  /  / ', 'a / a1x2 /  / a', 'a1x2 /  / a1x2 / '])
    // One that ends before the others is no title.
    expect(cellsOf(tableOf(sized(6000) + sized(3000, 6000)))).toEqual(['a / ', 'a / a'])
    // Both rows end at 6000 twips here, so the first cell does span the two columns below it, of
    // 100 and 300 px. The row without cells before them changes nothing.
    expect(widths(row('') + sized(6000) + sized(1500, 4500))).toEqual([100, 300])
  })

  // Five times the same sentence, far longer than "1.1" and "2" beside it, so widths that follow
  // the texts differ clearly from equal ones.
  const long = 'The text of one column is much longer than that of the others. '.repeat(5)
  const texts = row(cell('1.1') + cell(long) + cell('2'))
  const twips = '<w:tcW w:w="3000" w:type="dxa"/>'
  it.each<[fact: string, inside: string]>([
    ['nor cells say them', texts],
    ['all are equal', grid(2640, 2640, 2640) + texts],
    ['has room for a letter', grid(10, 20, 70) + texts],
    ['the table has none', `<w:tblPr><w:tblW w:w="0" w:type="pct"/></w:tblPr>${texts}`],
  ])('depend on what the columns say where neither grid %s', (_fact, inside) => {
    const [first, second, third] = widths(inside)
    // With a precision of -1, toBeCloseTo allows a difference of less than 5 px, so the columns
    // fill the 624 px of the text but for a little rounding.
    expect(first! + second! + third!).toBeCloseTo(624, -1)
    expect(second).toBeGreaterThan(550)
    // "1.1" needs more room than "2", so the narrow columns have to differ as well.
    expect(first).toBeGreaterThan(third!)
  })

  it('have room for words whatever a script says of their table', () => {
    // 100 twips are less than 7 px, and 50 for a column are about 3. Both words need far more, but
    // the table mustn't grow to the width of the whole text for that, hence the limit of 150 px.
    const narrow = '<w:tblPr><w:tblW w:w="100" w:type="dxa"/></w:tblPr>'
    const [first, second] = widths(narrow + grid(50, 50) + row(cell('wonderful') + cell('day')))
    expect([first! > 55, second! > 20, first! + second! < 150]).toEqual([true, true, true])
  })

  it('leave amounts whole, whose digits belong together', () => {
    // The spaces within the amount are no-break ones, so it counts as a single word. The other
    // cell has 45 sentences that press for room, and still may not squeeze it.
    const [amount] = widths(row(cell('12\u00a0345\u00a0678\u00a0€') + cell(long.repeat(9))))
    expect(amount).toBeGreaterThan(80)
  })

  it('leave words whole in a grid that no office program has laid out', () => {
    const words = cell('wonderful') + cell('day')
    // The grid gives "wonderful" 40 px, which is too few. Its column grows at the cost of the
    // other one: the sum stays at the 400 px of the grid.
    const [first, second] = widths(grid(600, 5400) + row(words))
    expect(first).toBeGreaterThan(55)
    expect(first! + second!).toBeCloseTo(400, 0)
    // Here the cells repeat the widths of the grid, so isLaidOut holds. The table isn't narrowed
    // either, so keepTexts leaves out keepWords and the column keeps its 40 px.
    expect(widths(grid(600, 5400) + sized(600, 5400))[0]).toBe(40)
    // 150 twips are 10 px, which a column needs at both sides of its word, so it becomes 20 px
    // wider than without the space.
    const apart = '<w:tblPr><w:tblCellSpacing w:w="150"/></w:tblPr>'
    expect(widths(apart + grid(600, 5400) + row(words))[0]).toBeCloseTo(first! + 2 * 10, 0)
  })

  // The counterpart of the cases above: a grid counts if its columns differ, even by 15 twips, if
  // the cells say the same widths, or if the table is fixed. The long text then gets its 200 px
  // and no more.
  it.each<[fact: string, inside: string]>([
    ['differ', grid(3000, 3015, 2970) + texts],
    ['the cells repeat', grid(3000, 3000, 3000) + row(cell('1', twips) + cell(long, twips))],
    ['are fixed', `<w:tblPr><w:tblLayout w:type="fixed"/></w:tblPr>${grid(3000, 3000)}${texts}`],
  ])('are meant when they %s', (_fact, inside) => {
    expect(widths(inside)[1]).toBeCloseTo(200, -1)
  })
})

it('leaves a margin around the text of cells', () => {
  // 75, 240 and 150 twips are 5, 16 and 10 px. The top margin goes to the first paragraph and the
  // bottom one to the last, while the left one holds for both: 16 less the engine's own 6 leaves
  // 10.
  const margins = '<w:top w:w="75"/><w:left w:w="240"/><w:bottom w:w="150"/>'
  const own = `<w:tcMar>${margins}</w:tcMar>`
  const [first, last] = tableOf(row(`<w:tc><w:tcPr>${own}</w:tcPr>${p('a')}${p('b')}</w:tc>`))
    .content![0]!.content![0]!.content!
  // The engine keeps 6 px free at the sides by itself.
  expect(first?.attrs).toMatchObject({ paddingTop: 5, indentLeft: 10, indentFirst: 10 })
  expect(last?.attrs).toMatchObject({ paddingBottom: 10, indentLeft: 10 })
})

it('leaves the margin that the style of the table has for its cells', () => {
  // The style has 150 twips for the whole table and 300 for its first row, and the last cell has
  // 75 of its own. The closer one counts, which makes 20, 10 and 5 px.
  const margins = (top: number) => `<w:tcPr><w:tcMar><w:top w:w="${top}"/></w:tcMar></w:tcPr>`
  const heading = `<w:tblStylePr w:type="firstRow">${margins(300)}</w:tblStylePr>`
  const styles = `<w:style w:type="table" w:styleId="T">${margins(150)}${heading}</w:style>`
  const look = '<w:tblPr><w:tblStyle w:val="T"/><w:tblLook w:firstRow="1"/></w:tblPr>'
  const own = cell('c', '<w:tcMar><w:top w:w="75"/></w:tcMar>')
  const { content } = tableOf(look + row(cell('a')) + row(cell('b')) + row(own), styles)
  const cells = content!.flatMap(each => each.content!)
  expect(cells.map(({ attrs }) => attrs!.marginTop)).toEqual([20, 10, 5])
})

it('begins the text of a whole row below the widest margin above any of it', () => {
  const own = cell('a', '<w:tcMar><w:top w:w="300"/></w:tcMar>')
  const ofRow = '<w:tblPrEx><w:tblCellMar><w:top w:w="150"/></w:tblCellMar></w:tblPrEx>'
  // In the replacement, $& stands for the matched tag itself, so the exceptions of the row land
  // right behind it, before its other properties.
  const last = row(cell('e') + cell('f')).replace('<w:tr>', `$&${ofRow}`)
  // In the first row, one cell asks for 300 twips and both get 20 px, so that their texts begin at
  // one height. The second row says nothing, and the last has 150 twips, or 10 px, for its cells.
  const { content } = tableOf(row(own + cell('b')) + row(cell('c') + cell('d')) + last)
  const tops = content!.map(({ content: cells }) => cells!.map(({ attrs }) => attrs!.marginTop))
  expect(tops).toEqual([
    [20, 20],
    [undefined, undefined],
    [10, 10],
  ])
})

it('has an empty row without the signs at the ends of its cells as low as it says', () => {
  // 60 twips are 4 px, much less than a line of text. The row can be that low because both cells
  // have w:hideMark.
  const line = row(cell('', '<w:hideMark/>').repeat(2), '<w:trHeight w:val="60"/>')
  const heightOf = (xml: string) =>
    blocksHeight([tableOf(xml)], 600, { font: { family: 'Arial', size: 10 } })
  expect(heightOf(line)).toBeLessThan(8)
  // Given a string, replace removes the first w:hideMark alone. One cell that keeps its mark is
  // enough to make the row as high as a line.
  expect(heightOf(line.replace('<w:hideMark/>', ''))).toBeGreaterThan(12)
})

it('has rows as low as a line of colour', () => {
  // An exact line of 20 twips is 1.33 px, and the font of half a point wouldn't need more. Any
  // lower limit for the height of a line would show here.
  const low = '<w:spacing w:line="20" w:lineRule="exact"/><w:rPr><w:sz w:val="1"/></w:rPr>'
  const [line] = tableOf(row(`<w:tc><w:p><w:pPr>${low}</w:pPr></w:p></w:tc>`)).content![0]!
    .content![0]!.content!
  expect(lineHeightOf(line)).toBeCloseTo(20 / 15, 2)
})

it.each([
  ['', 'down'],
  ['<w:tblPr><w:bidiVisual/></w:tblPr>', 'up'],
])('draws a line through a cell (%s)', (properties, diagonals) => {
  // The line from the top left to the bottom right goes down. Where the table runs from right to
  // left, the cell is mirrored and the same line goes up. The other diagonal is nil and mustn't be
  // drawn.
  const own = '<w:tcBorders><w:tl2br w:val="single"/><w:tr2bl w:val="nil"/></w:tcBorders>'
  const table = tableOf(properties + row(cell('a', own)))
  expect(table.content![0]!.content![0]!.attrs).toMatchObject({ diagonals })
})

it('leaves the same margin around a table in a cell, and around what nobody sees', () => {
  const own = '<w:tcMar><w:top w:w="75"/><w:bottom w:w="150"/></w:tcMar>'
  const inner = `<w:tbl>${row(cell('a'))}</w:tbl>`
  const hidden = '<w:p><w:pPr><w:rPr><w:vanish/></w:rPr></w:pPr></w:p>'
  // The cell begins with a table and ends with a hidden paragraph. The top margin therefore goes
  // to the paragraph put in before the table, and the bottom one to "b", the last that anyone
  // sees.
  const content = inner + p('b') + hidden
  const blocks = tableOf(row(`<w:tc><w:tcPr>${own}</w:tcPr>${content}</w:tc>`)).content![0]!
    .content![0]!.content!
  expect(blocks.map(({ type }) => type)).toEqual(['paragraph', 'table', 'paragraph'])
  // The first one is 1 px high by itself.
  expect(blocks[0]!.attrs).toMatchObject({ paddingTop: 4 })
  expect(blocks[2]!.attrs).toMatchObject({ paddingBottom: 10 })
})

it('leaves a word all the room that narrow margins give it', () => {
  const own = '<w:tcMar><w:left w:w="75"/><w:right w:w="75"/></w:tcMar>'
  const [paragraph] = tableOf(row(`<w:tc><w:tcPr>${own}</w:tcPr>${p('a')}</w:tc>`)).content![0]!
    .content![0]!.content!
  // 5 px instead of 6, and half of the line around the cell.
  expect(paragraph?.attrs).toMatchObject({ indentLeft: -1.5, indentRight: -1.5 })
})

// Without a margin, each side would have 0 less the engine's 6 px and half of the line, or -6.5.
// The side where the text stands gets 1.5 px more, and the other one 1.5 less. The sum stays at
// -13, so lines break as before.
it.each([
  ['left', [-5, -8]],
  ['center', [-6.5, -6.5]],
  ['right', [-8, -5]],
])('keeps text that stands at the %s off a line without a margin', (align, indents) => {
  const none = '<w:tcMar><w:left w:w="0"/><w:right w:w="0"/></w:tcMar>'
  const lines = '<w:tcBorders><w:left w:val="single"/><w:right w:val="single"/></w:tcBorders>'
  const text = p('a', `<w:jc w:val="${align}"/>`)
  const [paragraph] = tableOf(row(`<w:tc><w:tcPr>${lines}${none}</w:tcPr>${text}</w:tc>`))
    .content![0]!.content![0]!.content!
  expect([paragraph?.attrs?.indentLeft, paragraph?.attrs?.indentRight]).toEqual(indents)
})

describe('borders', () => {
  const line = (side: string, size: number) =>
    `<w:${side} w:val="single" w:sz="${size}" w:color="FF0000"/>`
  // The order of the results is left, top, right, bottom.
  const widthsOf = (node: NodeJson | undefined) =>
    (['Left', 'Top', 'Right', 'Bottom'] as const).map(side => node?.attrs?.[`border${side}Width`])

  it('come from the table’s edges and inner lines, and from the cell before both', () => {
    // Sizes in eighths of a point: 12 is 2 px, 24 is 4 px and 6 is 1 px.
    const borders = `<w:tblPr><w:tblBorders>${line('top', 12)}${line('left', 12)}${line('insideV', 6)}</w:tblBorders></w:tblPr>`
    const own = `<w:tcBorders>${line('right', 24)}<w:bottom w:val="nil"/></w:tcBorders>`
    const [first, second] = tableOf(borders + row(cell('a', own) + cell('b'))).content![0]!.content!
    // The cell's own 24 beats the inner line of 6 at its right, and its nil leaves the bottom
    // without a line. Left and top come from the edges of the table.
    expect(widthsOf(first)).toEqual([2, 2, 4, 0])
    // The neighbour says nothing of its left side.
    expect(widthsOf(second)).toEqual([4, 2, 0, 0])
  })

  it('are the darker ones where two cells ask for equally wide lines', () => {
    const own = (side: string, color: string) =>
      `<w:tcBorders><w:${side} w:val="single" w:sz="6" w:color="${color}"/></w:tcBorders>`
    // White and dark blue meet at the same edge with the same width. Both cells have to get the
    // winner, or what is seen would depend on which of them is drawn last.
    const cells = cell('a', own('right', 'FFFFFF')) + cell('b', own('left', '000080'))
    const [first, second] = tableOf(row(cells)).content![0]!.content!
    expect([first!.attrs?.borderRightColor, second!.attrs?.borderLeftColor]).toEqual([
      '#000080',
      '#000080',
    ])
  })

  it.each([
    ['double', [3, 'double']],
    ['thinThickSmallGap', [4, undefined]],
    ['thickThinLargeGap', [6, 'double']],
  ])('of the kind %s are drawn as the nearest one', (kind, look) => {
    // The double line is given as 6, a px for each of its parts: two lines and the gap make 3. The
    // others are given as 24, which is 4 px by itself.
    const size = kind === 'double' ? 6 : 24
    const own = `<w:tcBorders><w:top w:val="${kind}" w:sz="${size}"/></w:tcBorders>`
    const { attrs } = tableOf(row(cell('a', own))).content![0]!.content![0]!
    expect([attrs?.borderTopWidth, attrs?.borderTopStyle]).toEqual(look)
  })
})

it('draws the line between rows whose cells begin in different columns as one', () => {
  const borders =
    '<w:tblPr><w:tblBorders><w:insideH w:val="single" w:sz="6"/></w:tblBorders></w:tblPr>'
  const open = '<w:tcBorders><w:top w:val="nil"/></w:tcBorders>'
  const thick = '<w:tcBorders><w:top w:val="single" w:sz="24"/></w:tcBorders>'
  const wide = '<w:gridSpan w:val="2"/>'
  // The row above has two cells over two columns each, the one below has cells over one, two and
  // one. The middle cell "d" so lies under both "a" and "b". Slots without a width are left out of
  // the result.
  const bottomsOver = (below: string) =>
    tableOf(
      borders +
        row(cell('a', wide) + cell('b', wide)) +
        row(cell('c', below) + cell('d', wide + below) + cell('e', below)),
    ).content![0]!.content!.flatMap(({ attrs }) => attrs?.borderBottomWidth ?? [])
  // Where the cells below refuse their top line, the inner line of the table stays at 1 px. Where
  // they ask for 24, it is 4 px below both upper cells, without a step in the middle.
  expect(bottomsOver(open)).toEqual([1, 1])
  expect(bottomsOver(thick)).toEqual([4, 4])
})

it('leaves free columns without a line of text of their own', () => {
  // The first column of this row holds no cell of its own, but the result still has a node in it.
  // Its line has to be so low that it can't make the row higher.
  const short = row(cell('a'), '<w:gridBefore w:val="1"/>')
  const roomIn = (inside: string) =>
    tableOf(inside).content!.at(-1)!.content![0]!.content![0]!.attrs
  expect(roomIn(short)).toMatchObject({ lineHeight: 0.05, paddingTop: 0 })
  // Unless all that reaches into the row is a cell from above.
  const merge = (kind: string) => cell('', `<w:vMerge w:val="${kind}"/>`)
  const gap = '<w:gridBefore w:val="1"/>'
  // In the second row, the only cell continues the one above, so nothing else gives that row a
  // height. The free slot then has to keep room for a line.
  const below = row(merge('restart'), gap) + row(merge('continue'), gap)
  expect(roomIn(below)?.paddingTop).toBeGreaterThan(10)
})

describe('text that runs up or down its cell', () => {
  // Returns the box that holds the turned text: the first node in the first paragraph of the first
  // cell. The column is 600 twips, or 40 px wide.
  const turned = (text: string, direction: string, height = '') => {
    const properties = `<w:tcW w:w="600"/><w:textDirection w:val="${direction}"/>`
    const [held] = tableOf(grid(600) + row(cell(text, properties), height)).content!
    return held!.content![0]!.content![0]!.content![0]!
  }
  it.each([
    ['btLr', 270],
    ['tbRl', 90],
  ])('stands in a box (%s)', (direction, deg) => {
    // 1500 twips are 100 px, which become the width of the box, as that is measured before it is
    // turned. The letters run along the height of the row.
    const exact = '<w:trHeight w:val="1500" w:hRule="exact"/>'
    const box = turned('Wednesday', direction, exact)
    // The column is 40 px wide, with 6 px at both sides.
    expect(box.attrs?.config).toMatchObject({ deg, width: 100, height: 28 })
    expect(textOf([box])).toBe('Wednesday|')
  })

  it.each([
    ['btLr', 'bottom', 'middle', 'top'],
    ['tbRlV', 'top', 'middle', 'bottom'],
  ])('stands where its lines do in a cell that others make higher (%s)', (direction, ...places) => {
    // Text that runs up begins at the bottom, so what is aligned left stands there and what is
    // aligned right at the top. For text that runs down, it is the other way round.
    const found = ['left', 'center', 'right'].map(align => {
      const text = `<w:p><w:pPr><w:jc w:val="${align}"/></w:pPr><w:r><w:t>A</w:t></w:r></w:p>`
      const properties = `<w:tcPr><w:textDirection w:val="${direction}"/></w:tcPr>`
      const [held] = tableOf(grid(600) + row(`<w:tc>${properties}${text}</w:tc>`)).content!
      return held!.content![0]!.attrs?.verticalAlign
    })
    expect(found).toEqual(places)
  })

  it('makes its row as high as its longest line where nothing else does', () => {
    // Returns how long the box is along its text, for a column of this width and a row that may
    // say its height.
    const lengthIn = (width: number, height = '') => {
      const properties = '<w:textDirection w:val="btLr"/>'
      const [held] = tableOf(grid(width) + row(cell('Wednesday', properties), height)).content!
      const { config } = held!.content![0]!.content![0]!.content![0]!.attrs!
      return (config as { width: number }).width
    }
    expect(lengthIn(600)).toBeGreaterThan(50)
    // Its letters would have room below each other.
    expect(lengthIn(3000)).toBe(lengthIn(600))
    // 300 twips are 20 px, but without a rule they are the least height and not an exact one. The
    // row grows, and the word isn't cut.
    expect(lengthIn(3000, '<w:trHeight w:val="300"/>')).toBe(lengthIn(600))
  })

  it.each(['tbRl', 'tbRlV'])(
    'runs down in columns where East Asian letters stand upright (%s)',
    direction => {
      const exact = '<w:trHeight w:val="1500" w:hRule="exact"/>'
      const { config } = turned('星期三', direction, exact).attrs as { config: { file_id: string } }
      // Width and height are the other way round than in a turned box: 28 px are left of the
      // column, and the row is 100 px high. The letters stand upright, so there is no angle.
      expect(config).toMatchObject({ width: 28, height: 100 })
      expect(config).not.toHaveProperty('deg')
      expect(config.file_id).toMatch(/writing-mode:vertical-rl.*font-size:10pt.*星期三/)
      const marks = '<w:highlight w:val="yellow"/><w:vertAlign w:val="superscript"/>'
      // The text closes its own run and opens a second one with marks, which the helper then ends.
      // So a single paragraph has a plain letter and one with a highlight, raised above the line.
      const note = turned(`三</w:t></w:r><w:r><w:rPr>${marks}</w:rPr><w:t>注`, 'tbRl', exact)
      const { file_id: picture } = note.attrs!.config as { file_id: string }
      // [^注] can't run past the marked letter, so both looks have to stand before it in the
      // picture.
      expect(picture).toMatch(/background-color:#ffff00;[^注]*vertical-align:super[^注]*注/)
      // Elsewhere they turn with the others.
      expect(turned('星期三', 'btLr', exact).attrs?.config).toMatchObject({ deg: 270 })
    },
  )
})

it('shows the parts of a table style that the table asks for', () => {
  // One conditional part of a table style, with a fill to tell it by and, if wanted, formats for
  // its text.
  const part = (type: string, fill: string, run = '') =>
    `<w:tblStylePr w:type="${type}"><w:rPr>${run}</w:rPr><w:tcPr><w:shd w:val="clear" w:fill="${fill}"/></w:tcPr></w:tblStylePr>`
  const styles = `<w:style w:type="table" w:styleId="T">${part('firstRow', '111111', '<w:b/>')}${part('band1Horz', '222222')}${part('firstCol', '333333')}</w:style>`
  // Asks for the first row and for bands of rows, but neither for bands of columns nor for the
  // first column. The fill 333333 must therefore not appear.
  const look = '<w:tblLook w:firstRow="1" w:noHBand="0" w:noVBand="1" w:firstColumn="0"/>'
  const rows = ['a', 'b', 'c', 'd'].map(text => row(cell(text))).join('')
  const table = tableOf(`<w:tblPr><w:tblStyle w:val="T"/>${look}</w:tblPr>${rows}`, styles)
  const fills = table.content!.map(({ content }) => content?.[0]?.attrs?.backgroundColor)
  // "a" is the first row. The bands are counted from the row below it, so "b" and "d" are in the
  // first band and get 222222, while "c" is in the second, for which the style has no part.
  expect(fills).toEqual(['#111111', '#222222', undefined, '#222222'])
  // Text without a colour of its own is white on dark ground.
  expect(marksOf([table])[0]).toBe('strong,color #ffffff')
})

it('takes the first cell of a row for its first column, and a merged one’s end from the row below', () => {
  const line = (side: string, color: string) =>
    `<w:tcPr><w:tcBorders><w:${side} w:val="single" w:sz="12" w:color="${color}"/></w:tcBorders></w:tcPr>`
  // The part for the first column makes text bold, and the one for the first row has a line of 12,
  // or 2 px, below it. So the results tell which part was used where.
  const styles = `<w:style w:type="table" w:styleId="T">
    <w:tblStylePr w:type="firstCol"><w:rPr><w:b/></w:rPr></w:tblStylePr>
    <w:tblStylePr w:type="firstRow">${line('bottom', 'FF0000')}</w:tblStylePr></w:style>`
  const look = '<w:tblLook w:firstRow="1" w:firstColumn="1" w:noHBand="1" w:noVBand="1"/>'
  const table = tableOf(
    `<w:tblPr><w:tblStyle w:val="T"/>${look}</w:tblPr>` +
      row(cell('a') + cell('b') + cell('c', '<w:vMerge w:val="restart"/>')) +
      row(cell('d') + cell('', '<w:vMerge/>'), '<w:gridBefore w:val="1"/>'),
    styles,
  )
  const [first, second] = table.content!
  // "d" stands in the second column, as the row leaves one free before it. It is the first cell of
  // its row all the same, and so it is bold.
  expect(marksOf(second!.content![1]!.content!)).toEqual(['strong'])
  const ends = first!.content!.map(({ attrs }) => attrs?.borderBottomWidth)
  // "a" and "b" end in the first row and get its lower line. "c" reaches down into the second, so
  // its end is taken from there, where the part for the first row doesn't hold.
  expect(ends).toEqual([2, 2, 0])
})

it('takes no line for an empty paragraph that only ends a cell or parts two tables', () => {
  const inner = `<w:tbl>${row(cell('a'))}</w:tbl>`
  // The format wants a paragraph at the end of a cell, even after a table. An empty one there says
  // nothing, and would add a line to the cell.
  const outer = `<w:tbl><w:tr><w:tc>${inner}<w:p/></w:tc></w:tr></w:tbl>`
  const hidden = '<w:p><w:pPr><w:rPr><w:vanish/></w:rPr></w:pPr></w:p>'
  const blocks = bodyOf(outer + hidden + inner + p('') + inner)
  // The first paragraph is the one put in before a table that opens the text. The hidden one
  // between the first two tables is gone, while the visible empty one before the last table stays.
  expect(blocks.map(({ type }) => type)).toEqual([
    'paragraph',
    'table',
    'table',
    'paragraph',
    'table',
  ])
  const held = blocks[1]!.content![0]!.content![0]!.content!
  expect(held.map(({ type }) => type)).toEqual(['paragraph', 'table'])
})

it('crops what is much taller than a row of exact height, and the empty lines below its text', () => {
  const exact = '<w:trHeight w:val="300" w:hRule="exact"/>'
  const holding = (...texts: string[]) => `<w:tc>${texts.map(text => p(text)).join('')}</w:tc>`
  const inside = `<w:tc><w:tbl>${row(cell('a'), '<w:trHeight w:val="900"/>')}</w:tbl>${p('')}</w:tc>`
  // Returns the greatest height of each cell in the row, which is undefined where nothing is
  // cropped.
  const mostIn = (cells: string, properties = exact) =>
    tableOf(row(cells, properties)).content![0]!.content!.map(({ attrs }) => attrs?.maxHeight)
  // The exact row is 300 twips, or 20 px high. Empty lines below the text and a nested row of 60
  // px would both push it further, so these cells are held at 20.
  expect(mostIn(cell('') + holding('a', '', '') + inside)).toEqual([20, 20, 20])
  expect(mostIn(holding('a', 'a', 'a', 'a'))).toEqual([20])
  // Other fonts may need a line more than its author saw.
  expect(mostIn(cell('a') + holding('a', 'a'))).toEqual([undefined, undefined])
  // The same number as a least height crops nothing, since the row may grow with its text.
  expect(mostIn(cell(''), exact.replace('exact', 'atLeast'))).toEqual([undefined])

  const merged = (tag: string, ...texts: string[]) =>
    `<w:tc><w:tcPr>${tag}</w:tcPr>${texts.map(text => p(text)).join('')}</w:tc>`
  // A cell over two rows with one line of text and four empty ones, more than two rows of 20 px
  // can hold.
  const first = merged('<w:vMerge w:val="restart"/>', 'a', '', '', '', '')
  const last = merged('<w:vMerge/>', '')
  const mostOver = (next: string) =>
    tableOf(row(first + cell(''), exact) + row(last + cell(''), next)).content![0]!.content![0]!
      .attrs?.maxHeight
  // Both rows are exact, so the cell may take the sum of their heights, 40 px. If the second one
  // can grow, there is no sum to hold it to.
  expect(mostOver(exact)).toBeCloseTo(40, -1)
  expect(mostOver('')).toBeUndefined()
})

it('has no space below a cell’s last paragraph that its row lacks room for, or that came with a web page', () => {
  const text = (spacing: string) => `<w:tc>${p('a', `<w:spacing ${spacing}/>`)}</w:tc>`
  // 200 twips are 13.3 px, which is the 13 expected in rows that have room for them.
  const high = text('w:after="200"')
  const exact = (height: number) => `<w:trHeight w:val="${height}" w:hRule="exact"/>`
  const fromWeb = text('w:after="100" w:afterAutospacing="1"')
  const spacesIn = (rows: string, styles = '') =>
    tableOf(rows, styles).content!.map(({ content }) => {
      return Math.round(Number(content![0]!.content![0]!.attrs?.paddingBottom ?? 0))
    })
  // A row of 20 px has 5 px left below its line.
  expect(spacesIn(row(high, exact(300)) + row(high, exact(900)) + row(high))).toEqual([5, 13, 13])
  // With w:afterAutospacing, the 100 twips given beside it don't count, and the last paragraph of
  // a cell gets no space.
  expect(spacesIn(row(fromWeb))).toEqual([0])
  // All paragraphs have that space.
  const usual =
    '<w:docDefaults><w:pPrDefault><w:pPr><w:spacing w:after="200"/></w:pPr></w:pPrDefault></w:docDefaults>'
  // The space comes from the defaults of the document here, not from the paragraph, and is cut to
  // the same 5 px.
  expect(spacesIn(row(text(''), exact(300)), usual)).toEqual([5])
})

// The positions below hang on the widths of single letters, so they hold for the test fonts alone.
itInTestFonts(
  'has the points of numbers below each other where the first stop of a cell asks for that',
  () => {
    const cellWith = (text: string, kind: string) => {
      // The first stop is at 600 twips, or 40 px, and is of the given kind. The second is a
      // decimal one in both cases, so the results show that the first alone decides.
      const stops = `<w:tabs><w:tab w:val="${kind}" w:pos="600"/><w:tab w:val="decimal" w:pos="900"/></w:tabs>`
      return tableOf(grid(3000) + row(`<w:tc>${p(text, stops)}</w:tc>`))
    }
    const stopOf = (text: string) => {
      const [paragraph] = cellWith(text, 'decimal').content![0]!.content![0]!.content!
      return Math.round((paragraph!.attrs!.tabStops as { pos: number }[])[0]!.pos)
    }
    // The arrow is a tab put in before the number, which brings it to the stop. With a left stop
    // first, the text stays as it is.
    expect(textOf([cellWith('1.5', 'decimal')])).toBe('→1.5|')
    expect(textOf([cellWith('1.5', 'left')])).toBe('1.5|')
    const plain = ['12', '1,234', 'text', '1.5', '1,234.50'].map(stopOf)
    // The stop is where the text ends, not its point. Whole numbers and words end at 40 px. ".5"
    // takes 10 px behind the point and ".50" takes 17, so those stops move to 50 and 57 to keep
    // the points at 40.
    expect(plain).toEqual([40, 40, 40, 50, 57])
    // What follows the digits stands behind the point, too, as far as the cell reaches.
    expect(['(12)', '12%', '(1,234.50)'].map(stopOf)).toEqual([44, 51, 61])
    // The column is 200 px wide and has 6 px free at both sides, so no stop can be further right
    // than 188.
    expect(stopOf('1.50 and so many letters more')).toBe(188)
  },
)

// The same checks run for a table in a cell and for one in a drawn box, as both are a room of
// their own in which places are counted from its edge.
it.each([
  ['cell', (inside: string) => `<w:tbl>${row(`<w:tc>${inside}</w:tc>`)}</w:tbl>`],
  [
    'box',
    (inside: string) =>
      `<w:p><w:r><w:pict><v:rect style="width:200pt;height:90pt"><v:textbox><w:txbxContent>${inside}</w:txbxContent></v:textbox></v:rect></w:pict></w:r></w:p>`,
  ],
])('stands in the %s around it as far from its edge as it says', (_outer, around) => {
  const inner = (properties: string) =>
    `<w:tbl><w:tblPr>${properties}</w:tblPr>${row(cell('in'))}</w:tbl>${p('')}`
  const placed = inner('<w:tblpPr w:horzAnchor="page" w:tblpX="150"/>')
  // Looks into the content of a node first and takes the node itself only if there is no table in
  // it. So it finds the nested table and not the one around it.
  const innermost = (nodes: readonly NodeJson[]): NodeJson | undefined =>
    nodes.flatMap(node => innermost(node.content ?? []) ?? (node.type === 'table' ? [node] : []))[0]
  const indentOf = (inside: string) => innermost(bodyOf(around(inside)))?.attrs?.indent
  // 150 twips from the edge are an indent of 10 px. A table that says no place gets no indent at
  // all.
  expect([indentOf(placed), indentOf(inner(''))]).toEqual([10, undefined])
  // In older texts, an indent as wide as the margin of its cells brings its edge there.
  expect(indentOf(inner('<w:tblInd w:w="75"/>'))).toBeUndefined()
  // An indent given in percent is ignored, not read as a number of twips.
  expect(indentOf(inner('<w:tblInd w:w="1000" w:type="pct"/>'))).toBeUndefined()
})

it('keeps a table within the cell around it', () => {
  // The inner columns want 200 and 400 px in a cell of 200.
  const inner = `<w:tbl>${grid(3000, 6000)}${row(cell('a') + cell('b'))}</w:tbl>`
  const table = tableOf(`${grid(3000, 4500)}${row(`<w:tc>${inner}${p('')}</w:tc>${cell('c')}`)}`)
  const columns = table.content![0]!.content![0]!.content![1]!.attrs!.colgroup
  const widths = (columns as { width: number }[]).map(({ width }) => Math.round(width))
  // The cell has 188 px between its margins, and scaleOf keeps one of them for the last line. 187
  // of 600 px make 62.3 and 124.7, so the columns still relate as one to two.
  expect(widths).toEqual([62, 125])
})

it('moves a table to the left that would reach over the edge of the paper', () => {
  const placed = (x: number) =>
    `<w:tblPr><w:tblInd w:w="${x}"/></w:tblPr>${grid(1500, 1500)}${row(cell('a') + cell('b'))}`
  // The paper ends 720 px right of the text's edge.
  const ends = [3000, 9000].map(x => Number(tableOf(placed(x)).attrs!.indent) + 200)
  // The first ends at 194 + 200 and stays. The second would end at 794, beyond the 720, and so is
  // moved until it ends paperEdge, or 12 px, before the edge of the paper: at 708.
  expect(ends.map(Math.round)).toEqual([394, 708])
})

it('leaves a banner that reaches over both edges of the paper as wide as it is', () => {
  // 1440 twips to the left are an inch, the whole margin, so the table begins at the edge of the
  // paper. 12,300 twips are 820 px, a little more than the 816 of a letter page.
  const banner = `<w:tblPr><w:tblInd w:w="-1440"/></w:tblPr>${grid(12_300)}${row(cell('a'))}`
  expect(tableOf(banner).attrs!.colgroup).toEqual([{ width: 820 }])
})

it('keeps the columns of a fixed table whose last one reaches off the paper', () => {
  const fixed = '<w:tblPr><w:tblLayout w:type="fixed"/></w:tblPr>'
  const cells = row(cell('a') + cell('b') + cell('c'))
  // The columns want 140, 260 and 720 px, which is 1120 in all.
  const { colgroup } = tableOf(fixed + grid(2100, 3900, 10_800) + cells).attrs!
  const widths = (colgroup as { width: number }[]).map(({ width }) => Math.round(width))
  // 720 px from the text's edge to that of the paper
  expect(widths).toEqual([140, 260, 314])
})

it('widens the columns that are narrower than a picture or a word in them', () => {
  // 9525 units of a drawing are one px, so the picture is 300 px wide and one high.
  const wide = '<wp:inline><wp:extent cx="2857500" cy="9525"/></wp:inline>'
  const width = '<w:tcW w:w="3000" w:type="dxa"/>'
  const picture = `<w:tc><w:tcPr>${width}</w:tcPr><w:p><w:r><w:drawing>${wide}</w:drawing></w:r></w:p></w:tc>`
  const widthsIn = (properties: string, ...cells: string[]) => {
    const table = `${properties}${grid(...cells.map(() => 3000))}${row(cells.join(''))}`
    const { colgroup } = tableOf(table).attrs!
    return (colgroup as { width: number }[]).map(({ width }) => Math.round(width))
  }
  const fixed = '<w:tblPr><w:tblLayout w:type="fixed"/></w:tblPr>'
  // Both columns were 200 px. The picture needs 314 with the room around it, and the other column
  // gives up the 114 px, so the table stays 400 wide.
  expect(widthsIn('', cell('a', width), picture)).toEqual([86, 314])
  // They need more than the text is wide, and the paper has room for them.
  expect(widthsIn('', picture, picture)).toEqual([314, 314])
  // A fixed table keeps its columns, even if the picture is wider than its own.
  expect(widthsIn(fixed, cell('a', width), picture)).toEqual([200, 200])
  const [long = 0, other = 0] = widthsIn('', cell('w'.repeat(30), width), cell('a', width))
  // A word of 30 letters can't be broken and widens its column just as a picture does, again
  // within the 400 px of the table.
  expect([long > 280, long + other]).toEqual([true, 400])
})

it('stands between the margins of its own section', () => {
  // Margins of 1440 twips are 96 px, and 2940 are 196. The paper is 816 px wide.
  const section = (left: number, right: number) =>
    `<w:sectPr><w:pgSz w:w="12240" w:h="15840"/><w:pgMar w:left="${left}" w:right="${right}"/></w:sectPr>`
  const table = (align: string, width = 3000) =>
    `<w:tbl><w:tblPr><w:jc w:val="${align}"/></w:tblPr>${grid(width)}${row(cell('a'))}</w:tbl>`
  // The first section ends with the paragraph that holds its properties, after three tables. Those
  // at the end of the body hold for the rest, and its margins are the ones that the whole page
  // gets.
  const blocks = bodyOf(
    `${table('center')}${table('right')}${table('left', 12_000)}<w:p><w:pPr>${section(2940, 1440)}</w:pPr></w:p>${p('a').repeat(9)}${table('center')}${section(1440, 1440)}`,
  )
  const places = blocks.flatMap(({ type, attrs }) =>
    type === 'table' ? [attrs!.align ?? attrs!.indent] : [],
  )
  // 100 px more at the left, and 524 px from there to the other margin
  expect(places).toEqual([262, 424, 94, 'center'])
})

it.each([
  ['an empty one', '', '', false],
  ['one with text', 'a', '', true],
  ['one with lines', '', '<w:tblBorders><w:top w:val="single" w:sz="4"/></w:tblBorders>', true],
])(
  'takes no room at the foot of a page where it shows nothing: %s',
  (_case, text, lines, isThere) => {
    // The place is the bottom, and no w:vertAnchor ties it to the text, so isAtFoot holds for this
    // table.
    const place = '<w:tblpPr w:horzAnchor="margin" w:tblpYSpec="bottom"/>'
    const table = `<w:tbl><w:tblPr>${place}${lines}</w:tblPr>${row(cell(text))}</w:tbl>`
    // hasTable searches the whole result and so also finds a table that was put into a box.
    expect(hasTable(table + p('b'))).toBe(isThere)
  },
)

it('stands at the right where it is to be on the outside of its page', () => {
  // The outer side depends on whether the page is an odd or an even one. It is taken for the right
  // here.
  const properties = '<w:tblPr><w:tblpPr w:vertAnchor="text" w:tblpXSpec="outside"/></w:tblPr>'
  expect(tableOf(properties + grid(9000) + row(cell('a'))).attrs!.align).toBe('right')
})

it('has tables from right to left count their indent from there', () => {
  const properties = '<w:tblPr><w:bidiVisual/><w:tblInd w:w="300"/></w:tblPr>'
  const table = tableOf(properties + grid(3000) + row(cell('a')))
  // The text is 624 px wide, and ends 6 px before the line at the side of the table.
  expect(table.attrs!.indent).toBe(624 - 200 - 20 + 6)
})

// In a table that runs from right to left, left means the side where it begins, which is the right
// one: 430 px from the left with the 6 px of its margin. Right and end both lead to the left side,
// where no indent is needed.
it.each([
  ['left', 624 - 200 + 6],
  ['right', 0],
  ['end', 0],
])('has tables from right to left begin at the right: %s', (alignment, indent) => {
  const properties = `<w:tblPr><w:bidiVisual/><w:jc w:val="${alignment}"/></w:tblPr>`
  const { attrs } = tableOf(properties + grid(3000) + row(cell('a')))
  // The place is given as an indent and not as an alignment, and an indent that is missing counts
  // as 0.
  expect([attrs!.align, attrs!.indent ?? 0]).toEqual([undefined, indent])
})

it('leaves text in a cell that is narrower than its indents', () => {
  // Returns the indent of the lines and that of the first one. The cell is 600 twips, or 40 px
  // wide.
  const indented = (text: string, indents: string) => {
    const inside = `<w:tc>${p(text, `<w:ind ${indents}/>`)}</w:tc>`
    const { attrs } = tableOf(grid(600) + row(inside)).content![0]!.content![0]!.content![0]!
    return [attrs?.indentLeft, attrs?.indentFirst]
  }
  // 28 px, of which text has 24 at least
  expect(indented('1', 'w:left="720"')).toEqual([4, 4])
  // The hanging first line begins 48 px before the others, and so at the edge itself: it has no
  // indent left.
  expect(indented('1', 'w:left="720" w:hanging="720"')).toEqual([4, undefined])
  expect(indented('1', 'w:left="45"')).toEqual([3, 3])
})

describe('the usual style of text in a table with a style of its own', () => {
  // The usual paragraph style gets what a test hands over. The style of the table always says the
  // same: centred, and 22 half points, which is 11 pt.
  const styles = (properties: string, run: string) =>
    `<w:style w:type="paragraph" w:default="1" w:styleId="N"><w:pPr>${properties}</w:pPr><w:rPr>${run}</w:rPr></w:style><w:style w:type="table" w:styleId="T"><w:pPr><w:jc w:val="center"/></w:pPr><w:rPr><w:sz w:val="22"/></w:rPr></w:style>`
  const lookOf = (properties: string, run: string, settings = '') => {
    const body = `<w:tbl><w:tblPr><w:tblStyle w:val="T"/></w:tblPr>${row(cell('a'))}</w:tbl>`
    // Index 1, as a table that opens the text has a paragraph before it.
    const table = bodyOf(body, { styles: styles(properties, run), settings })[1]!
    const { attrs } = table.content![0]!.content![0]!.content![0]!
    return [attrs?.textAlign, ...marksOf([table])]
  }
  const left = '<w:jc w:val="left"/>'

  it('gives way where it says what editors began with', () => {
    // Left and 24 half points, or 12 pt, aren't taken for a choice, so the table's style wins with
    // both alignment and size.
    expect(lookOf(left, '<w:sz w:val="24"/>')).toEqual(['center', 'font_size 11'])
  })

  it('holds where its author chose, or the file says so', () => {
    expect(lookOf('<w:jc w:val="right"/>', '<w:sz w:val="18"/>')).toEqual(['right', ''])
    const setting =
      '<w:compat><w:compatSetting w:name="overrideTableStyleFontSizeAndJustification" w:val="1"/></w:compat>'
    // The values are the same as in the first test, but the setting of the file lets the paragraph
    // style hold. Left needs no attribute, so the alignment is undefined.
    expect(lookOf(left, '<w:sz w:val="24"/>', setting)).toEqual([undefined, ''])
  })
})

it('are left out where they only keep the text beside them off', () => {
  // The table stands at the right beside the text and holds one empty paragraph. Without any line
  // there is nothing to see of it; with one at its top it has to stay.
  const isShown = (look: string) => {
    const properties = `<w:tblPr><w:tblpPr w:tblpXSpec="right"/>${look}</w:tblPr>`
    const table = `<w:tbl>${properties}${row('<w:tc><w:p/></w:tc>')}</w:tbl>`
    return hasTable(p('a') + table + p('b'))
  }
  expect(isShown('')).toBe(false)
  const lines = '<w:tblBorders><w:top w:val="single" w:sz="4"/></w:tblBorders>'
  expect(isShown(lines)).toBe(true)
})

it('have columns as wide as their lines where they were so, and these are a little longer here', () => {
  // Converts a line of text in a column of so many twips and returns the width that the column
  // got, in twips again. With auto the cell leaves its width open; with dxa it insists on it.
  const widthOf = (width: number, wanted: 'auto' | 'dxa') => {
    const texts = [
      cell('One line of text in its cell', `<w:tcW w:w="${width}" w:type="${wanted}"/>`),
      cell(''),
    ]
    const [column] = tableOf(`${grid(width, 1000)}${row(texts.join(''))}`).attrs!.colgroup as {
      width: number
    }[]
    return Math.round(15 * column!.width)
  }
  // 60 widths from 1500 to 4450 twips, so that some lie just below what the line needs.
  const widths = Array.from({ length: 60 }, (_, at) => 1500 + 50 * at)
  // 15 twips are one px, so a difference that comes from rounding alone doesn't count as widened.
  const widened = widths.filter(width => widthOf(width, 'auto') > width + 15)
  // So all of them become as wide as the line, of which no more than a little may be missing.
  expect(new Set(widened.map(width => widthOf(width, 'auto'))).size).toBe(1)
  // The first of them is the narrowest that was widened, and so the one that lacked most: less
  // than a tenth of the final width.
  expect(widened[0]! / widthOf(widened[0]!, 'auto')).toBeGreaterThan(0.9)
  // Where the cells insist on their widths, none of the 60 is widened.
  expect(widths.filter(width => widthOf(width, 'dxa') > width + 15)).toEqual([])
})

it('stand where their style says, if they say nothing themselves', () => {
  // 450 twips are 30 px.
  const place = '<w:jc w:val="center"/><w:tblInd w:w="450"/>'
  const styles = `<w:style w:type="table" w:styleId="T"><w:tblPr>${place}</w:tblPr></w:style>`
  const placeIn = (own: string) => {
    const properties = `<w:tblPr><w:tblStyle w:val="T"/>${own}</w:tblPr>`
    const { attrs } = tableOf(`${properties}${grid(1500)}${row(cell('a'))}`, styles)
    return attrs!.align ?? attrs!.indent
  }
  const atLeft = '<w:jc w:val="left"/>'
  // The text of its first cell stands 6 px from its edge.
  expect(['', atLeft, `${atLeft}<w:tblInd w:w="0"/>`].map(placeIn)).toEqual(['center', 24, -6])
})

it('take all lines from the style that names any, and none of those that it is based on', () => {
  const style = (id: string, base: string, ...sides: string[]) => {
    const lines = sides.map(side => `<w:${side} w:val="single" w:sz="8"/>`).join('')
    return `<w:style w:type="table" w:styleId="${id}"><w:basedOn w:val="${base}"/><w:tblPr><w:tblBorders>${lines}</w:tblBorders></w:tblPr></w:style>`
  }
  // Ruled is based on Framed, and names nothing but the inner line.
  const styles = style('Framed', '', 'top', 'left', 'insideV') + style('Ruled', 'Framed', 'insideV')
  const inside = `<w:tblPr><w:tblStyle w:val="Ruled"/></w:tblPr>${row(cell('a') + cell('b'))}`
  const [first] = tableOf(inside, styles).content![0]!.content!
  // Lines that were merged side by side would bring back the top and left ones of Framed. Only the
  // inner line is there, at the right of the first cell.
  expect(first!.attrs).toMatchObject({ borderTopWidth: 0, borderLeftWidth: 0, borderRightWidth: 1 })
})

it('are as high as in the file where lines of whole px around their cells would add up', () => {
  // A line of 4 is half a point, or 0.67 px, but is drawn as a whole px. Over 20 rows, the rest
  // would add up to several px.
  const lines =
    '<w:tblPr><w:tblBorders><w:insideH w:val="single" w:sz="4"/></w:tblBorders></w:tblPr>'
  const cells = ['a', 'b'].map(
    text => `<w:tc>${p(text, '', '<w:rFonts w:ascii="Arial"/><w:sz w:val="22"/>')}</w:tc>`,
  )
  const { content } = tableOf(lines + row(cells.join('')).repeat(20))
  const heights = content!.map(({ content: cells }) =>
    cells!.map(({ content: blocks }) => lineHeightOf(blocks![0])),
  )
  // Some rows are lower, with all their cells.
  expect(new Set(heights.map(row => row.join())).size).toBe(2)
  expect(heights.every(([a, b]) => a === b)).toBe(true)
})

it('is as high as all of the line above each row and what stands below that, though cells have but half of their own lines here', () => {
  const lines = (...sides: readonly string[]) =>
    `<w:tcBorders>${sides.map(side => `<w:${side} w:val="single" w:sz="6"/>`).join('')}</w:tcBorders>`
  // Both cells have a line above them, but only the second has one below. The row between them and
  // "c" is the one that is looked at.
  const cells = cell('a', lines('top')) + cell('b', lines('top', 'bottom'))
  const read = (height: string) => tableOf(row(cell('c')) + row(cells, height)).content![1]!
  const { attrs, content } = read('<w:trHeight w:val="300"/>')
  // 300 twips are 20 px, the least height for what is in the row. The line above it comes on top
  // of that, which makes 21.
  expect(attrs?.height).toBe(21)
  // The first cell has no line below it and so lacks the half px that the line of the second one
  // takes. It gets that as padding, so that both are equally high.
  expect(content!.map(({ content: [text] = [] }) => text?.attrs?.paddingBottom ?? 0)).toEqual([
    0.5, 0,
  ])
  // An exact height already includes the line, and stays at 20 px.
  expect(read('<w:trHeight w:val="300" w:hRule="exact"/>').attrs?.height).toBe(20)
})
