/*
 * Checks which pictures the markup of a copied sheet holds and where they stand: in a cell, below
 * the table or ahead of it. The helpers open a grid whose drawings show one red SVG, select the
 * whole sheet and read the HTML from copy events. Pictures are drawn in the background, so the
 * first markup has to be polled for.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'

afterEach(closeGrids)

const svg =
  '<svg xmlns="http://www.w3.org/2000/svg"><foreignObject width="100%" height="100%"><p xmlns="http://www.w3.org/1999/xhtml" style="background:red;margin:0;height:100%">a</p></foreignObject></svg>'

const boxAt = (top: number, left: number, width: number, height: number) => ({
  type: 0,
  top,
  left,
  width,
  height,
})

/** Rows are 21 px high and columns 101 px wide. All of the sheet is selected. */
async function selectAll(snapshot: SheetSnapshot) {
  const { grid } = openGrid(snapshot)
  const url = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }))
  // The blob's address is neither a web address nor one of a raster image, so the export has to
  // draw the picture instead of passing its address on.
  vi.spyOn(grid.getUIBridge(), 'getImageDisplayURL').mockResolvedValue(url)
  vi.spyOn(navigator.clipboard, 'write').mockResolvedValue()
  grid.selectCell(0, 0, grid.sheet!.countRows() - 1, grid.sheet!.countCols() - 1)
  const copy = () => sendClipboardEvent().getData('text/html')
  // While drawings are still being loaded, the plugin leaves the event without data. Each round
  // sends a new one.
  await expect.poll(copy).not.toBe('')
  return { sheet: grid.sheet!, copy }
}

async function copyAll(snapshot: SheetSnapshot): Promise<Document> {
  const { copy } = await selectAll(snapshot)
  return new DOMParser().parseFromString(copy(), 'text/html')
}

/** Made anew for each grid, which takes the cells out. */
const texts = () => ({ 0: { 0: { v: 'a' }, 3: { v: 'b' } }, 4: { 3: { v: 'c' } } })

// A box from 22 to 72 px down and 5 to 185 px across lies in A2:B4, hence 2x3. The one at 186 px
// is a pixel away and still joins it: 5 to 196 makes 191. A box from 20 to 41 px counts for A2,
// though that begins at 21.
it.each<[string, ReturnType<typeof boxAt>[], string[]]>([
  ['in its own cell, also beside a text', [boxAt(2, 5, 30, 15)], ['A1 30x15 1x1']],
  ['in the empty cells that it covers', [boxAt(22, 5, 180, 50)], ['A2 180x50 2x3']],
  ['below the cells where it covers a text', [boxAt(2, 5, 180, 50)], ['below 180x50']],
  ['below the cells where it goes beyond them', [boxAt(22, 250, 400, 50)], ['below 400x50']],
  [
    'as one picture with what it touches',
    [boxAt(22, 5, 180, 50), boxAt(30, 10, 20, 20), boxAt(22, 186, 10, 10)],
    ['A2 191x50 2x3'],
  ],
  [
    'in a cell each, though those of two rows touch',
    [boxAt(20, 5, 30, 21), boxAt(41, 5, 30, 20)],
    ['A2 30x21 1x1', 'A3 30x20 1x1'],
  ],
])('copies a picture %s', async (_, boxes, expected) => {
  const drawing = boxes.map((pos, index) => ({ id: `d${index}`, type: 'img', pos }))
  const page = await copyAll({ cells: texts(), drawing } as SheetSnapshot)
  const found = Array.from(page.images, ({ style, parentElement: place }) => {
    const size = `${Number.parseFloat(style.width)}x${Number.parseFloat(style.height)}`
    if (!(place instanceof HTMLTableCellElement)) return `below ${size}`
    const row = (place.parentElement as HTMLTableRowElement).rowIndex
    // `cellIndex` counts cells in the row's markup, not columns. Both agree here, as the pictures
    // in cells begin in column A.
    return `${'ABCD'[place.cellIndex]}${row + 1} ${size} ${place.colSpan}x${place.rowSpan}`
  })
  expect(found).toEqual(expected)
})

it('copies drawings with text as pictures that other programs take, with their colours', async () => {
  const pos = boxAt(22, 5, 180, 50)
  const page = await copyAll({ cells: texts(), drawing: [{ id: 'd', type: 'img', pos }] } as never)
  const { src } = page.images[0]!
  expect(src).toMatch(/^data:image\/png/)
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  const picture = await createImageBitmap(await (await fetch(src)).blob())
  // Shifts the picture so that its last pixel at the bottom right falls on the only one of the
  // canvas.
  context.drawImage(picture, 1 - picture.width, 1 - picture.height)
  expect([...context.getImageData(0, 0, 1, 1).data]).toEqual([255, 0, 0, 255])
})

it('copies a title that is wider than the cells ahead of them', async () => {
  const drawing = [{ id: 'd', type: 'img', pos: boxAt(2, 5, 600, 30) }]
  const page = await copyAll({ cells: { 3: { 0: { v: 'a' } } }, drawing } as SheetSnapshot)
  const title = page.images[0]!.parentElement!
  expect(title.nextElementSibling).toBe(page.querySelector('table'))
})

it('copies a drawing as high as its rows are now, not when they were selected', async () => {
  const from = { row: 1, col: 0, rowOffset: 0, colOffset: 10 }
  const pos = { type: 2, from, to: { ...from, row: 3, colOffset: 60 } }
  const drawing = [{ id: 'd', type: 'img', pos }]
  const { sheet, copy } = await selectAll({ cells: texts(), drawing } as SheetSnapshot)
  expect(copy()).toContain('height: 42px')
  // The drawing spans rows 1 and 2, so it loses 21 of its 42 px. The picture prepared for the
  // selection no longer fits.
  sheet.getPlugin('orliHideRowCol')!.hideRows(1, 1)
  await expect.poll(copy).toContain('height: 21px')
})
