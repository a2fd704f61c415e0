/*
 * Checks how JSON of the oldest documents is raised, by small hand-made nodes. Tables and charts
 * go straight to the functions that rewrite them, while whole documents run through the migrator
 * for their type, beginning with the step for the version they name. Expected values are those of
 * the finished result, so a change in any step on the way can show up here.
 */
import { describe, expect, it } from 'vitest'
import { DocumentJsonMigrator } from './document-json-migrator.ts'
import { migrateChartConfig } from './migrate-chart-config.ts'
import { normalizeJsonTable } from './normalize-json-table.ts'
import { PresentationJsonMigrator } from './presentation-json-migrator.ts'
import type { JsonNode } from './walk-json-tree.ts'

describe('an old table', () => {
  const cell = { type: 'table_cell' }
  const row = (...content: readonly JsonNode[]) => ({ type: 'table_row', content })

  // The merged cell covers two columns and two rows, so a covered cell follows it in the first row
  // and two stand in the second, where `next` moves to the third column. The plain cell keeps
  // having no attributes, and the border's "2px" becomes the number 2.
  it('gets a cell for every place, also under merged ones', () => {
    const merged = { ...cell, attrs: { colspan: 2, rowspan: 2, borderTopWidth: '2px' } }
    const table = { content: [row(merged, cell), row({ ...cell, attrs: { id: 'next' } })] }
    const rows = normalizeJsonTable(table as JsonNode, 600).content!
    expect(rows.map(({ content }) => content!.map(({ attrs }) => attrs))).toEqual([
      [{ colspan: 2, rowspan: 2, borderTopWidth: 2 }, { colspan: 1, rowspan: 1 }, undefined],
      [{ colspan: 1, rowspan: 1 }, { colspan: 1, rowspan: 1 }, { id: 'next' }],
    ])
  })

  // Texts without a unit count as px. A column without a width gets what is left, 300 - 100 = 200.
  // Widths that don't add up to the table's are scaled: 100 and 100 become 150 each in 300.
  // Without a table width, 400 and 400 shrink to the 600 of the content. Widths of zero stay zero.
  // The number 100 and "50%" both count as missing, since only texts with an absolute length are
  // read, so these columns share 600 equally.
  it.each([
    [['100', undefined], '300', [100, 200]],
    [['100px', '100px'], '300px', [150, 150]],
    [['400', '400'], undefined, [300, 300]],
    [['0', '0'], '300', [0, 0]],
    [[100, '50%'], undefined, [300, 300]],
  ])('has columns of %j in a width of %s', (widths, width, expected) => {
    const attrs = { width, colgroup: widths.map(one => ({ width: one })) }
    const table = { attrs, content: [row(cell, cell)] } as JsonNode
    // The table's own `width` is gone afterwards: the columns alone hold it.
    expect(normalizeJsonTable(table, 600).attrs).toEqual({
      colgroup: expected.map(one => ({ width: one })),
    })
  })

  // Relative heights can't be worked out here and fall back to the default row height, 22.
  it.each([
    ['30', 30],
    ['2em', 22],
    ['50%', 22],
  ])('reads the row height %s', (height, expected) => {
    const table = { content: [{ ...row(cell), attrs: { height } }] } as JsonNode
    expect(normalizeJsonTable(table, 600).content![0]!.attrs).toEqual({ height: expected })
  })

  // The row without a height counts as 22, so both make 58 + 22 = 80. The table's 160 doubles
  // each, to 116 and 44.
  it('grows rows with and without a height alike', () => {
    const content = ['58', undefined].map(height => ({ ...row(cell), attrs: { height } }))
    const table = { attrs: { height: '160' }, content } as JsonNode
    const heights = normalizeJsonTable(table, 600).content!.map(({ attrs }) => attrs!.height)
    expect(heights).toEqual([116, 44])
  })
})

it('gives an old chart its numbers as a table', () => {
  // The series stand in the wrong order on purpose: `index` decides their place in the chart and
  // in the table. Only A has categories, and they become the table's first row.
  const series = [
    { index: 1, tx: 'B', val: [3, 4], marker: false },
    { index: 0, tx: 'A', cat: ['x', 'y'], val: [1, 2], marker: true },
  ]
  const config = {
    title: 'T',
    plotArea: { subCharts: [{ type: 'pie', series }], nonNumericAsZero: true },
  }
  const { attrs } = migrateChartConfig({ type: 'chart', attrs: { config } })
  expect(attrs).toMatchObject({
    config: {
      title: { text: 'T' },
      chartType: 'pie',
      plotArea: {
        blankAs: 'zero',
        series: [
          { tx: 'A', label: { showPercent: true } },
          { tx: 'B', marker: { symbol: 'none' } },
        ],
      },
    },
    data: [
      ['', 'x', 'y'],
      ['A', 1, 2],
      ['B', 3, 4],
    ],
  })
})

it('says what a document of version 4 lacks', () => {
  // Version 4 starts with the step to version 5, which looks for the page number at a fixed place
  // and finds no children at all.
  const doc = { type: 'doc', attrs: { schema: 4, type: 'document' }, content: [] }
  expect(() => new DocumentJsonMigrator(doc).doMigration()).toThrow(
    'The document of version 4 has no page number after its headers and footers.',
  )
})

describe('an old presentation', () => {
  const raise = (schema: number, ...content: readonly object[]) =>
    new PresentationJsonMigrator({
      type: 'doc',
      attrs: { schema, type: 'presentation' },
      content,
    } as JsonNode).doMigration().doc

  it('has types of their own for masters, layouts and slides', () => {
    // The text's new type depends on the holder around it, hence the error below when it stands
    // directly in the root.
    const text = { type: 'title_text_style', attrs: { align_h: 1, padding_left: 4 } }
    const doc = raise(1, {
      type: 'title_holder',
      content: [{ type: 'title_holder_shape' }, text],
    })
    expect(doc.attrs!.schema).toBe(7)
    expect(doc.content![0]).toMatchObject({
      type: 'title_master_holder',
      content: [
        { type: 'title_master_holder_shape' },
        {
          type: 'title_master_holder_text_block',
          attrs: { vertical_align: 1, padding: { left: 4 } },
        },
      ],
    })
    expect(() => raise(1, text)).toThrow('Invalid parent type doc of title_text_style.')
  })

  // Paint moves out of `path_config` into attributes of the shape. "none" as stroke or an opacity
  // of "0" switches the paint off, and an empty dash pattern becomes "none".
  it.each([
    [
      { stroke: 'red', 'stroke-width': '2' },
      { stroke: true, stroke_config: { stroke: 'red', 'stroke-width': 2 } },
    ],
    [
      { stroke: 'none', 'stroke-dasharray': '' },
      { stroke: false, stroke_config: { 'stroke-dasharray': 'none' } },
    ],
    [{ fill: 'red', 'fill-opacity': '0' }, { fill: false }],
    [{ d: 'M0 0' }, { path_config: { d: 'M0 0' } }],
  ])('draws a shape with %j', (path_config, attrs) => {
    const shape = raise(1, { type: 'shape', attrs: { path_config } }).content![0]!
    // `attrs` comes last, so that the case with a path can replace the empty `path_config`.
    expect(shape.attrs).toEqual({ path_config: {}, ...attrs })
  })

  it('names what stands on its slides', () => {
    const line = { type: 'line', attrs: { arrow: 'both' } }
    // From version 4 on, the steps that rename types and split up paint are already behind the
    // document.
    const doc = raise(4, {
      type: 'slide_content_container',
      content: [line, { attrs: { id: 'a' } }],
    })
    const [first, second] = doc.content![0]!.content!
    // The new id is random, so only its form can be compared. "both" gives the line an arrow at
    // either end.
    expect(first!.attrs).toEqual({
      id: expect.stringMatching(/^[A-Za-z0-9]{10}$/),
      arrow_start: 'triangle',
      arrow_end: 'triangle',
    })
    // An id that is there already stays, as others may refer to it.
    expect(second!.attrs).toEqual({ id: 'a' })
  })
})
