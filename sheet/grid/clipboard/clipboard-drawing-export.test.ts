/*
 * Copies a drawing from a small open grid and reads the markup back through the browser's own
 * parser, so that the tests see what a program that pastes it would. `copyDrawing` does this for
 * both kinds.
 */
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import { exportActiveDrawing } from './clipboard-drawing-export.ts'

beforeAll(() => loadChartLibrary())
afterEach(closeGrids)

function copyDrawing(type: 'img' | 'chart') {
  const position = { type: 0, top: 0, left: 0, width: 60, height: 30 }
  const drawing = { id: 'd', type, pos: position, chartObj: { displayRange: 'A1:B2' } }
  const cells = { 0: { 1: { v: 'x' } }, 1: { 0: { v: 'One' }, 1: { v: 3 } } }
  const { grid } = openGrid({ cells, drawing: [drawing] } as SheetSnapshot)
  // The quotes would end the `src` attribute early if they weren't escaped; once parsed, the
  // address has them as `%22`.
  vi.spyOn(grid.getUIBridge(), 'getImageExternalURLSync').mockReturnValue('https://a.example/"i"')
  const drawings = grid.getPlugin('orliDrawingController')!
  const getter = type === 'img' ? 'getActiveImage' : 'getActiveChart'
  // Stands in for a selection: the export takes only the `id` from this view and finds the drawing
  // in the model.
  vi.spyOn(drawings, getter).mockReturnValue(drawings.getViewById('d') as never)
  const page = new DOMParser().parseFromString(exportActiveDrawing(grid)!, 'text/html')
  const { src, style, dataset } = page.querySelector('img')!
  return { src, size: [style.width, style.height], marks: { ...dataset } }
}

it('gives a picture by an address that others can load', () => {
  expect(copyDrawing('img')).toEqual({
    src: 'https://a.example/%22i%22',
    size: ['60px', '30px'],
    marks: { orliPosType: '0' },
  })
})

it('gives a chart as a framed picture, and what it was made of', async () => {
  const { src, size, marks } = copyDrawing('chart')
  // The frame adds 1px on each side: 60 + 2 and 30 + 2.
  expect(size).toEqual(['62px', '32px'])
  expect(JSON.parse(marks.orliChartInfo!)).toMatchObject({ sheetId: 'sh_1', chartId: 'd' })
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.drawImage(await createImageBitmap(await (await fetch(src)).blob()), 0, 0)
  // The corner pixel belongs to the frame, so it has `frameColor`, #929496, fully opaque.
  expect([...context.getImageData(0, 0, 1, 1).data]).toEqual([0x92, 0x94, 0x96, 255])
})
