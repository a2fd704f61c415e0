/*
 * Checks copying at two levels. The first group runs the table export directly on a range and
 * looks at its text and parsed cells: spans, borders, fonts, formulas and links. The second sends
 * copy events to an open grid, so that the plugin decides whether to answer, waits for slow copies
 * and marks what was copied. Browser functions and the clock are replaced where a test needs a
 * slow or refused copy.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { StyleJson } from '../../model/style/style-json.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import { ClipboardTableExport } from './clipboard-table-export.ts'
import { CopiedCells } from './copied-cells.ts'

// The plugin listens on the whole document until its grid is destroyed, so a grid left open could
// answer the copy events of the next test.
afterEach(closeGrids)

type Range = [top: number, left: number, bottom: number, right: number]

function exportRange(snapshot: SheetSnapshot, range: Range, styles: StyleJson = {}) {
  const { grid } = openGrid(snapshot)
  grid.getDataBridge()!.getWorkbook().getStyleManager().init(styles)
  // A fixed line end keeps the expected texts the same on each platform.
  const options = { newline: '\n' }
  const { text, html } = new ClipboardTableExport(
    grid.sheet!,
    SheetRange.fromArray(range),
    options,
  ).output()
  const table = new DOMParser().parseFromString(html!, 'text/html').querySelector('table')!
  // In the order of the markup, row by row. A merged cell is there once, and hidden rows are
  // missing, so an index here is not a column.
  return { text, cells: [...table.querySelectorAll('td')] }
}

/** Made anew for each grid, which takes the cells out. */
const letters = (): SheetSnapshot => ({
  cells: {
    0: { 0: { v: 'a' }, 1: { v: 'b "c"' } },
    1: { 0: { v: 'd\n"e"' }, 1: { v: 5 } },
    2: { 0: { v: 'f' } },
  },
})

describe('a copied range', () => {
  // Only a text with a line break is put in quotes, with its own quotes doubled; `b "c"` stays as
  // it is. A lone empty cell would give an empty text, so it gets a line end instead.
  it.each<[string, SheetSnapshot, Range, string]>([
    ['tabs and lines', letters(), [0, 0, 1, 1], 'a\tb "c"\n"d\n""e"""\t5'],
    ['no hidden rows', { ...letters(), rows: { 1: { hidden: true } } }, [0, 0, 2, 0], 'a\nf'],
    ['one line end for an empty cell', {}, [0, 0, 0, 0], '\n'],
    ['two tabs for three empty cells', {}, [0, 0, 0, 2], '\t\t'],
  ])('has as text %s', (_, snapshot, range, text) => {
    expect(exportRange(snapshot, range).text).toBe(text)
  })

  it('has the look of a pivot table that never came into view', () => {
    const { grid } = openGrid({})
    // The sheet has no cells of its own here, so the colour has to come from the pivot table,
    // without the grid having drawn row 60 before.
    const range = { from: { row: 60, col: 0 }, to: { row: 62, col: 0 } }
    const location = { sheetId: 'sh_1', range }
    const table = { id: 't', cacheId: 'c', location, fields: { row: [{ fieldId: 'f' }] } }
    const pivots = grid.getDataBridge()!.getWorkbook().getPivotTableManager()
    pivots.init({ caches: [{ id: 'c' }], tables: [table] })
    const copied = new ClipboardTableExport(grid.sheet!, new SheetRange(60, 0, 60, 0), {
      newline: '\n',
    })
    expect(copied.output().html).toContain('#E3F3F6')
  })

  it('counts of merged cells what is copied and visible, with the content of the first', () => {
    const merged = {
      ...letters(),
      mergeCells: [[0, 0, 3, 1]] as const,
      rows: { 2: { hidden: true } },
    }
    // The copied part is B2:C5 and the merged cell A1:B4. They share rows 1 to 3 of column B, and
    // row 2 is hidden, which leaves a span of 2x1. With C2, C4, B5 and C5 that makes five cells.
    // The text has "a" once, though A1 itself lies outside the range.
    const { cells, text } = exportRange(merged, [1, 1, 4, 2])
    expect(text).toBe('a\t\n\t\n\t')
    expect(cells[0]).toMatchObject({ textContent: 'a', rowSpan: 2, colSpan: 1 })
    expect(cells).toHaveLength(5)
  })

  it('has texts read from the right where the sheet does', () => {
    const cells = { 0: { 0: { v: 'שלום (12) abc.' }, 1: { v: 'abc שלום' }, 2: { v: -5 } } }
    const copied = exportRange({ cells }, [0, 0, 0, 2]).cells
    // The first text begins with Hebrew letters, the second with Latin ones, and the third is a
    // number. Only the first gets a direction.
    expect(copied.map(({ dir }) => dir)).toEqual(['rtl', '', ''])
  })

  it('finds the merged cells of a row without going through all that they cover', () => {
    const { grid } = openGrid({
      mergeCells: [[1, 1, 900_000, 30]],
      rowCount: 1_000_000,
      colCount: 40,
    })
    // The merged cell covers 27 million cells, too many to visit one by one in a test. Its last
    // column, 30, still leads to the source B2, while column 31 stands for itself.
    const copied = new CopiedCells(grid.sheet!, new SheetRange(0, 0, 999_999, 39))
    expect(copied.at(500_000, 30)).toMatchObject({ source: { row: 1, col: 1 }, colSpan: 30 })
    expect(copied.at(500_000, 31)).toMatchObject({ source: { row: 500_000, col: 31 }, colSpan: 1 })
  })

  it('gives a line between two cells to the first: the upper line of the next one wins, its left one yields', () => {
    // The colours in `b` go top, right, bottom, left. A style names its border by a number counted
    // from 1, as a cell does its style. A1 keeps its right line #111111 against the left #444444
    // of B1, but its lower #222222 gives way to the upper #333333 of A2.
    const styles: StyleJson = {
      borders: [
        { b: [null, '#111111', '#222222', null] },
        { b: ['#333333', null, null, '#444444'] },
      ],
      styles: [
        [0, 0, 0, 0, 1, 0, 0],
        [0, 0, 0, 0, 2, 0, 0],
      ],
    }
    const cells = { 0: { 0: { s: 1 }, 1: { s: 2 } }, 1: { 0: { s: 2 } } }
    const [first] = exportRange({ cells }, [0, 0, 1, 1], styles).cells
    expect(first!.getAttribute('style')).toContain(
      'border-right:1px solid #111111;border-bottom:1px solid #333333;',
    )
  })

  it('ends a merged cell with the line of its last one, or else its own', () => {
    const styles: StyleJson = {
      borders: [{ b: [null, '#111111', '#222222', null] }, { b: [null, '#333333', null, null] }],
      styles: [
        [0, 0, 0, 0, 1, 0, 0],
        [0, 0, 0, 0, 2, 0, 0],
      ],
    }
    // B1 ends the merged cell on the right and has a line there, #333333. A2 has no style, so the
    // lower line is that of A1.
    const cells = { 0: { 0: { s: 1 }, 1: { s: 2 } } }
    const [merged] = exportRange({ cells, mergeCells: [[0, 0, 1, 1]] }, [0, 0, 1, 1], styles).cells
    expect(merged!.getAttribute('style')).toContain(
      'border-right:1px solid #333333;border-bottom:1px solid #222222;',
    )
  })

  it('keeps formulas as seen from the cell, and what a file says inside its attribute', () => {
    const styles: StyleJson = {
      fonts: [{ name: 'A";color:red;x:"', color: 'url(x)' }],
      styles: [[0, 1, 0, 0, 0, 0, 0]],
    }
    const cells = { 0: { 0: { v: 2 } }, 1: { 1: { v: '=A1+1' }, 2: { v: '<b>', s: 1 } } }
    const [formula, text] = exportRange({ cells }, [1, 1, 1, 2], styles).cells
    expect(formula!.dataset).toMatchObject({ sheetsFormula: '=R[-1]C[-1]+1', orliRepr: '3' })
    expect(formula!.style.textAlign).toBe('right')
    expect([text!.textContent, text!.style.color]).toEqual(['<b>', ''])
  })

  it('has parts of a bold text that are not bold', () => {
    const styles: StyleJson = { fonts: [{ bold: true }], styles: [[0, 1, 0, 0, 0, 0, 0]] }
    // A part without a style takes the cell's bold. One with a style of its own, even if it only
    // sets a size, is bold only if it says so.
    const v = [{ tx: 'a' }, { tx: 'b', s: { sz: 12 } }, { tx: 'c', s: { b: true } }]
    const cells = { 0: { 0: { v: { t: 'r' as const, v }, s: 1 } } }
    const [cell] = exportRange({ cells }, [0, 0, 0, 0], styles).cells
    const parts = [...cell!.querySelectorAll('span')].map(({ style }) => style.fontWeight)
    expect([cell!.style.fontWeight, ...parts]).toEqual(['bold', '', 'normal', 'bold'])
  })

  it.each([
    ['https://a.example/?a=1&b=2', 'https://a.example/?a=1&b=2'],
    ['javascript:alert(1)', undefined],
    ['Sheet1!A1', `${location.href}#tid=1&range=A1`],
  ])('links to %s as %s', (location, href) => {
    const link = { id: 'l', row: 0, col: 0, display: 'a', location }
    const [cell] = exportRange({ ...letters(), hyperlinks: [link] }, [0, 0, 0, 0]).cells
    expect(cell!.querySelector('a')?.getAttribute('href')).toBe(href)
    expect(cell!.textContent).toBe('a')
  })
})

describe('the clipboard', () => {
  // An empty text means that the plugin did not answer the event itself.
  const copy = () => sendClipboardEvent().getData('text/plain')

  // The first two ranges join to A1:B2. Those of the second case leave a gap, so the last one
  // counts. Rows 0 to 99 are all that the sheet has, so the range is cut after row 2, the last one
  // used.
  it.each<[string, Range[], string]>([
    [
      'two ranges that are one together',
      [
        [0, 0, 0, 1],
        [1, 0, 1, 1],
      ],
      'a\tb "c"\n"d\n""e"""\t5',
    ],
    [
      'the last of several',
      [
        [0, 0, 0, 0],
        [2, 0, 2, 0],
      ],
      'f',
    ],
    ['a whole column as far as the sheet is used', [[0, 0, 99, 0]], 'a\n"d\n""e"""\nf'],
  ])('gets %s', (_, ranges, text) => {
    const { grid } = openGrid(letters())
    grid.selectRanges(ranges)
    expect(copy()).toBe(text)
  })

  it.each(['asks for another event', 'gets a promise'])('%s for what takes long', async way => {
    const { grid } = openGrid(letters())
    grid.selectCell(0, 0, 1, 1)
    let time = 0
    // Each look at the clock adds a second, so the copy uses up its time at once and has to go on
    // after the event.
    vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000))
    const given: string[] = []
    // Stands for the browser, which sends a new copy event when asked. The plugin then hands over
    // the finished content. Where it refuses, the text has to come through the promise in the
    // clipboard item.
    vi.spyOn(document, 'execCommand').mockImplementation(() => {
      if (way === 'gets a promise') return false
      given.push(copy())
      return true
    })
    vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
      given.push(await (await item!.getType('text/plain')).text())
    })
    expect(copy()).toBe('')
    await expect.poll(() => given).toEqual(['a\tb "c"\n"d\n""e"""\t5'])
    vi.restoreAllMocks()
  })

  it('keeps what was copied elsewhere on the page while a copy took long', async () => {
    const { grid } = openGrid(letters())
    grid.selectCell(0, 0)
    let time = 0
    vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000))
    const ask = vi.spyOn(document, 'execCommand')
    const letGo = vi.fn()
    vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
      await item!.getType('text/plain').catch(letGo)
    })
    expect(copy()).toBe('')
    // The body hears the event before the document does, so the plugin gets it already prevented.
    // It must drop its running copy even then, or the older content would replace the newer. The
    // promised text is rejected, which `letGo` counts.
    document.body.addEventListener('copy', event => event.preventDefault(), { once: true })
    copy()
    await expect.poll(() => letGo.mock.calls).toHaveLength(1)
    expect(ask).not.toHaveBeenCalled()
    vi.restoreAllMocks()
  })

  it('is left to whatever else has the focus', () => {
    const { grid } = openGrid(letters())
    const field = document.createElement('input')
    document.body.append(field)
    grid.selectCell(0, 0)
    field.focus()
    expect(copy()).toBe('')
    grid.focusInputField()
    expect(copy()).toBe('a')
    field.remove()
  })

  it('stays as it is where copying is forbidden', () => {
    const { grid } = openGrid(letters())
    vi.spyOn(grid.getUIBridge(), 'isCopyable').mockReturnValue(false)
    grid.selectCell(0, 0)
    // With the focus in the grid, only the ban on copying can keep the text empty.
    grid.focusInputField()
    expect(copy()).toBe('')
    const key = new KeyboardEvent('keydown', { key: 'c', ctrlKey: true, cancelable: true })
    grid.rootElement.dispatchEvent(key)
    expect(key.defaultPrevented).toBe(true)
  })

  it('keeps what it has where the cells hold more than a browser takes', async () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const row = { 0: { v: 'a'.repeat(30_000) } }
    // 700 cells with 30,000 letters each make 21 million.
    const { grid } = openGrid({ cells: Object.fromEntries(new Array(700).fill(row).entries()) })
    grid.selectCell(0, 0, 699, 0)
    expect(copy()).toBe('')
    // A busy machine needs more time than a copy may hold the page.
    await expect.poll(() => warn.mock.lastCall).toEqual(['The copy failed.', expect.any(Error)])
  })

  it('marks what it has when its sheet is shown again, until Escape', async () => {
    const { grid, keys } = openGrid(letters(), {})
    grid.getDataBridge()!.getWorkbook().setEditorMode(Workbook.EDITOR_MODE.HISTORY)
    grid.selectCell(0, 0)
    copy()
    const { copy: marquee } = grid.selections
    // In history mode the copy is remembered but not marked. Showing the other sheet changes
    // nothing, as the mark belongs to `sh_1`.
    expect(marquee.isEmpty()).toBe(true)
    await grid.setActiveSheet('sh_2')
    expect(marquee.isEmpty()).toBe(true)
    await grid.setActiveSheet('sh_1')
    expect(marquee.cellRange?.toArray()).toEqual([0, 0, 0, 0])
    keys('Escape')
    expect(marquee.isEmpty()).toBe(true)
  })

  // The copied rows are 2 and 3. Three new rows at 2 push them to 5 and 6, but one at 3 comes
  // between them and ends the copy. Removing two rows from 0 moves them up to 0 and 1; removing
  // two from 1 takes row 2 along and ends it. Changes from row 4 on don't matter.
  it.each<['afterCreateRow' | 'afterRemoveRow', number, number, Range | undefined]>([
    ['afterCreateRow', 2, 3, [5, 0, 6, 1]],
    ['afterCreateRow', 3, 1, undefined],
    ['afterCreateRow', 4, 1, [2, 0, 3, 1]],
    ['afterRemoveRow', 0, 2, [0, 0, 1, 1]],
    ['afterRemoveRow', 1, 2, undefined],
    ['afterRemoveRow', 4, 9, [2, 0, 3, 1]],
  ])('marks A3:B4 where it is after %s at %i of %i', (hook, index, amount, marked) => {
    const { grid } = openGrid(letters())
    grid.selectCell(2, 0, 3, 1)
    copy()
    // The hook is run by hand, without rows being inserted or removed, so this checks only how the
    // mark follows.
    grid.runHooks(hook, 'sh_1', index, amount)
    expect(grid.selections.copy.cellRange?.toArray()).toEqual(marked)
  })
})
