/*
 * Follows linked values from awaited to known, stored and dropped. Formulas with IMPORTRANGE show
 * a loading error first; update then has the changes worked out from a workbook of createLinked
 * and hands them to the controller, after which the cells are read again. State carries over
 * between the steps, so later expectations depend on the updates before them.
 */
import { expect, it } from 'vitest'
import {
  type CellsByLabel,
  createFormulaWorkbook,
} from '../../../formula/depend/testing/formula-workbook.ts'
import type { WorkbookSnapshot } from '../../workbook/snapshot.ts'
import type { LinkedWorkbook } from './external-workbook.ts'

/**
 * The revision is also the value of A1, so a new one changes A1 and B1 (4 gives 4 and 8), while A2
 * stays an error.
 */
function createLinked(rev: number, title = 'Prices'): LinkedWorkbook {
  const snapshot: WorkbookSnapshot = {
    index: { order: ['sh_1'], sheets: { sh_1: { title: 'Data' } } },
    style: {
      fonts: [],
      fills: [],
      alignments: [],
      borders: [],
      numberFormats: [{ fc: '0.00' }],
      styles: [[0, 0, 0, 0, 0, 1, 0]],
    },
    sh_1: { cells: { 0: { 0: { v: rev, s: 1 }, 1: { v: '=A1*2' } }, 1: { 0: { v: '=1/0' } } } },
  }
  return { title, updateTime: 9, snapshot, commandQueueInfo: { identifier: 'id', rev } }
}

function setUp(cells: CellsByLabel) {
  const book = createFormulaWorkbook(cells)
  const links = book.workbook.getExternalManager()
  // Undefined stands for no difference, an empty list for one in the state alone, such as the
  // title.
  const update = async (linked: LinkedWorkbook | null) => {
    const changes = await links.calculateChanges('w', linked, book.workbook)
    if (changes) book.workbook.getController().updateExternalLinks([['w', changes]])
    return changes?.changes.map(([range]) => range)
  }
  return { ...book, links, update }
}

it('shows what a linked workbook has, and takes over only what is new', async () => {
  const { read, links, update } = setUp({
    A1: '=IMPORTRANGE("w","Data!A1")*10',
    A2: '=IMPORTRANGE("w","Data!A2")',
    A3: '=IMPORTRANGE("w","Gone!A1")',
    A4: '=IMPORTRANGE("w","A1")',
    A5: '=SUM(IMPORTRANGE("w","Data!A1:B1"))',
  })
  const labels = ['A1', 'A2', 'A3', 'A4', 'A5']
  expect(read(...labels)).toEqual(labels.map(() => '#LOADING!'))
  // Awaited values aren't saved, and a link that has no others is left out.
  expect(links.toJSON()).toEqual({ entry: [] })

  await update(createLinked(3))
  // A1 is 3*10 and A5 is 3+6. A3 names a sheet that doesn't exist and A4 names none, so both are
  // lost.
  expect(read(...labels)).toEqual([30, '#DIV/0!', '#REF!', '#REF!', 9])
  expect(await update(createLinked(3))).toBe(undefined)
  expect(await update(createLinked(3, 'New prices'))).toEqual([])
  expect(await update(createLinked(4))).toEqual(['Data!A1', 'Data!A1:B1'])
  expect(read('A1')).toEqual([40])

  const json = links.toJSON()!
  expect(json.entry[0]![1]).toEqual({
    entry: [
      ['Data!A1', { value: 4, fc: '0.00' }],
      ['Data!A2', { value: { error: '#DIV/0!' } }],
      ['Gone!A1', { value: { error: '#REF!' } }],
      ['A1', { value: { error: '#REF!' } }],
      ['Data!A1:B1', { value: [[4, 8]], fc: '0.00' }],
    ],
    identifier: 'id',
    rev: 4,
    title: 'Prices',
    updateTime: 9,
  })
  const other = setUp({ B1: '=IMPORTRANGE("w","Data!A2")' })
  other.links.init(JSON.parse(JSON.stringify(json)))
  expect(other.read('B1')).toEqual(['#DIV/0!'])
  expect(other.links.getLinkInfo('w')!.ref).toEqual({ sh_1: [{ row: 0, col: 1 }] })
  // B1 reads only Data!A2, so the other four ranges can go.
  const unread = other.links.calculateEmptyRefChanges()[0]![1].changes
  expect(unread).toEqual(['Data!A1', 'Gone!A1', 'A1', 'Data!A1:B1'].map(range => [range, null]))
})

it('gives up on a workbook that is missing', async () => {
  const { read, links, update } = setUp({ A1: '=IMPORTRANGE("w","Data!A1")' })
  expect(read('A1')).toEqual(['#LOADING!'])
  const told: unknown[] = []
  links.onExternalChanged((linkId, info) => told.push([linkId, info]))
  // This gives no changes to hand over: the waiting item itself takes the reference error.
  await update(null)
  expect(read('A1')).toEqual(['#REF!'])
  links.removeExternal(['w'])
  expect(told.at(-1)).toEqual(['w', null])
  expect(links.toJSON()).toBe(null)
})
