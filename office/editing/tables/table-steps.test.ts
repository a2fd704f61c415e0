import { describe, expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import {
  cellJson,
  type TestCell,
  type TestRows,
  tableJson,
} from '#office/schema/tables/testing/table-of.ts'
import { paragraphSchema } from '#office/schema/testing/paragraph-schema.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { Step } from '../steps/step.ts'
import { RevisionTransform } from '../transforms/revision-transform.ts'
import './table-operations.ts'

const schema = paragraphSchema.copy({ name: 'document' })

/** before the table, which an empty paragraph precedes */
const tablePos = 3

function start(widths: readonly number[], ...rows: TestRows): RevisionTransform {
  const root = schema.nodeFromJSON({
    type: 'doc',
    content: [{ type: 'area', content: [{ type: 'paragraph' }, tableJson(widths, ...rows)] }],
  }) as RootNode
  const tr = new RevisionTransform(root.updateState(), new CommentStore())
  tr.setUserInfo({ id: 5, name: 'Ann' })
  return tr
}

const tableIn = (doc: Node) => doc.child(0).child(1)

/** Row by row, the text of each cell, or its spans when it covers more than its place. */
function cellsOf({ doc }: RevisionTransform): string[] {
  return tableIn(doc)
    .getContent()
    .map(row =>
      row
        .getContent()
        .map(cell => {
          const { rowspan, colspan } = cell.attrs
          return rowspan === 1 && colspan === 1
            ? cell.textDescendants() || '-'
            : `${rowspan}x${colspan}`
        })
        .join(' '),
    )
}

const widthsOf = ({ doc }: RevisionTransform) =>
  tableIn(doc)
    .getAttrValue<{ width: number }[]>('colgroup')!
    .map(({ width }) => width)

const cellPos = ({ doc }: RevisionTransform, row: number, column: number) =>
  doc.resolveIndex([0, 1, row, column]).pos

const cellOf = (cell: TestCell) => schema.nodeFromJSON(cellJson(cell))

/** Undoes the last step by its JSON alone, as another program would. */
function undo(tr: RevisionTransform): RevisionTransform {
  const inverse = tr.steps.at(-1)!.invert(tr.docs.at(-1)!, tr.commentStore)!
  return tr.step(Step.fromJSON(schema, JSON.parse(JSON.stringify(inverse))))
}

describe('rows and columns', () => {
  const tall = { rowspan: 2 }
  const broad = { colspan: 3 }

  it.each<[string, TestRows, (tr: RevisionTransform) => unknown, string[]]>([
    [
      'a row inside a merged cell',
      [[tall], ['a']],
      tr => tr.insertTableRow(3, 1, 1),
      ['3x1', '-', 'a'],
    ],
    ['a row above it', [[tall], ['a']], tr => tr.insertTableRow(3, 0, 1), ['-', '2x1', 'a']],
    ['rows behind the last', [['a']], tr => tr.insertTableRow(3, 9, { to: 2 }), ['a', '-', '-']],
    [
      'a row like one with a merged cell',
      [[broad, '', '']],
      tr => tr.insertTableRow(3, 1, 0),
      ['1x3 - -', '1x3 - -'],
    ],
    ['no row that is not there', [['a']], tr => tr.removeTableRow(3, 1, 1), ['a']],
    [
      'the second half of a merged cell',
      [[tall], ['a'], ['b']],
      tr => tr.removeTableRow(3, 1, 2),
      ['-'],
    ],
    [
      'a column inside a merged cell',
      [[broad, 'a', 'b']],
      tr => tr.removeTableCol(3, 1, 1),
      ['1x2 b'],
    ],
    [
      'the column where it starts',
      [['a', broad, 'b', 'c']],
      tr => tr.insertTableCol(3, 1, -1),
      ['a - 1x3 b c'],
    ],
  ])('change: %s', (_case, rows, change, cells) => {
    const tr = start(
      rows[0]!.map(() => 10),
      ...rows,
    )
    change(tr)
    expect(cellsOf(tr)).toEqual(cells)
  })

  it('leaves a merged cell alone that starts in the removed column', () => {
    const step = start([10, 10, 10], [broad, broad, '']).removeTableCol(tablePos, 0, 1)
    expect(cellsOf(step)).toEqual(['1x3 -'])
  })

  it('keep the width of a document’s table, and give back each column’s', () => {
    const tr = start([100, 50], ['a', 'b'], ['c', 'd']).insertTableCol(tablePos, 1, [0, -1])
    expect(cellsOf(tr)).toEqual(['a - - b', 'c - - d'])
    expect(widthsOf(tr).reduce((sum, width) => sum + width)).toBeCloseTo(150, 9)
    expect(widthsOf(undo(tr))).toEqual([100, 50])
    expect(widthsOf(tr.removeTableCol(tablePos, 0, 1))).toEqual([50])
    expect([cellsOf(undo(tr)), widthsOf(tr)]).toEqual([
      ['a b', 'c d'],
      [100, 50],
    ])
  })

  it('come back with their cells', () => {
    const tr = start([10, 10], ['a', 'b'], [{ backgroundColor: '#ff0000' }, 'd'], ['e', 'f'])
    const before = tableIn(tr.doc)
    undo(tr.removeTableRow(tablePos, 1, 5))
    expect(tableIn(tr.doc).eq(before)).toBe(true)
  })

  it.each<[string, TestRows, (tr: RevisionTransform) => unknown]>([
    ['more columns than are there', [['a', 'b']], tr => tr.removeTableCol(3, 1, 5)],
    ['the end of a broad cell', [[broad, '', '', 'a']], tr => tr.removeTableCol(3, 2, 2)],
    ['all but its start', [['x', broad, '', '']], tr => tr.removeTableCol(3, 2, 2)],
    ['its middle', [[broad, '', '']], tr => tr.removeTableCol(3, 1, 1)],
    ['the end of a tall cell', [['a'], [tall], ['b'], ['c']], tr => tr.removeTableRow(3, 2, 2)],
  ])('come back as they were: %s', (_name, rows, remove) => {
    const widths = rows[0]!.map((_, column) => 10 + column)
    const tr = start(widths, ...rows)
    const before = tableIn(tr.doc)
    remove(tr)
    expect(tableIn(tr.doc).eq(before)).toBe(false)
    undo(tr)
    expect(cellsOf(tr)).toEqual(cellsOf(start(widths, ...rows)))
    expect(widthsOf(tr)).toEqual(widths)
  })

  it('can not all go', () => {
    const tr = start([10], ['a'])
    expect(() => tr.removeTableRow(tablePos, 0, 1)).toThrow('Invalid content for node table')
    expect(() => tr.removeTableCol(tablePos, 0, 1)).toThrow('Invalid content for node table_row')
    expect(() => tr.removeTableRow(1, 0, 1)).toThrow('No valid node at position 1.')
    expect(() => tr.insertTableRow(tablePos, 0, [])).toThrow('Given reference range is empty.')
    expect(tr.length).toBe(0)
  })

  it('are read from steps of old documents', () => {
    const read = (json: object) => Step.fromJSON(schema, json as never).toJSON()
    expect(read({ stepType: 'removeTableRow', table_pos: 3, row_index: 1 })).toEqual({
      stepType: 'removeTableRowV2',
      pos: 3,
      index: 1,
      count: 1,
    })
    const cell = { index: 0, node: cellOf('a').toJSON() }
    const old = { stepType: 'insertTableCol', table_pos: 3, col_index: 1, cell_info_arr: [cell] }
    expect(read({ ...old, colgroup_info: { width: 9 } })).toEqual({
      stepType: 'insertTableColV2',
      pos: 3,
      index: 1,
      ratio: 1,
      colgroup: [{ width: 9 }],
      cells: [[cell]],
    })
  })

  it('follow the table, and go with it', () => {
    const { steps } = start([10], ['a'], ['b']).removeTableRow(tablePos, 1, 1)
    const mapBy = (...ranges: number[]) => steps[0]!.map(new Mapping([new ReplacePosMap(ranges)]))
    expect(mapBy(1, 0, 4)?.toJSON()).toMatchObject({ pos: 7, index: 1 })
    expect(mapBy(1, 20, 0)).toBe(null)
  })
})

describe('cells', () => {
  it('are inserted in the order given, deleted again and brought back', () => {
    const tr = start([10], ['a'], ['b'])
    const pos = cellPos(tr, 0, 0)
    tr.insertTableCells(
      tablePos,
      ['x', 'yy'].map(text => ({ pos, node: cellOf(text) })),
    )
    expect(cellsOf(tr)).toEqual(['x yy a', 'b'])
    expect(tr.map(cellPos(start([10], ['a'], ['b']), 1, 0))).toBe(cellPos(tr, 1, 0))
    expect(cellsOf(undo(tr))).toEqual(['a', 'b'])
    expect(cellsOf(undo(tr))).toEqual(['x yy a', 'b'])
  })

  it('change their attributes, which the inverse resets', () => {
    const tr = start([10, 10], ['a', { verticalAlign: 'top' }])
    const places = [1, 0].map(column => cellPos(tr, 0, column))
    const before = tableIn(tr.doc)
    tr.setTableCellAttrs(
      tablePos,
      places.map(pos => ({ pos, attrs: { verticalAlign: 'bottom' } })),
    )
    expect(
      tableIn(tr.doc)
        .child(0)
        .getContent()
        .map(({ attrs }) => attrs.verticalAlign),
    ).toEqual(['bottom', 'bottom'])
    expect(tableIn(undo(tr).doc).eq(before)).toBe(true)
  })

  it('take in other content and all attributes, in whole or in part', () => {
    const tr = start([10, 10], ['abc', { backgroundColor: '#ff0000' }])
    const before = tableIn(tr.doc)
    const first = cellPos(tr, 0, 0)
    tr.replaceTableCells(tablePos, [
      { pos: first, node: cellOf('XY'), range: [first + 3, first + 4] },
      { pos: cellPos(tr, 0, 1), node: cellOf('new') },
    ])
    expect(cellsOf(tr)).toEqual(['aXYc new'])
    expect(tableIn(tr.doc).child(0).child(0).childCount).toBe(1)
    expect(tableIn(tr.doc).child(0).child(1).attrs.backgroundColor).toBe(undefined)
    expect(tableIn(undo(tr).doc).eq(before)).toBe(true)
  })

  const node = cellOf('a')
  it.each<[string, (tr: RevisionTransform) => unknown]>([
    ['Given cells are empty.', tr => tr.deleteTableCells(3, [])],
    ['Given cell pos 40 is out of range (3, 12).', tr => tr.deleteTableCells(3, [{ pos: 40 }])],
    ['Given cell pos 6 is not at table cell boundary.', tr => tr.deleteTableCells(3, [{ pos: 6 }])],
    ['No node at given cell pos 10.', tr => tr.deleteTableCells(3, [{ pos: 10 }])],
    [
      'Repeatedly deleting table cell at 5.',
      tr => tr.deleteTableCells(3, [{ pos: 5 }, { pos: 5 }]),
    ],
    [
      'Given node paragraph is not table cell.',
      tr => tr.insertTableCells(3, [{ pos: 5, node: node.child(0) }]),
    ],
    [
      'Repeatedly set table cell attrs at 5.',
      tr =>
        tr.setTableCellAttrs(3, [
          { pos: 5, attrs: {} },
          { pos: 5, attrs: {} },
        ]),
    ],
    [
      'Invalid attrs for cell. {"x":1}',
      tr => tr.setTableCellAttrs(3, [{ pos: 5, attrs: { x: 1 } }]),
    ],
    [
      'Given cell replace range [5,9] out of range [6, 9].',
      tr => tr.replaceTableCells(3, [{ pos: 5, node, range: [5, 9] }]),
    ],
  ])('refuse: %s', (message, change) => {
    expect(() => change(start([10], ['a']))).toThrow(message)
  })
})

it('rows that are pasted into text become a table with columns as wide as theirs', () => {
  const tr = start([10, 20], ['a', 'b'], ['c', 'd'])
  const { pos } = tr.doc.resolveIndex([0, 1, 1])
  const row = tr.doc.resolve(pos).self!
  tr.step(tr.getReplaceStep(2, 2, Slice.from(row))!)
  const tables = tr.doc
    .child(0)
    .getContent()
    .filter(node => node.is('Table'))
  expect(tables.map(node => node.attrs.colgroup)).toEqual([
    [{ width: 10 }, { width: 20 }],
    [{ width: 10 }, { width: 20 }],
  ])
})

describe('while changes are only suggested', () => {
  const suggestionsIn = (tr: RevisionTransform) =>
    tr.commentStore.getAllCommentValues().map(({ text, ranges }) => [JSON.parse(text), ranges])

  it('rows stay, marked as deleted, until that is accepted', () => {
    const tr = start([10], ['a'], ['b'])
    tr.setRevising(true)
    tr.removeTableRow(tablePos, 1, 1)
    expect(cellsOf(tr)).toEqual(['a', 'b'])
    const { pos } = tr.doc.resolveIndex([0, 1, 1])
    expect(suggestionsIn(tr)).toEqual([
      [{ step: 'removeTableRow', op: 'deletion' }, [pos, pos + 7]],
    ])
    tr.acceptSuggestion(tr.commentStore.getAllCommentValues()[0]!.id)
    expect(cellsOf(tr)).toEqual(['a'])
  })

  it.each([
    ['kept', true],
    ['and suggested', false],
  ])(
    'a row that is to go keeps its cells where text has come into it meanwhile, %s',
    (_, isSure) => {
      const tr = start([10, 20, 30], ['a', 'b', 'c'], ['d', 'e', 'f'])
      tr.setRevising(true)
      tr.removeTableRow(tablePos, 1, 1)
      tr.setUserInfo({ id: 6, name: 'Bob' })
      tr.setRevising(!isSure)
      const caret = cellPos(tr, 1, 1) + 3
      tr.step(new ReplaceStep(caret, caret, Slice.from(schema.text('new'))))
      tr.acceptAllSuggestions()
      expect(cellsOf(tr)).toEqual(['a b c', '- new -'])
      tr.setRevising(false)
      expect(cellsOf(tr.removeTableCol(tablePos, 0, 1))).toEqual(['b c', 'new -'])
    },
  )

  it('a column goes with its width', () => {
    const tr = start([10, 20, 30], ['a', 'b', 'c'], ['d', 'e', 'f'])
    tr.setRevising(true)
    tr.removeTableCol(tablePos, 1, 1)
    expect([cellsOf(tr), widthsOf(tr)]).toEqual([
      ['a b c', 'd e f'],
      [10, 20, 30],
    ])
    tr.acceptSuggestion(tr.commentStore.getAllCommentValues()[0]!.id)
    expect([cellsOf(tr), widthsOf(tr)]).toEqual([
      ['a c', 'd f'],
      [10, 30],
    ])
  })

  it.each<[string, (tr: RevisionTransform) => unknown]>([
    ['rejected', tr => tr.rejectSuggestion(tr.commentStore.getAllCommentValues()[0]!.id)],
    ['rejected with all others', tr => tr.rejectAllSuggestions()],
    ['deleted by its author', tr => tr.removeTableCol(tablePos, 1, 1)],
  ])('a new column gives the others their widths back when it is %s', (_, decide) => {
    const tr = start([200, 100], ['a', 'b'], ['c', 'd'])
    tr.setRevising(true)
    tr.insertTableCol(tablePos, 1, 0).insertTableRow(tablePos, 1, 0)
    expect(widthsOf(tr)).toEqual([120, 120, 60])
    decide(tr)
    expect(widthsOf(tr)).toEqual([200, 100])
    expect(cellsOf(tr)[0]).toBe('a b')
  })

  it('new columns that came together give the others their widths back once all of them are gone', () => {
    const tr = start([200, 100], ['a', 'b'], ['c', 'd'])
    tr.setRevising(true)
    tr.insertTableCol(tablePos, 1, [0, 1])
    expect(widthsOf(tr)).toEqual([100, 100, 50, 50])
    tr.removeTableCol(tablePos, 1, 1)
    expect(widthsOf(tr)).toEqual([100, 50, 50])
    tr.rejectAllSuggestions()
    expect(widthsOf(tr)).toEqual([200, 100])
  })

  it('one’s own new cells go at once', () => {
    const tr = start([10], ['a'])
    const pos = cellPos(tr, 0, 0)
    tr.setRevising(true)
    tr.insertTableCells(tablePos, [{ pos, node: cellOf('new') }])
    expect(cellsOf(tr)).toEqual(['new a'])
    tr.deleteTableCells(tablePos, [{ pos }])
    expect(cellsOf(tr)).toEqual(['a'])
  })

  it('new columns come into a table whose first row is shorter than others', () => {
    const tr = start([10, 10, 10], ['a'], ['b', 'c', 'd'])
    tr.setRevising(true)
    tr.insertTableCol(tablePos, 1, 0)
    expect(cellsOf(tr)).toEqual(['a -', 'b - c d'])
  })

  it('new content goes before the old', () => {
    const tr = start([10], ['a'])
    tr.setRevising(true)
    tr.replaceTableCells(tablePos, [{ pos: cellPos(tr, 0, 0), node: cellOf('new') }])
    expect(cellsOf(tr)).toEqual(['newa'])
  })

  it('new cells look as suggested, also where someone else has typed into them', () => {
    const tr = start([10, 10], ['a', 'b'])
    tr.setTracking(true)
    tr.setRevising(true)
    const colors = ['#ff0000', '#00ff00']
    const cells = colors.map((backgroundColor, column) => {
      const look = cellOf({ backgroundColor })
      return { pos: cellPos(tr, 0, column), node: look.copy(cellOf('new').content) }
    })
    tr.replaceTableCells(tablePos, cells)
    tr.setUserInfo({ id: 6, name: 'Bob' })
    const inside = cellPos(tr, 0, 0) + 3
    tr.step(new ReplaceStep(inside, inside, Slice.from(schema.text('X'))))
    tr.acceptAllSuggestions()
    expect(cellsOf(tr)).toEqual(['nXew new'])
    const row = tableIn(tr.doc).child(0).getContent()
    expect(row.map(({ attrs }) => attrs.backgroundColor)).toEqual(colors)
  })
})
