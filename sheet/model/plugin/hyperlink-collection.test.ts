/*
 * Checks how links follow their cells and how their locations are turned into addresses to open.
 * Each test begins with links in column 0 of the first sheet and compares what the collection
 * lists with what the cells show, as the two must agree after each change.
 */
import { expect, it } from 'vitest'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { HyperlinkJson } from '../workbook/snapshot.ts'
import { createWorkbook } from '../workbook/testing/create-workbook.ts'

/**
 * The id follows from the row at creation, so `l8` still tells where a link began after it has
 * moved.
 */
const createLink = (location: string, row = 0, id = `l${row}`): HyperlinkJson => ({
  id,
  row,
  col: 0,
  display: 'Link',
  location,
})

function setUp(links: HyperlinkJson[]) {
  const workbook = createWorkbook({ Sheet1: { hyperlinks: links }, 'My Data': {} })
  const sheet = workbook.getSheetById('sh_1')!
  return { workbook, sheet, links: sheet.getHyperlinkModel() }
}

it.each([
  ["'My Data'!B3:C4", '#tid=2&range=B3:C4'],
  ['Missing!A1', '#'],
  ['#REF!', '#'],
  ['https://example.com/a', 'https://example.com/a'],
  ['mailto:ann@example.com', 'mailto:ann@example.com'],
  ['javascript://%0Aalert(1)', ''],
  ['A1,B2', ''],
  ['page.html', ''],
])('opens "%s" as "%s"', (location, href) => {
  const { workbook, sheet, links } = setUp([createLink(location)])
  // The second sheet came after the link.
  links.recalcUnknownRefs()
  // A location that names an absent sheet must not bring that sheet into being.
  expect(workbook.getSheetCount()).toBe(2)
  expect(sheet.getCellHyperlinkState(0, 0)).toMatchObject({ href })
})

it('turns a link into the workbook into one out of it', () => {
  const { sheet, links } = setUp([createLink("'My Data'!A1")])
  links.updateInternalLink({ id: 'l0', display: 'Web', location: 'https://example.com/' })
  expect(sheet.getCellProperty(0, 0, 'link')).toMatchObject({ display: 'Web' })
  // Row and column are kept, though the update gives neither.
  expect(links.toJSON()).toEqual([{ ...createLink('https://example.com/'), display: 'Web' }])
})

it('takes a link from its old cell where one of the same id replaces it elsewhere', () => {
  const { sheet, links } = setUp([createLink('https://example.com/', 1, 'a')])
  links.addHyperlink(createLink('https://example.com/', 2, 'a'))
  const hasLink = (row: number) => Boolean(sheet.getCellProperty(row, 0, 'link'))
  expect([hasLink(1), hasLink(2)]).toEqual([false, true])
})

it('moves links with their rows', () => {
  const { links } = setUp([2, 3, 5, 8].map(row => createLink('https://example.com/', row)))
  const listRows = () => links.toJSON().map(({ id, row }) => `${id} in ${row}`)
  // Takes rows 3 to 5 with their two links, and row 8 becomes row 5.
  links.removeRowCol('row', 3, 3)
  expect(listRows()).toEqual(['l2 in 2', 'l8 in 5'])
  links.createRowCol('row', 5, 2)
  // The two new rows have pushed `l8` to row 7. Now row 2 changes places with the five rows after
  // it: `l2` goes to row 7 and `l8` back to row 6.
  links.moveRowCol('row', createMoveSections(2, 1, 5, false))
  expect(listRows()).toEqual(['l2 in 7', 'l8 in 6'])
})

it('sorts links with their cells', () => {
  const { sheet, links } = setUp([1, 2].map(row => createLink('https://example.com/', row)))
  // Each entry is the new place of a row, counted from the top of the range: row 1 goes to place
  // 1, which is row 2, row 2 goes to row 3, and the empty row 3 comes first.
  links.sort([1, 2, 0], new SheetRange(1, 0, 3, 0))
  expect([1, 2, 3].map(row => sheet.getCellProperty(row, 0, 'link')?.getId())).toEqual([
    undefined,
    'l1',
    'l2',
  ])
})

it('keeps the link that a cell shows when an older one of the cell goes', () => {
  const { sheet, links } = setUp([
    createLink('https://example.com/old', 0, 'old'),
    createLink('https://example.com/new', 0, 'new'),
  ])
  // Both links lie in the same cell, which shows the later one. Removing the other by its id must
  // not clear the cell.
  links.removeInternalLink('old')
  expect(sheet.getCellProperty(0, 0, 'link')?.getId()).toBe('new')
})
