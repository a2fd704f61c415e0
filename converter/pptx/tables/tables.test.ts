/*
 * Each test builds a deck with one table out of bits of slide XML, runs the whole conversion and
 * looks at the nodes that result: cells with their colours and borders, the text in them, and
 * shapes that lie behind or before the table. The helpers below write the XML. Sizes in it are in
 * EMU, 9525 to a pixel, while what is expected is mostly in pixels. Several tests also pin down
 * how much of a large table is shown at all.
 */
import { expect, it } from 'vitest'
import { convertDeck, nodesOfType, place, textOf } from '../testing/convert-deck.ts'

/**
 * `attributes` go on the cell itself, such as `gridSpan` or `hMerge`; `properties` are the
 * children of its `a:tcPr`, such as fills and lines. Some tests replace pieces of this string, so
 * a change in how it is written can leave their replacements without effect.
 */
const cell = (text: string, attributes = '', properties = '') =>
  `<a:tc ${attributes}><a:txBody><a:p><a:r><a:t>${text}</a:t></a:r></a:p></a:txBody><a:tcPr>${properties}</a:tcPr></a:tc>`

/**
 * A table at 10, 20 with columns of 100 px and rows of 20 px. The frame says 300 by 60 px whatever
 * the number of columns and rows, so the two agree only for three of each. `place` writes
 * `a:xfrm`, but a graphic frame has its own in the `p:` namespace, hence the replacement of both
 * the opening and the closing tag.
 */
const table = (properties: string, columns: number, rows: readonly string[]) => `<p:graphicFrame>
  ${place(10, 20, 300, 60).replaceAll('a:xfrm', 'p:xfrm')}<a:graphic><a:graphicData><a:tbl>${properties}
  <a:tblGrid>${'<a:gridCol w="952500"/>'.repeat(columns)}</a:tblGrid>
  ${rows.map(row => `<a:tr h="190500">${row}</a:tr>`).join('')}</a:tbl></a:graphicData></a:graphic></p:graphicFrame>`

/**
 * The deck has no style with this id, so the colours have to come from the styles that the
 * converter knows itself.
 */
const usualStyle = '<a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}</a:tableStyleId>'

// With a first row set apart, bands are counted from the row below it: row 1 is in `band1H`, row 2
// in `band2H`. Row 3 would be in `band1H` again, but its own fill wins over that of the style.
it('paints the parts of a table by its style, and cells by their own', () => {
  const own = '<a:solidFill><a:srgbClr val="00FF00"/></a:solidFill>'
  const { objects } = convertDeck({
    slides: [
      table(`<a:tblPr firstRow="1" bandRow="1">${usualStyle}</a:tblPr>`, 1, [
        cell('head'),
        cell('odd'),
        cell('even'),
        cell('own', '', own),
      ]),
    ],
  })
  const [box] = objects()
  expect(box?.attrs?.transform).toMatchObject({ left: 10, top: 20 })
  const cells = nodesOfType(box!, 'table_cell')
  const colors = cells.map(({ attrs }) => attrs?.backgroundColor)
  expect(colors).toEqual(['#4f81bd', '#d0d8e8', '#e9edf4', '#00ff00'])
  // The first two marks may be anything; only the bold type and the white letters come from the
  // style's first row.
  expect(nodesOfType(cells[0]!, 'text')[0]?.marks).toMatchObject([
    {},
    {},
    { _: 'strong' },
    { _: 'color', value: '#ffffff' },
  ])
})

// Undefined in the light style means that the cell has no background at all, so the slide is seen
// there.
it.each([
  ['light', '{69012ECD-51FC-41F1-AA8D-1B2483CD663E}', ['#4f81bd', undefined]],
  ['medium', '{B301B821-A1FF-4177-AEE7-76D212191A09}', ['#4f81bd', '#e9edf4']],
  ['dark', '{125E5076-3810-47DD-B79F-674D7AD40C01}', ['#000000', '#3d6696']],
  ['two-coloured', '{0660B408-B3CF-4A94-85FC-2B1E0A45F4A2}', ['#c0504d', '#d0d8e8']],
])('knows the %s style of which a file has only the name', (_, id, colors) => {
  const properties = `<a:tblPr firstRow="1" bandRow="1"><a:tableStyleId>${id}</a:tableStyleId></a:tblPr>`
  const { objects } = convertDeck({ slides: [table(properties, 1, [cell('head'), cell('odd')])] })
  const cells = nodesOfType(objects()[0]!, 'table_cell')
  expect(cells.map(({ attrs }) => attrs?.backgroundColor)).toEqual(colors)
})

// Three ways to fill a cell without a table style: a half transparent colour stays on the cell
// with its opacity, a gradient moves to a shape of its own, and a cell without a fill has no
// colour.
it('lets the slide be seen through cells, and draws behind them what they can hold no more', () => {
  const half =
    '<a:solidFill><a:srgbClr val="FFFFFF"><a:alpha val="50000"/></a:srgbClr></a:solidFill>'
  const stop = (at: number, color: string) => `<a:gs pos="${at}"><a:srgbClr val="${color}"/></a:gs>`
  const gradient = `<a:gradFill><a:gsLst>${stop(0, 'FF0000')}${stop(100000, '0000FF')}</a:gsLst></a:gradFill>`
  const line = '<a:lnTlToBr><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:lnTlToBr>'
  // A diagonal that is wholly transparent counts as none. Otherwise the third cell would have
  // lines in both directions instead of `down` alone.
  const clear =
    '<a:lnBlToTr><a:solidFill><a:srgbClr val="000000"><a:alpha val="0"/></a:srgbClr></a:solidFill></a:lnBlToTr>'
  const cells = cell('a', '', half) + cell('b', '', gradient) + cell('c', '', line + clear)
  const { objects } = convertDeck({ slides: [table('', 3, [cells])] })
  // Objects come back to front, so the shape with the gradient has to precede the table. It covers
  // the second column only: 10 + 100 = 110 px from the left, 100 px wide.
  const [ground, box] = objects()
  expect(ground?.attrs?.transform).toMatchObject({ left: 110, top: 20, width: 100 })
  const found = nodesOfType(box!, 'table_cell').map(({ attrs }) => [
    attrs?.backgroundColor,
    attrs?.backgroundOpacity,
    attrs?.diagonals,
  ])
  expect(found).toEqual([
    ['#ffffff', 0.5, undefined],
    [undefined, undefined, undefined],
    [undefined, undefined, 'down'],
  ])
})

// The first cell has no fill, so the red ground is its colour. The second is white at 20 % over
// opaque red: red stays at 255, while green and blue become 0.2 × 255 = 51, which is `33` in
// hexadecimal.
it("shows the table's own ground behind its cells, and through them", () => {
  const fill = (color: string, share: number) =>
    `<a:fill><a:solidFill><a:srgbClr val="${color}"><a:alpha val="${share}"/></a:srgbClr></a:solidFill></a:fill>`
  // The style stands inside `a:tblPr` here rather than being named by an id. Its `a:noFill` for
  // the whole table must not hide the ground, which belongs to the table and not to a region.
  const style = `<a:tableStyle><a:tblBg>${fill('FF0000', 100_000)}</a:tblBg>
    <a:wholeTbl><a:tcStyle><a:fill><a:noFill/></a:fill></a:tcStyle></a:wholeTbl>
    <a:band1H><a:tcStyle>${fill('FFFFFF', 20_000)}</a:tcStyle></a:band1H></a:tableStyle>`
  const properties = `<a:tblPr firstRow="1" bandRow="1">${style}</a:tblPr>`
  const { objects } = convertDeck({
    slides: [table(properties, 1, [cell('head', '', '<a:noFill/>'), cell('odd')])],
  })
  const cells = nodesOfType(objects()[0]!, 'table_cell')
  expect(cells.map(({ attrs }) => attrs?.backgroundColor)).toEqual(['#ff0000', '#ff3333'])
})

// Without a first row set apart, a and c are in the first band, b and d in the second. Each row of
// a band is an area of its own, so a and c have both lines. The lower line of d lies at the bottom
// of the whole table, a side that b doesn't reach.
it('draws the lines above and below each row that a style sets apart', () => {
  const lined = '{69012ECD-51FC-41F1-AA8D-1B2483CD663E}'
  const properties = `<a:tblPr bandRow="1"><a:tableStyleId>${lined}</a:tableStyleId></a:tblPr>`
  const rows = ['a', 'b', 'c', 'd'].map(text => cell(text))
  const { objects } = convertDeck({ slides: [table(properties, 1, rows)] })
  const cells = nodesOfType(objects()[0]!, 'table_cell')
  const lines = cells.map(({ attrs }) => [attrs?.borderTopWidth, attrs?.borderBottomWidth])
  expect(lines).toEqual([
    [1, 1],
    [0, 0],
    [1, 1],
    [0, 1],
  ])
})

it('writes cells in the font that their style names', () => {
  const style = `<a:tableStyle><a:wholeTbl><a:tcTxStyle><a:font><a:latin typeface="Times New Roman"/></a:font>
    </a:tcTxStyle></a:wholeTbl></a:tableStyle>`
  const { objects } = convertDeck({
    slides: [table(`<a:tblPr>${style}</a:tblPr>`, 1, [cell('words')])],
  })
  const [text] = nodesOfType(objects()[0]!, 'text')
  expect(text?.marks).toMatchObject([{}, { _: 'font_family', value: 'Times New Roman' }])
})

// The merged cell asks for nine rows where the table has two, so its `rowspan` is cut to 2. The
// second row has one `a:tc` instead of three and is filled up, since each row needs a cell for
// every column of the grid.
it('keeps a cell for every column under merged ones, and in rows that are cut short', () => {
  const { objects } = convertDeck({
    slides: [
      table('', 3, [
        cell('wide', 'gridSpan="2" rowSpan="9"') + cell('', 'hMerge="1"') + cell('b'),
        cell('', 'vMerge="1"'),
      ]),
    ],
  })
  const rows = nodesOfType(objects()[0]!, 'table_row')
  expect(rows.map(({ content }) => content?.length)).toEqual([3, 3])
  expect(rows[0]?.content?.[0]?.attrs).toMatchObject({ colspan: 2, rowspan: 2 })
  expect(textOf(rows[0]!)).toBe('wideb')
})

// The part of a line that lies in the cell is taken from the padding above the text, so a thicker
// line leaves less padding instead of a higher row.
it('keeps rows as high as the file says, however thick their lines are', () => {
  const line = (width: number) =>
    `<a:lnT w="${width}"><a:solidFill><a:srgbClr val="0000FF"/></a:solidFill></a:lnT>`
  const { objects } = convertDeck({
    slides: [table('', 2, [cell('a', '', line(0)) + cell('b', '', line(38_100))])],
  })
  const [thin, thick] = nodesOfType(objects()[0]!, 'paragraph').map(
    ({ attrs }) => attrs!.paddingTop,
  )
  // of 1 and 4 px, half of which lies in the cell
  expect(Number(thin) - Number(thick)).toBeCloseTo(1.5)
})

// Two lines of 12 pt don't fit into the 20 px that the row asks for, and with both margins at zero
// nothing but the lines themselves may add to its height. So each of the four paddings has to be
// close to zero.
it('keeps rows as high as their lines where a cell leaves no room around its paragraphs', () => {
  const paragraph = (text: string) => `<a:p><a:r><a:rPr sz="1200"/><a:t>${text}</a:t></a:r></a:p>`
  const body = `<a:txBody>${paragraph('a')}${paragraph('b')}</a:txBody>`
  const { objects } = convertDeck({
    slides: [table('', 1, [`<a:tc>${body}<a:tcPr marT="0" marB="0"/></a:tc>`])],
  })
  const spaces = nodesOfType(objects()[0]!, 'paragraph').flatMap(({ attrs }) => [
    Number(attrs?.paddingTop),
    Number(attrs?.paddingBottom),
  ])
  expect(Math.max(...spaces)).toBeLessThan(0.5)
})

// The turned cell spans the second and third row. The last row has only its first cell, so the
// place below the turned one is missing from the XML too.
it('puts text that runs upwards before its cell, which can only hold lying text', () => {
  const upwards = cell('up', 'rowSpan="2"').replace('<a:tcPr', '<a:tcPr vert="vert270"')
  const small = '<a:r><a:rPr sz="1200"/><a:t>small</a:t></a:r>'
  const mixed = cell('a').replace('</a:p>', `${small}</a:p>`)
  const { objects } = convertDeck({
    slides: [table('', 2, [mixed + cell('b'), cell('c') + upwards, cell('d')])],
  })
  const [lying, turned, ...others] = objects()
  expect([textOf(lying!), textOf(turned!), others]).toEqual(['asmallbcd', 'up', []])
  // Rows are as high as their text, 38.4 px each: the cell is 100 px wide and 76.8 px high, from 110, 58.8 on.
  const transform = { left: 110, top: 135.2, width: 76.8, height: 100, deg: 270 }
  // The box turns about its upper left corner, which therefore lies at the lower left corner of
  // the cell: 20 + 38.4 + 76.8 = 135.2. From there its width runs upwards and its height to the
  // right.
  expect(turned?.attrs?.transform).toEqual(transform)
})

// Only the first cell names the line, of 19050 / 9525 = 2 px, but both cells have to carry it on
// the side that they share. Sides that nobody names have a width of 0.
it('draws a line between two cells when either asks for it', () => {
  const line = '<a:lnR w="19050"><a:solidFill><a:srgbClr val="0000FF"/></a:solidFill></a:lnR>'
  const { objects } = convertDeck({
    slides: [table('', 2, [cell('a', '', line) + cell('b')])],
  })
  const [a, b] = nodesOfType(objects()[0]!, 'table_cell')
  expect(a?.attrs).toMatchObject({ borderRightWidth: 2, borderRightColor: '#0000ff' })
  expect(b?.attrs).toMatchObject({
    borderLeftWidth: 2,
    borderLeftColor: '#0000ff',
    borderTopWidth: 0,
  })
})

// 7200 and 360 EMU are about 0.76 and 0.04 px. If widths were rounded up to whole pixels before
// they are compared, both would be 1 px and the second cell's white line would win in the first
// case as well.
it.each([
  ['the wider one, even by less than a pixel', 7200, 360, '#000000'],
  ['of equal ones that of the second cell', 7200, 7200, '#ffffff'],
])('draws one of the two lines between cells: %s', (_case, first, second, color) => {
  const line = (side: string, width: number, paint: string) =>
    `<a:ln${side} w="${width}"><a:solidFill><a:srgbClr val="${paint}"/></a:solidFill></a:ln${side}>`
  const cells =
    cell('a', '', line('R', first, '000000')) + cell('b', '', line('L', second, 'FFFFFF'))
  const { objects } = convertDeck({ slides: [table('', 2, [cells])] })
  const [a, b] = nodesOfType(objects()[0]!, 'table_cell')
  expect([a?.attrs?.borderRightColor, b?.attrs?.borderLeftColor]).toEqual([color, color])
})

it.each([
  ['one line', 29, -0.24],
  ['two lines, which made the row higher than it says', 48, undefined],
])(
  'has a text in a missing font take no more than its author saw: %s',
  (_case, height, spacing) => {
    // 82.7 px wide, in a cell that has 80.8 for it
    const text = cell('ooooi ooooi').replace(
      '<a:r>',
      '<a:r><a:rPr sz="1200"><a:latin typeface="Nowhere"/></a:rPr>',
    )
    // These replacements rely on the exact numbers that `table` writes: rows of 20 px and a frame
    // 60 px high. If those change, nothing is replaced and the test no longer checks these
    // heights.
    const slide = table('', 1, [text])
      .replace('h="190500"', 'h="274320"')
      .replace('cy="571500"', `cy="${height * 9525}"`)
    const { objects } = convertDeck({ slides: [slide] })
    const [{ marks = [] } = {}] = nodesOfType(objects()[0]!, 'text')
    expect(marks.find(({ _ }) => _ === 'letter_spacing')?.value).toBe(spacing)
  },
)

// The cell under the merged one has a blue line at the very side where the merged one ends, but
// the merged one says `a:noFill` there, and that decides. The covered cell still has a node, so b
// is the third.
it('draws no line that only a cell under a merged one still has', () => {
  const line = (paint: string) => `<a:lnR w="38100">${paint}</a:lnR>`
  const merged = cell('a', 'gridSpan="2"', line('<a:noFill/>'))
  const under = cell('', 'hMerge="1"', line('<a:solidFill><a:srgbClr val="0000FF"/></a:solidFill>'))
  const { objects } = convertDeck({ slides: [table('', 3, [merged + under + cell('b')])] })
  const cells = nodesOfType(objects()[0]!, 'table_cell')
  expect(cells[2]?.attrs?.borderLeftWidth).toBe(0)
})

it('draws no line that is seen through altogether', () => {
  const clear = '<a:solidFill><a:srgbClr val="9E9E9E"><a:alpha val="0"/></a:srgbClr></a:solidFill>'
  const cells = cell('a', '', `<a:lnR w="19050">${clear}</a:lnR>`) + cell('b')
  const { objects } = convertDeck({ slides: [table('', 2, [cells])] })
  expect(nodesOfType(objects()[0]!, 'table_cell')[0]?.attrs?.borderRightWidth).toBe(0)
})

// Each long text has 10,000 letters. Two are shown whole, and the other two share what is left,
// less than one of them needs. The short text in the last cell stays whole although it comes after
// those that are cut.
it('shows no more of texts that are higher than the slide than a browser lays out at once', () => {
  const long = 'word '.repeat(2000)
  const cells = ['usual', long, long, long, long, 'usual'].map(text => cell(text)).join('')
  const { objects } = convertDeck({ slides: [table('', 6, [cells])] })
  const lengths = nodesOfType(objects()[0]!, 'table_cell').map(found => textOf(found).length)
  expect(lengths).toEqual([5, 10_000, 10_000, expect.any(Number), expect.any(Number), 5])
  expect(lengths[3]! + lengths[4]!).toBeLessThan(10_000)
})

// Together these are 20,100 letters, about as many as two of the long texts above, spread over 200
// cells of which none may lose a letter.
it('shows short texts whole, however long they are', () => {
  const lengths = Array.from({ length: 200 }, (_, at) => at + 1)
  const row = lengths.map(length => cell('x'.repeat(length))).join('')
  const { objects } = convertDeck({ slides: [table('', 200, [row])] })
  const shown = nodesOfType(objects()[0]!, 'table_cell').map(found => textOf(found).length)
  expect(shown).toEqual(lengths)
})

// The table has 200 rows of 20 cells. Between 40 and 100 rows are 800 to 2000 cells; the bounds
// are wide, so small changes to the costs of layout don't break the test.
it('shows as many rows of a large table as a browser lays out in time', () => {
  const rows = Array.from({ length: 200 }, () => [cell('a').repeat(20)])
  const { objects } = convertDeck({ slides: [table('', 20, rows.flat())] })
  const count = nodesOfType(objects()[0]!, 'table_row').length
  expect(count).toBeGreaterThan(40)
  expect(count).toBeLessThan(100)
})
