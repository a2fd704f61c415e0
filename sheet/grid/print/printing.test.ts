/*
 * Checks printing from the arithmetic of the page cuts up to whole frames. `print` opens a grid,
 * has the plugin fill a frame that stays in the document, and hands back the page elements with
 * their texts. Other tests call `cutPages` and `PrintLayout` directly, or replace `renderToIframe`
 * to watch what `execPrint` does around it. Grids and frames share one document, so both are
 * removed after each test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import { LineOffsets } from '../view/line-offsets.ts'
import { cutPages } from './cut-pages.ts'
import { PrintLayout } from './print-layout.ts'
import type { PrintPlugin } from './print-plugin.ts'

afterEach(() => {
  closeGrids()
  for (const frame of document.querySelectorAll('iframe')) frame.remove()
})

// A page takes lines up to and including its limit: 10 + 10 is 20 and fits, the third line starts
// a new page. Lines of size 0 are left out, and a line of 50 gets a page although it is larger
// than one.
it.each([
  ['a line that just fits', [10, 10, 10], [[0, 1], [2]]],
  ['no hidden lines', [10, 0, 0, 10, 0], [[0, 3]]],
  ['a line larger than a page alone', [10, 50, 0, 10], [[0], [1], [3]]],
  ['no page where all is hidden', [0, 0], []],
])('puts on a page of 20 px %s', (_, sizes, pages) => {
  const offsets = new LineOffsets()
  offsets.fill(sizes.length, 0, line => sizes[line]!)
  expect(cutPages(offsets, { from: 0, to: sizes.length - 1 }, 20)).toEqual(pages)
})

async function print(...sheets: readonly SheetSnapshot[]) {
  const { grid } = openGrid(...sheets)
  const frame = document.createElement('iframe')
  document.body.append(frame)
  await (grid.getPlugin('orliPrint') as PrintPlugin).renderToIframe(
    frame,
    'Budget',
    // 2 columns and 4 rows
    { width: 202, height: 84, showGrid: true },
    { printRange: 'all_sheet', orientation: 'landscape' },
  )
  // The wrapper that `renderToIframe` appends is the first element in the body of the empty frame,
  // and its children are the pages.
  const pages = [...frame.contentDocument!.body.firstElementChild!.children] as HTMLElement[]
  return { frame, pages, texts: pages.map(page => page.innerText.trim()) }
}

it('prints all sheets, each across and then down, with real texts', async () => {
  // The first sheet reaches from A1 to D6. Columns are cut into A:B and C:D, rows into 1 to 4 and
  // 5 to 6, which makes four pages, the last without text. The empty sheet adds one page, and the
  // third sheet adds the one with "d".
  const cells = { 0: { 0: { v: 'a' }, 3: { v: 'b' } }, 5: { 1: { v: 'c' } } }
  const { frame, pages, texts } = await print({ cells }, {}, { cells: { 0: { 0: { v: 'd' } } } })
  expect(texts).toEqual(['a', 'b', 'c', '', '', 'd'])
  expect(pages.map(page => page.style.breakAfter)).toEqual([...Array(5).fill('page'), 'avoid'])
  expect(frame.contentDocument!.title).toBe('Budget')
  // The picture can be fetched as long as the frame stands. Its address is given up some time
  // after the frame goes, hence the waiting.
  const address = pages[0]!.querySelector('img')!.src
  expect((await fetch(address)).ok).toBe(true)
  frame.remove()
  await vi.waitFor(() => expect(fetch(address)).rejects.toThrow())
})

// Text and merged cells count as far right as they reach, even over cells that hold nothing. The
// picture spans 300 to 309 px, yet it takes one page, since the empty columns before it get none.
it.each<[string, SheetSnapshot, number]>([
  [
    'a text that runs over the next cells',
    { cells: { 0: { 0: { v: 'long text '.repeat(5) } } } },
    2,
  ],
  ['merged cells', { mergeCells: [[0, 0, 0, 3]] }, 2],
  [
    'a picture',
    {
      drawing: [{ type: 'img', id: 'i', pos: { type: 0, top: 0, left: 300, width: 9, height: 9 } }],
    },
    1,
  ],
])('has pages for %s', async (_, snapshot, count) => {
  expect((await print(snapshot)).pages).toHaveLength(count)
})

it('prints by itself in a frame that then goes, also when that fails', async () => {
  const { grid } = openGrid({ cells: { 0: { 0: { v: 'a' } } } })
  const plugin = grid.getPlugin('orliPrint') as PrintPlugin
  const render = vi.spyOn(plugin, 'renderToIframe')
  const former = document.title
  // Counts the frames still there at the moment of the call, so 0 proves that the frame goes
  // before `onDone` runs.
  const onDone = vi.fn(() => document.querySelectorAll('iframe:not([inert])').length)
  const print = () =>
    plugin.execPrint(
      'Budget',
      { width: 202, height: 84, showGrid: true },
      { printRange: 'current_sheet', orientation: 'portrait' },
      onDone,
    )
  // A font without data cannot load. Its status "error" inside the frame shows that loading was
  // tried and had ended before the pages were made.
  const style = document.createElement('style')
  style.textContent = '@font-face { font-family: Ledger; src: url("data:font/woff2,") }'
  document.head.append(style)
  let fonts: unknown
  render.mockImplementationOnce(async ({ contentDocument, contentWindow }) => {
    fonts = Array.from(contentDocument!.fonts, ({ family, status }) => [family, status])
    // The title changes during rendering, so what comes back after printing has to be the title
    // from just before it, not the one from the start.
    document.title = 'Renamed meanwhile'
    contentDocument!.execCommand = () => false
    // Stands in for the dialog of the browser, and sends the `afterprint` that would follow it.
    contentWindow!.print = () => {
      expect(document.title).toBe('Budget')
      contentWindow!.dispatchEvent(new Event('afterprint'))
    }
  })
  await print()
  expect(document.title).toBe('Renamed meanwhile')
  document.title = former
  expect(fonts).toContainEqual(['Ledger', 'error'])
  style.remove()
  // Now rendering fails: `execPrint` must still resolve, warn once, remove the frame and call
  // `onDone`.
  render.mockRejectedValueOnce(new Error('no picture'))
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  await print()
  expect(onDone.mock.results.map(({ value }) => value)).toEqual([0, 0])
  expect(document.title).toBe(former)
  expect(warn).toHaveBeenCalledOnce()
})

it('shrinks a sheet to the width of a page, which then holds more rows', () => {
  const { grid } = openGrid({ cells: { 0: { 3: { v: 'a' } } } })
  const layout = new PrintLayout(grid.sheet!)
  const range = new SheetRange(0, 0, 9, 3)
  const page = { width: 202, height: 84, showGrid: true, fit: 'width' } as const
  // 4 columns of 101 px and a line
  const fitRatio = layout.calcFitRatio(range, page)
  // 4 * 101 + 1 is 405 px of sheet on 202 px of page. The 84 px of height then hold 84 * 405 /
  // 202, about 168 px of sheet, so 8 rows fit instead of 4.
  expect(fitRatio).toBe(202 / 405)
  expect(layout.cutPage(range, page, fitRatio)).toEqual({
    rowsCut: [
      [0, 1, 2, 3, 4, 5, 6, 7],
      [8, 9],
    ],
    colsCut: [[0, 1, 2, 3]],
  })
})
