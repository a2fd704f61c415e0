/*
 * Loads drawings from snapshot JSON into a sheet with the plugin, then checks the positions and
 * paths that it hands back. The first group covers reading: positions without a type, entries that
 * can't be shown, and pictures that return under their old id. The second edits rows through the
 * plugin's own methods, not through the sheet, and compares anchors before and after.
 */
import { describe, expect, it, vi } from 'vitest'
import type { Sheet } from '../../model/cells/sheet.ts'
import { createSheet } from '../../model/workbook/testing/create-workbook.ts'
import { ChartExpiryDrawingPlugin } from './chart-expiry-drawing-plugin.ts'

function open(drawing: readonly (object | null)[]) {
  const sheet = createSheet({ drawing } as object, [ChartExpiryDrawingPlugin])
  const drawings = sheet.getPlugin('orliDrawingController') as ChartExpiryDrawingPlugin
  return { sheet, drawings }
}

const anchor = (row: number, rowOffset = 0) => ({ row, col: 1, rowOffset, colOffset: 0 })
/**
 * Type 2 has an anchor at both ends. `offset` applies to the end alone, as an end at offset 0
 * doesn't reach into its row.
 */
const between = (from: number, to: number, offset = 0) => ({
  type: 2,
  from: anchor(from),
  to: anchor(to, offset),
})

describe('drawings of a file', () => {
  it('lie on the cells, also where older files count the headers', () => {
    const size = { width: 200, height: 100 }
    // Without a `type` the position counts from the grid's corner, so the headers come off: 125 -
    // 25 = 100 and 150 - 50 = 100.
    const { drawings } = open([{ id: 'a', type: 'img', pos: { top: 125, left: 150, ...size } }])
    expect(drawings.getImagesJSON()).toEqual([
      { id: 'a', path: 'a', position: { type: 0, top: 100, left: 100, ...size } },
    ])
  })

  it('have their picture again when they come back', () => {
    const pos = { type: 0, top: 0, left: 0, width: 9, height: 9 }
    const { drawings } = open([{ id: 'a', type: 'img', path: 'files/1.png', pos }])
    drawings.removeImage('a')
    // Only id and position are passed. The path must come from what the plugin kept on removal, or
    // it would fall back to the id, "a".
    drawings.insertImage('a', pos)
    expect(drawings.getImagesJSON()).toMatchObject([{ path: 'files/1.png' }])
  })

  it('are shown but for those that can not be', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { drawings } = open([
      null,
      { id: 'lost', type: 'img' },
      { id: 'odd', type: 'video', pos: {} },
      { id: 'b', type: 'chart', pos: { type: 7, from: { row: 2.5 }, width: 'x' }, chartObj: {} },
    ])
    expect(drawings.getDataView()).toEqual({
      images: [],
      charts: [
        {
          id: 'b',
          position: {
            type: 2,
            from: { row: 3, col: 0, rowOffset: 0, colOffset: 0 },
            to: { row: 0, col: 0, rowOffset: 0, colOffset: 0 },
          },
        },
      ],
    })
    // Only "lost" throws, for want of a position. `null` is filtered out before loading, and the
    // unknown type "video" is passed over silently.
    expect(warn).toHaveBeenCalledOnce()
    warn.mockRestore()
  })
})

describe('drawings on cells', () => {
  const insert = (plugin: ChartExpiryDrawingPlugin) =>
    plugin.modifyDrawingsByInsertRowCol('row', 5, 2)
  const remove = (plugin: ChartExpiryDrawingPlugin) =>
    plugin.modifyDrawingsByRemoveRowCol('row', 3, 4)
  // Rows 2 and 3 change places with rows 4 to 6, so the first block goes down by 3 and the second
  // up by 2.
  const move = (plugin: ChartExpiryDrawingPlugin) =>
    plugin.modifyDrawingsByMoveRowCol('row', 2, 2, 3, false)

  it.each([
    ['two rows inserted at 5', insert, between(5, 8), between(7, 10)],
    ['two rows inserted where it ends', insert, between(1, 5), between(1, 5)],
    ['two rows inserted a little before its end', insert, between(1, 5, 4), between(1, 7, 4)],
    ['rows 3 to 6 removed, with all of it', remove, between(4, 5), undefined],
    ['rows 3 to 6 removed, with its end', remove, between(2, 5, 9), between(2, 3)],
    ['rows 3 to 6 removed above it', remove, between(9, 11), between(5, 7)],
    ['its rows moved down', move, between(2, 3), between(5, 6)],
    ['its rows moved up by others', move, between(4, 6), between(2, 4)],
  ])('go with %s', (_, edit, before, after) => {
    const { drawings } = open([{ id: 'a', type: 'img', pos: before }])
    edit(drawings)
    // A removed drawing is looked up as null, which `?.` turns into the expected undefined.
    expect(drawings.getImageById('a')?.getPosition()).toEqual(after)
  })

  it('keep their size with one anchor, and their place with none', () => {
    const size = { width: 30, height: 400 }
    const { sheet, drawings } = open([
      { id: 'one', type: 'img', pos: { type: 1, from: anchor(4, 9), ...size } },
      { id: 'none', type: 'img', pos: { type: 0, top: 90, left: 5, ...size } },
    ])
    const resized: string[] = []
    sheet.addHook('afterResizeImage', (_: Sheet, id: string) => resized.push(id))
    remove(drawings)
    expect(drawings.getImageById('one')!.getPosition()).toEqual({
      type: 1,
      from: anchor(3),
      ...size,
    })
    // A drawing without anchors is skipped before any resize, so its hook doesn't run.
    expect(resized).toEqual(['one'])
  })
})
