/*
 * Paints on a real canvas and checks the result in two ways. Where edges matter, the tests read
 * back pixels; where the placing of text matters, they spy on `_drawTextLine`, which still paints,
 * and compare the x and top it was given. The last groups need no canvas: they ask for the order
 * of a line's fragments, the font of a fragment or the alignment of a cell. Every drawer is new to
 * its test, so no ink or recorded call carries over from another.
 */
import { describe, expect, it, vi } from 'vitest'
import { layoutCellText } from '#office/text/cells/cell-text.ts'
import { TextBlock, TextFragment, TextLine } from '#office/text/cells/text-block.ts'
import { CellBackDesc } from '../cell/cell-back-desc.ts'
import { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { CellTextDesc, CellValueKind } from '../cell/cell-text-desc.ts'
import { FontRecord } from '../model/style/part-records.ts'
import { CanvasDrawer } from './canvas-drawer.ts'
import { finalCellFont } from './final-cell-font.ts'
import { getVisualFragments } from './visual-fragments.ts'

/**
 * The canvas is 100 px wide and high at every scale, so tests give bounds in px, while pixels are
 * read back in device pixels.
 */
function createDrawer(scale = 1, rtl = false): CanvasDrawer {
  const canvas = document.createElement('canvas')
  canvas.width = 100 * scale
  canvas.height = 100 * scale
  return new CanvasDrawer(canvas, { scale, rtl })
}

/** The red parts of a column of device pixels, from 0 to 255. */
function readRed({ context }: CanvasDrawer, x: number, from: number, to: number): number[] {
  const { data } = context.getImageData(x, from, 1, to - from)
  // Each pixel has four bytes, red first, so the red of pixel 3 is at index 12.
  return Array.from({ length: to - from }, (_, at) => data[4 * at]!)
}

// The edge is at 21 px. At ratio 1 the line fills row 20, at 2 rows 40 and 41, just before 42. At
// 2.625 the edge falls at 55.125, and the line fills rows 52 to 54.
describe('a line between two rows', () => {
  it.each([
    [1, 18, [0, 0, 255, 0]],
    [2, 39, [0, 255, 255, 0]],
    // Whole pixels of the screen, where the line would cover parts of four.
    [2.625, 51, [0, 255, 255, 255, 0]],
  ])('stands in the last pixel of the upper row, sharp at ratio %f', (scale, from, reds) => {
    const drawer = createDrawer(scale)
    const back = new CellBackDesc()
    back.setTopBorder('#FF0000')
    drawer.drawCellBorder(back, { x: 0, y: 21, width: 50, height: 21 })
    expect(readRed(drawer, 5, from, from + reds.length)).toEqual(reds)
  })
})

it('leaves no gap between neighbours at any ratio', () => {
  // At 1.3 the rows meet at 27.3 and 54.6, between device pixels. The third ends at 81.9, so the
  // 80 pixels read all lie within the three fills.
  const drawer = createDrawer(1.3)
  for (let y = 0; y < 63; y += 21) drawer.fillBound({ x: 0, y, width: 50, height: 21 }, '#FF0000')
  expect(new Set(readRed(drawer, 5, 0, 80))).toEqual(new Set([255]))
})

it('keeps the name of a narrow column out of its neighbours', () => {
  const drawer = createDrawer()
  const bound = { x: 20, y: 0, width: 6, height: 24 }
  // The same object has to serve as both bounds: that is how `drawHeaderText` knows a header that
  // shows as a whole. It must still clip here, as four letters of 12 px are wider than 6 px.
  drawer.drawHeaderText('ABCD', bound, bound, '#FF0000')
  const reds = Array.from({ length: 40 }, (_, x) => readRed(drawer, x, 0, 24).some(Boolean))
  expect(reds.slice(0, 20)).not.toContain(true)
  expect(reds.slice(20, 26)).toContain(true)
  expect(reds.slice(26)).not.toContain(true)
})

// The width is a fifteenth of the letters' size in px, rounded, and at least 1. 10 pt are 13.3 px
// and give 0.89, so 1; 18 pt are 24 px and give 1.6, so 2; 34 pt are 45.3 px and give 3.02, so 3.
it.each([
  [10, 1],
  [18, 2],
  [34, 3],
])('underlines a text of %i pt with %i px', (size, width) => {
  const drawer = createDrawer()
  drawer.drawDecoration(50, 0, 20, '#FF0000', size)
  // A row with even a little red counts, so a line lying across the edge of a pixel would be found
  // too thick.
  expect(readRed(drawer, 5, 40, 60).filter(Boolean)).toHaveLength(width)
  // y is the lower edge of the line: row 49 is the last one painted, whatever the width.
  expect(readRed(drawer, 5, 49, 51)).toEqual([255, 0])
})

describe('a text that does not lie straight', () => {
  /** The first and the last column and row with anything painted. */
  function findInk({ context, canvas }: CanvasDrawer) {
    const { width } = canvas
    const { data } = context.getImageData(0, 0, width, canvas.height)
    // Looks at the fourth byte, the opacity, so that the colour doesn't matter and the faint edges
    // of letters are passed over. Pixel 250 of a canvas 100 wide is then column 50, row 2.
    const painted = Array.from({ length: data.length / 4 }, (_, at) => at).filter(
      at => data[4 * at + 3]! > 100,
    )
    const columns = painted.map(at => at % width)
    const rows = painted.map(at => Math.floor(at / width))
    return [Math.min(...columns), Math.max(...columns), Math.min(...rows), Math.max(...rows)]
  }

  const cell = { x: 0, y: 0, width: 100, height: 100 }
  // Rotated and shrunk texts both take the path through `drawTurnedText`, and are clipped to the
  // cell, which here is the whole canvas.
  const drawText = (text: string, look: Partial<CellForeDesc>) => {
    const drawer = createDrawer()
    const font = new FontRecord().assign({ size: 12 })
    const fore = new CellForeDesc(layoutCellText(text, { font }, undefined))
    drawer.drawCellText(Object.assign(fore, look), cell, cell)
    return findInk(drawer)
  }

  it('begins at the bottom when it runs up, at the top when it runs down', () => {
    // Of this text only the beginning is seen.
    const text = `M${'\u00a0'.repeat(9)}`
    // The spaces make the text long without leaving ink, so the place of the M tells which end the
    // text starts from.
    const [left, right, top] = drawText(text, { rotation: 90, valign: 'bottom' })
    expect([left! >= 4, right! < 25, top! > 70]).toEqual([true, true, true])
    const bottom = drawText(text, { rotation: -90, valign: 'top' })[3]
    expect(bottom).toBeLessThan(30)
  })

  it('stands with its foot in the middle of its cell when it leans', () => {
    const look = { rotation: 45, valign: 'bottom', halign: 'center' } as const
    // If the middle of the text were centred instead, its ink would reach about as far to the left
    // of 50 as to the right.
    const [left, right] = drawText('MMM', look)
    expect([left! > 42, left! < 55, right! > 65]).toEqual([true, true, true])
  })

  it('is as small as its cell asks for', () => {
    // Thirty letters of 16 px are far wider than the cell. The ink has to come close to both
    // sides, so a text made smaller than needed fails as well.
    const [left, right] = drawText('M'.repeat(30), { shrinks: true })
    expect([left! >= 3, left! < 8, right! > 90, right! < 97]).toEqual([true, true, true, true])
  })
})

it('writes a text as often as the cell has room for all of it', () => {
  const drawer = createDrawer()
  // The method can't be private with `#`, or the spy could not replace it.
  const drawLine = vi.spyOn(drawer, '_drawTextLine')
  const text = layoutCellText('=-', { font: new FontRecord().assign({ size: 12 }) }, undefined)
  const fore = Object.assign(new CellForeDesc(text), { repeats: true })
  const width = text.getWidth()
  // The first room holds three copies and leaves out the half one. The second is too small even
  // for one, which is written all the same: that is the fourth call, at 4 again.
  for (const room of [3.5 * width + 9, 0.5 * width]) {
    drawer.drawCellText(
      fore,
      { x: 0, y: 0, width: room, height: 21 },
      { x: 0, y: 0, width: room, height: 21 },
    )
  }
  expect(drawLine.mock.calls.map(([x]) => x)).toEqual([4, 4 + width, 4 + 2 * width, 4])
})

it.each([false, true])('repeats a text only where the canvas is (rtl: %s)', rtl => {
  const drawer = createDrawer(1, rtl)
  const drawLine = vi.spyOn(drawer, '_drawTextLine')
  const text = layoutCellText('-1', { font: new FontRecord().assign({ size: 12 }) }, undefined)
  // The canvas shows 100 px of a cell three million wide. It isn't in the cell's middle, so with
  // rtl the part that shows lies elsewhere along the text's own direction than it does without.
  const cell = { x: -1e6, y: 0, width: 3e6, height: 21 }
  // As many copies as cover the canvas, and a few that stick out at its ends. Filling the cell
  // would take thousands of times more.
  const most = 100 / text.getWidth() + 3
  drawer.drawCellText(Object.assign(new CellForeDesc(text), { repeats: true }), cell, cell)
  expect(drawLine.mock.calls.length).toBeGreaterThan(most - 4)
  expect(drawLine.mock.calls.length).toBeLessThan(most)
  // Without this the repeated copies would count towards the filling as well.
  drawLine.mockClear()
  const fill = { at: 0, char: '-' }
  drawer.drawCellText(Object.assign(new CellForeDesc(text), { fill }), cell, cell)
  expect(drawLine.mock.calls.length).toBeGreaterThan(10)
  expect(drawLine.mock.calls.length).toBeLessThan(50)
})

it('writes the lines of a repeated text below each other', () => {
  const drawer = createDrawer()
  const drawLine = vi.spyOn(drawer, '_drawTextLine')
  const text = layoutCellText('a\nb', { font: new FontRecord().assign({ size: 12 }) }, undefined)
  // There is no room for a second copy beside the first, so the first two calls are the two lines
  // of one copy.
  const cell = { x: 0, y: 0, width: text.getWidth(), height: 42 }
  drawer.drawCellText(Object.assign(new CellForeDesc(text), { repeats: true }), cell, cell)
  const [first, second] = drawLine.mock.calls.map(([, top]) => top)
  expect(second! - first!).toBeGreaterThan(10)
})

it('keeps the sign of a currency off the number in a narrow cell', () => {
  const drawer = createDrawer()
  const drawLine = vi.spyOn(drawer, '_drawTextLine')
  const text = layoutCellText('$1,234', { font: new FontRecord().assign({ size: 12 }) }, undefined)
  const fore = Object.assign(new CellForeDesc(text), { fill: { at: 1, char: ' ' } })
  const placesIn = (width: number) => {
    drawLine.mockClear()
    const cell = { x: 0, y: 0, width, height: 21 }
    drawer.drawCellText(fore, cell, cell)
    // The filling is cut in after one character, so the first call draws `$` and the second
    // `1,234`. The gap runs from the sign's right edge to the number's left.
    const [[sign, , { width: signWidth }], [number]] = drawLine.mock.calls as [
      Parameters<typeof drawer._drawTextLine>,
      Parameters<typeof drawer._drawTextLine>,
    ]
    return { sign, gap: number - sign - signWidth }
  }
  expect(placesIn(90).sign).toBe(4)
  // With only 5 px to spare the sign gives up its usual distance of 4 from the edge, and the two
  // parts touch but don't overlap.
  const narrow = placesIn(text.getWidth() + 5)
  expect(narrow.sign).toBeLessThan(1)
  expect(narrow.gap).toBeCloseTo(0)
})

it('puts numbers where right-to-left text has them', () => {
  // Each fragment's text is its index, so the result reads as the order from left to right. Odd
  // levels run right to left. For 0, 1, 2 the run from level 1 up is turned round as a whole,
  // which gives 021; a single fragment, as in 0, 1, 0, stays where it is.
  const order = (levels: number[]) => {
    const line = new TextLine({ height: 16, lineBoxAscent: 12 })
    for (const [at, level] of levels.entries()) {
      line.addTextFragment(new TextFragment(String(at), 1, null, level))
    }
    return getVisualFragments(line)
      .map(fragment => fragment.getText())
      .join('')
  }
  expect(
    [
      [0, 1, 2],
      [1, 2, 1],
      [1, 2],
      [0, 1, 0],
    ].map(order),
  ).toEqual(['021', '210', '10', '012'])
})

describe('the look of a text', () => {
  const fragment = new TextFragment('x', 8)
  const describeText = (kind: CellValueKind, isLink = false, color?: string): CellTextDesc =>
    Object.assign(new CellTextDesc(), { t: kind, l: isLink, c: color })

  it('takes the colour that says most', () => {
    const fore = new CellForeDesc(new TextBlock())
    fore.font = new FontRecord()
    const colors = [finalCellFont(fore, fragment).color]
    // Changes pile up on the same cell: each colour must win over all those set before it.
    const addAndRead = (change: Partial<CellForeDesc>) => {
      Object.assign(fore, change)
      colors.push(finalCellFont(fore, fragment).color)
    }
    addAndRead({ tableFont: { color: '111111' } })
    addAndRead({ font: new FontRecord().assign({ color: '222222' }) })
    fore.setTextDesc(describeText(CellValueKind.NUM, false, '333333'))
    // Changes nothing, and only reads the colour that `setTextDesc` brought in.
    addAndRead({})
    addAndRead({ cfStyle: { color: '444444' } })
    expect(colors).toEqual(['#000000', '#111111', '#222222', '#333333', '#444444'])
  })

  it('shows a link, in its own colour if it has one', () => {
    const fores = [new FontRecord(), new FontRecord().assign({ color: '222222' })].map(font => {
      const fore = new CellForeDesc()
      fore.font = font
      fore.setTextDesc(describeText(CellValueKind.TEXT, true))
      return finalCellFont(fore, fragment)
    })
    expect(fores).toMatchObject([
      { color: '#0086E5', underline: true },
      { color: '#222222', underline: true },
    ])
  })

  it('is aligned by what it is, by the cell, or beside a fold button', () => {
    const fore = new CellForeDesc(new TextBlock('rtl'))
    const aligned = [fore.halign]
    fore.setTextDesc(describeText(CellValueKind.NUM))
    aligned.push(fore.halign)
    fore.setTextDesc(describeText(CellValueKind.BOOL))
    aligned.push(fore.halign)
    // Replaces the centre that the boolean had, although the text is still one.
    fore.setAlignmentStyle({ halign: 'right', valign: null })
    aligned.push(fore.halign)
    const button = { collapsed: false, disabled: true }
    // The cell still asks for the right, so `left` shows that the fold button outranks it.
    fore.fold = button
    aligned.push(fore.halign)
    fore.fold = { ...button, isMirrored: true }
    aligned.push(fore.halign)
    expect(aligned).toEqual(['right', 'right', 'center', 'right', 'left', 'right'])
  })
})
