import { bench, describe } from 'vitest'
import type { Sheet } from '../model/cells/sheet.ts'
import type { CellsJson } from '../model/workbook/snapshot.ts'
import { openWorkbook } from './demo/open-workbook.ts'
import { paintView } from './demo/paint-view.ts'
import { createSampleWorkbook } from './demo/sample-workbook.ts'

const rowCount = 100_000
const colCount = 10
const view = { width: 1000, height: 700 }

/** A table of names and prices, as long as they come. */
function createCells(): CellsJson {
  return Object.fromEntries(
    Array.from({ length: rowCount }, (_, row) => [
      row,
      Object.fromEntries(
        Array.from({ length: colCount }, (_, col) => [
          col,
          col % 3 ? { v: row * 17.5 + col, s: 3 } : { v: `Item ${row}` },
        ]),
      ),
    ]),
  )
}

const snapshot = createSampleWorkbook()
snapshot.sh_1 = { rowCount, colCount, fixedRowTop: 1, fixedColumnLeft: 1, cells: createCells() }
const sheet: Sheet = await openWorkbook(snapshot)

// A frame has 8 ms for this. The plain texts tell how fast the machine is.
describe.each([1, 3])('1000 x 700 px at ratio %i', ratio => {
  const canvas = document.createElement('canvas')
  const render = (firstRow: number) => {
    paintView(canvas, sheet, { ...view, ratio, firstRow })
    finishPixels()
  }
  /** A canvas only notes what is drawn until somebody looks. */
  const finishPixels = () => canvas.getContext('2d')!.getImageData(0, 0, 1, 1)
  let firstRow = 0
  render(firstRow)

  bench('the same texts alone', () => {
    const context = canvas.getContext('2d')!
    context.font = '10pt Arial'
    for (let row = 0; row < 32; row++) {
      for (let col = 0; col < colCount; col++) {
        context.fillText(sheet.getCellTextDesc(row, col)!.v, 100 * col, 21 * row)
      }
    }
    finishPixels()
  })
  bench('full render, standing', () => render(0))
  bench('full render, one row further each time', () => {
    firstRow = (firstRow + 1) % rowCount
    render(firstRow)
  })
})
