/*
 * Paints small sheets and checks what comes out: colours read back from single pixels, the render
 * info of a cell (its text, bounds and lines) and the row heights that the sheet holds afterwards.
 * A snapshot, the rows and columns in view and some options go into `renderSheet`, which gives
 * back the renderer, the sheet and `colorAt`. Cells beside the view still matter, since texts run
 * in from them and rows grow with them, so many cases draw the same snapshot again with other
 * columns in view. Expected numbers rest on columns of 60 px and rows of 21 px unless a snapshot
 * sets its own.
 */
import { describe, expect, it, vi } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { StyleJson } from '../model/style/style-json.ts'
import type { CellsJson, SheetSnapshot } from '../model/workbook/snapshot.ts'
import { renderSheet } from './testing/render-sheet.ts'

/**
 * Must stay wider than three columns of 60 px, since the cases below expect it to fill 180 px and
 * still be cut.
 */
const long = 'A text that is much too long for one of these cells'
/**
 * Bounds and pixels count from the corner of the canvas, so cells begin this far in wherever
 * headers are drawn.
 */
const header = { x: 50, y: 25 }
/**
 * In this mode the arrows of validation lists still stop a text, but the buttons of a filter do
 * not, as those count in the mode 'normal' alone.
 */
const withHeader = { includeHeader: true, mode: 'history' } as const

/** One row of cells; null is none. */
function row(...values: (string | number | boolean | null)[]): SheetSnapshot {
  // A null gives no entry at all, so the cell is not stored; this differs from a stored cell whose
  // value is null, which a case below writes out by hand.
  const cells = values.flatMap((v, col) => (v === null ? [] : [[col, { v }]]))
  return { cells: { 0: Object.fromEntries(cells) } }
}

// Cells turned by 45 degrees lean to the right as they rise, by as much as their height. In a row
// of 60 px the upper edge is therefore about 60 px further right than the foot, and the middle,
// where most samples are taken, about 30 px.
describe('a cell with slanting text between lines', () => {
  // Whatever leans is red and green here, and stands upright in blue and yellow.
  const styles: StyleJson = {
    fills: [{ bg: '00FF00' }, { bg: 'FFFF00' }],
    alignments: [{ rotation: 45 }],
    borders: [
      { b: ['#FF0000', '#FF0000', null, '#FF0000'] },
      { b: [null, null, null, '#0000FF'] },
      { b: [null, '#FFFFFF', null, '#FFFFFF'] },
    ],
    styles: [
      [0, 0, 1, 1, 1, 0, 0],
      [0, 0, 0, 1, 1, 0, 0],
      [0, 0, 2, 0, 2, 0, 0],
      [0, 0, 0, 1, 3, 0, 0],
    ],
  }
  // Cells name their style counting from 1. Inside a style, the second to sixth numbers pick a
  // font, fill, alignment, border and number format, also from 1, with 0 for none. The four
  // colours of a border are its upper, right, lower and left line.
  const [filled, unfilled, upright, unseenLines] = [1, 2, 3, 4]
  const draw = (
    cells: CellsJson[number],
    cols = [0, 1, 2],
    options: Parameters<typeof renderSheet>[3] = {},
  ) =>
    renderSheet({ rows: { 0: { h: 60 } }, cells: { 0: cells } }, [0], cols, { styles, ...options })

  // All columns are 60 px wide, and the second begins at 61: at half its height, it lies 30 px further right.

  it('leans its sides and its fill, also from a column that is scrolled out', () => {
    const { colorAt } = draw({ 1: { v: '', s: filled } })
    // The cell stands on 60 to 120, so at half height it covers about 90 to 150: 100 and 140 are
    // inside, while 70 lies in its upright box but not in the leaning one.
    expect([70, 100, 140, 160].map(x => colorAt(x, 31))).toEqual([
      'ffffff',
      '00ff00',
      '00ff00',
      'ffffff',
    ])
    // With column 2 first in view, the cell stands on -60 to 0 and covers about -30 to 30 at half
    // height. Its fill has to be drawn although its own column is not.
    const scrolled = draw({ 1: { v: '', s: filled } }, [2, 3])
    expect([20, 40].map(x => scrolled.colorAt(x, 31))).toEqual(['00ff00', 'ffffff'])
  })

  it('leans as a whole when it is merged', () => {
    const drawMerged = (cols: readonly number[]) => {
      const rows = { 0: { h: 30 }, 1: { h: 30 } }
      const cells = { 0: { 1: { v: '', s: filled } } }
      return renderSheet({ rows, cells, mergeCells: [[0, 1, 1, 2]] }, [0, 1], cols, { styles })
    }
    const { colorAt } = drawMerged([0, 1, 2, 3])
    // The merged cell is 120 px wide and as high as both rows, so it leans by 30 px at the middle
    // of the whole, not of each row: 60 to 180 becomes about 90 to 210.
    expect([85, 95, 205, 215].map(x => colorAt(x, 31))).toEqual([
      'ffffff',
      '00ff00',
      '00ff00',
      'ffffff',
    ])
    const scrolled = drawMerged([3, 4])
    // Here the merged cell stands on -120 to 0, and its right side reaches to about 30 at half
    // height.
    expect([20, 40].map(x => scrolled.colorAt(x, 31))).toEqual(['00ff00', 'ffffff'])
  })

  it('leaves the cell beside it its own fill and lines', () => {
    const { colorAt } = draw({ 1: { v: '', s: unfilled }, 2: { v: '', s: upright } })
    // The leaning cell would reach to 150 at this height. The neighbour's left line at 120 and its
    // fill at 135 are still seen, because the first cell has no fill to lay over them.
    expect([100, 120, 135].map(x => colorAt(x, 31))).toEqual(['ffffff', '0000ff', 'ffff00'])
  })

  it('has its upper line also in the first row, where headers cover the place above it', () => {
    const { colorAt } = draw({ 1: { v: '', s: filled } }, undefined, withHeader)
    const { x, y } = header
    // At the upper edge the lean is the full 60 px, so the line runs from about 120 to 180 instead
    // of 60 to 120. A sample at 110 would be red if the line stood right above the foot of the
    // cell.
    expect([110, 130, 170].map(at => colorAt(x + at, y))).toEqual(['ffffff', 'ff0000', 'ff0000'])
  })

  it.each([60, 30])('has its text between its sides when it is %i px wide', width => {
    const cells = { 0: { 0: { v: 'HHHHHHH', s: unseenLines } } }
    const snapshot = { global: { w: width }, rows: { 0: { h: 60 } }, cells }
    const { colorAt } = renderSheet(snapshot, [0], [0, 1, 2, 3], { styles, gridColor: null })
    const colors = new Set<string>()
    // Walks up both slanting sides, one px to the right for each px of height. The lines there are
    // white and the grid is off, so another colour in the set can only come from a letter that
    // touches a side. The ends are left out, where the rows meet.
    for (let rise = 3; rise < 55; rise++) {
      for (const foot of [1, 1 + width]) colors.add(colorAt(foot + rise, 61 - rise))
    }
    expect([...colors]).toEqual(['ffffff'])
  })
})

describe('a text that is too wide', () => {
  const clipOf = (
    snapshot: SheetSnapshot,
    col: number,
    cols = [0, 1, 2, 3],
    options: Parameters<typeof renderSheet>[3] = {},
  ) => {
    const { renderer } = renderSheet(snapshot, [0], cols, { ...withHeader, ...options })
    const info = renderer.getRenderInfo(0, col)!
    const clip = info.textClipBound
    // Measured from the first column in view instead of the canvas, so that [0, 180] reads as
    // three whole columns. Null means that the text has no clip of its own.
    return clip ? [clip.x - header.x, clip.width] : null
  }

  it('runs over empty cells up to the next value, without lines between', () => {
    expect(clipOf(row(long, null, null, 1), 0)).toEqual([0, 180])
    const { renderer } = renderSheet(row(long, null, null, 1), [0], [0, 1, 2, 3], withHeader)
    const lines = [0, 1, 2].map(col => renderer.getRenderInfo(0, col)!.backInfo.borderRightColor)
    // The lines at the right of the first two cells lie under the text and are painted white. The
    // third cell is the last one that the text covers, so its right line, beside the value, is not
    // replaced.
    expect(lines).toEqual(['#FFFFFF', '#FFFFFF', null])
  })

  it.each([
    [false, '#FFFFFF'],
    [true, '#FF0000'],
  ])('lies over the lines of cells that are kept (%s) below it', (keepsLines, color) => {
    const styles = {
      borders: [{ b: [null, '#FF0000', null, null] }],
      styles: [[0, 0, 0, 0, 1, 0, 0]],
    } as const
    const snapshot = { global: { keepsLines }, cells: { 0: { 0: { v: long, s: 1 } } } }
    const { renderer } = renderSheet(snapshot, [0], [0, 1, 2], { ...withHeader, styles })
    const lines = [0, 1].map(col => renderer.getRenderInfo(0, col)!.backInfo.borderRightColor)
    // The grid isn't kept.
    expect(lines).toEqual([color, '#FFFFFF'])
  })

  it('takes no line away while it still stays in its cell', () => {
    const styles = {
      alignments: [{ halign: 'center' }],
      borders: [{ b: [null, '#FF0000', null, null] }],
      styles: [[0, 0, 0, 1, 1, 0, 0]],
    } as const
    const drawIn = (w: number) => {
      const cells = { 0: { 1: { v: 'Amount paid', s: 1 } } }
      // Spans of columns count from 1, unlike the keys of cells: this one sets the width of column
      // 1, which holds the text.
      const snapshot = { cells, colSpans: [{ start: 2, end: 2, w }] }
      const { renderer } = renderSheet(snapshot, [0], [0, 1, 2], { ...withHeader, styles })
      return renderer.getRenderInfo(0, 1)!
    }
    // At 200 px the text fits, which gives its natural width. A column of exactly that width still
    // holds it and keeps the red line; with one px less it runs out, and the line turns white.
    const width = drawIn(200).foreInfo!.text!.getWidth()
    const lines = [width, width - 1].map(w => drawIn(w).backInfo.borderRightColor)
    expect(lines).toEqual(['#FF0000', '#FFFFFF'])
  })

  it('runs to the side that it is not aligned to', () => {
    const styles = {
      alignments: [{ halign: 'right' }, { wrap: 'clip' }],
      styles: [
        [0, 0, 0, 1, 0, 0, 0],
        [0, 0, 0, 2, 0, 0, 0],
      ],
    } as const
    const styled = (s: number) => ({ cells: { 0: { 2: { v: long, s } } } })
    // Column 2 aligned to the right runs left over columns 1 and 0, hence 0 to 180 again.
    expect(clipOf(styled(1), 2, undefined, { styles })).toEqual([0, 180])
    expect(clipOf(styled(2), 2, undefined, { styles })).toBeNull()
    // In a sheet from right to left, the earlier columns lie to the right on the screen, where a
    // text without an alignment of its own runs. Bounds stay in unmirrored sheet pixels, so the
    // result is the same.
    expect(clipOf({ ...row(null, null, long), rightToLeft: true }, 2)).toEqual([0, 180])
  })

  it('runs over indented cells, and out of them, as if they had no indent', () => {
    const styles = {
      alignments: [{ halign: 'right', indent: 1 }],
      styles: [[0, 0, 0, 1, 0, 0, 0]],
    } as const
    // The second cell is stored for its style alone. A null value counts as empty, so it does not
    // stop the text, and its indent does not shorten the clip either.
    const over = { cells: { 0: { 0: { v: long }, 1: { v: null, s: 1 }, 3: { v: 1 } } } }
    expect(clipOf(over, 0, undefined, { styles })).toEqual([0, 180])
    const outOf = { cells: { 0: { 2: { v: long, s: 1 } } } }
    expect(clipOf(outOf, 2, undefined, { styles })).toEqual([0, 180])
  })

  itInTestFonts('yields the room that an earlier text needs, wherever that one begins', () => {
    const styles = {
      alignments: [{ halign: 'right' }, { halign: 'center' }],
      styles: [
        [0, 0, 0, 1, 0, 0, 0],
        [0, 0, 0, 2, 0, 0, 0],
      ],
    } as const
    // The first text runs right from column 0, and the second runs left from column 3, so both
    // want columns 1 and 2.
    const facing = (first: string, s: number) => ({
      cells: { 0: { 0: { v: first }, 3: { v: long, s } } },
    })
    // The long text needs all of columns 1 and 2, which leaves the later one its own 60 px from
    // 180. The shorter one reaches 48 px past its cell; 48 is less than the 60 px of column 1, so
    // the rest is free from 60 + 48 = 108 up to 240, which is 132 px.
    const clips = [facing(long, 1), facing(long, 2), facing('Wider than a cell', 1)].map(cells =>
      clipOf(cells, 3, undefined, { styles }),
    )
    expect(clips).toEqual([
      [180, 60],
      [180, 60],
      // The rest of the cell that the earlier one ends in
      [108, 132],
    ])
    // The first cell is scrolled out.
    const clipIn = (shift: number) =>
      clipOf(facing('Wider than a cell', 1), 3, [1, 2, 3], { styles, bottomRightOffsetX: shift })
    expect(clipIn(0)).toEqual([48, 132])
    // So is all that the earlier one takes of the second cell.
    expect(clipIn(-50)).toEqual([0, 130])
    // Or the later one begins beside the view.
    expect(clipOf(facing('Wider than a cell', 1), 1, [0, 1], { styles })).toEqual([108, 12])
  })

  it.each(['history', 'print'] as const)(
    'runs over the head of a filter without a button (%s)',
    mode => {
      // The range makes row 0 the head and covers columns 0 and 1. With a button in column 1 the
      // number would find no free room beside it, and could not be written in full.
      const filter = { id: 'f', range: [0, 0, 2, 1], enabled: true, filters: [] }
      const styles: StyleJson = {
        numberFormats: [{ fc: '#,##0.00' }],
        styles: [[0, 0, 0, 0, 0, 1, 0]],
      }
      const snapshot = { cells: { 0: { 0: { v: 1234567, s: 1 } } }, filter } as SheetSnapshot
      const { renderer } = renderSheet(snapshot, [0], [0, 1, 2], { mode, styles })
      const [line] = renderer.getRenderInfo(0, 0)!.foreInfo!.text!
      expect(line!.fragments[0]!.getText()).toBe('1,234,567.00')
    },
  )

  it('is squeezed where little is missing, and no neighbour gives room', () => {
    const widthOf = (w: number, neighbour: string | null) => {
      const snapshot = { ...row('Categories', neighbour), colSpans: [{ start: 1, end: 1, w }] }
      const { foreInfo } = renderSheet(snapshot, [0], [0, 1], withHeader).renderer.getRenderInfo(
        0,
        0,
      )!
      // The width as drawn: the squeeze is a factor on the natural width.
      return foreInfo!.text!.getWidth() * foreInfo!.squeeze
    }
    const whole = widthOf(200, null)
    // In a column just as wide as the text, a neighbour with a value forces it into 5 px less,
    // while an empty one lets it keep its full width and run over.
    expect([widthOf(whole, 'x'), widthOf(whole, null)]).toEqual([whole - 5, whole])
    // At half the width too much would have to go, so the text is not squeezed at all.
    expect(widthOf(whole / 2, 'x')).toBe(whole)
  })

  const formats = [{ fc: '#,##0.00' }, { fc: 'yyyy-mm-dd' }]
  // The neighbour 'x' leaves no room to run over. Without a format (0), digits are rounded away or
  // an exponent is used until the number fits. A format fixes the digits, so a number too wide for
  // it becomes a row of # signs instead of a wrong-looking part of itself, and 99.5 shows that one
  // that fits is left alone.
  itInTestFonts.each([
    [1.666666666667, 0, '1.66667'],
    [-0.000012345, 0, '-1.2E-05'],
    [123456789012, 0, '1.2E+11'],
    [1234567.8, 0, '1234568'],
    [1234567, 1, '######'],
    [44260, 2, '######'],
    [99.5, 1, '99.50'],
  ])('is never cut when it is a number: %d', (v, format, text) => {
    const styles = { numberFormats: formats, styles: [[0, 0, 0, 0, 0, format, 0]] } as const
    const snapshot = { cells: { 0: { 0: { v, s: 1 }, 1: { v: 'x' } } } }
    const { renderer } = renderSheet(snapshot, [0], [0, 1], { ...withHeader, styles })
    const [line] = renderer.getRenderInfo(0, 0)!.foreInfo!.text!
    expect(line!.fragments[0]!.getText()).toBe(text)
  })

  itInTestFonts(
    'is shorter when it is a date or a time as its reader writes it, and its author had less',
    () => {
      // The default, 44260, is the serial number of 5 March 2021, so day and month differ and a
      // swap would be noticed.
      const textOf = (fc: string, v = 44260) => {
        const styles = { numberFormats: [{ fc }], styles: [[0, 0, 0, 0, 0, 1, 0]] } as const
        const snapshot = { cells: { 0: { 0: { v, s: 1 }, 1: { v: 'x' } } } }
        const prepare = (sheet: Sheet) => {
          // The pattern for short dates is replaced before the sheet is painted; the result must
          // not hang on the locale that the tests happen to run in.
          const locale = sheet.getWorkbook().getLocale()
          const data = { ...locale.getData(), short_date: 'dd/mm/yyyy' }
          vi.spyOn(locale, 'getData').mockReturnValue(data)
        }
        const { renderer } = renderSheet(snapshot, [0], [0, 1], { ...withHeader, styles, prepare })
        const [line] = renderer.getRenderInfo(0, 0)!.foreInfo!.text!
        return line!.fragments[0]!.getText()
      }
      // The first pattern equals the reader's, so it may lose its leading zeros. The second has
      // month and day the other way round, and 5/3/2021 would be read as another day, so it gives
      // way to # signs.
      expect([textOf('dd/mm/yyyy'), textOf('mm/dd/yyyy')]).toEqual(['5/3/2021', '######'])
      // These two codes ask for the date and the time in the reader's own form. The long date
      // falls back to the short one, and 0.5625 of a day is 13.5 hours, written without AM or PM.
      expect(textOf('[$-F800]dddd\\,\\ mmmm\\ dd\\,\\ yyyy')).toBe('5/3/2021')
      expect(textOf('[$-F400]h:mm:ss\\ AM/PM', 0.5625)).toBe('13:30:00')
    },
  )

  it('begins at the left when it is a number, without the indent that it has at the right', () => {
    const alignments = [{ halign: 'right', indent: 2 }] as const
    const styles: StyleJson = { alignments, styles: [[0, 0, 0, 1, 0, 0, 0]] }
    const snapshot = { cells: { 0: { 0: { v: 123456789, s: 1 } } } }
    const { renderer } = renderSheet(snapshot, [0], [0, 1], { ...withHeader, styles })
    const { foreInfo, textClipBound } = renderer.getRenderInfo(0, 0)!
    // The number is wider than its cell and runs over the empty column 1, so the clip takes both
    // columns, 120 px.
    expect([foreInfo!.halign, foreInfo!.textIndent]).toEqual(['left', 0])
    expect(textClipBound!.width).toBe(120)
  })

  it('has no stretched room when it is an amount', () => {
    // In a number format, an asterisk repeats the character after it, here a space, to fill the
    // cell. That needs spare width: 5 has some, while 1234567 is wider than the cell and gets no
    // fill.
    const numberFormats = [{ fc: '"$"* #,##0.00' }]
    const styles: StyleJson = { numberFormats, styles: [[0, 0, 0, 0, 0, 1, 0]] }
    const fillOf = (v: number) => {
      const snapshot = { cells: { 0: { 0: { v, s: 1 } } } }
      const { renderer } = renderSheet(snapshot, [0], [0, 1], { ...withHeader, styles })
      return renderer.getRenderInfo(0, 0)!.foreInfo!.fill
    }
    expect([fillOf(5), fillOf(1234567)]).toEqual([expect.anything(), null])
  })

  it('takes the room of the arrow that offers choices', () => {
    const rule = { validId: 'v1', type: 'list', list: 'P,Completed', ranges: ['A1:B1'] }
    const snapshot = { ...row('P', 'Completed'), validation: { v1: rule } }
    const { renderer } = renderSheet(snapshot, [0], [0, 1], withHeader)
    const hasArrow = (col: number) => renderer.getRenderInfo(0, col)!.foreInfo!.dropdown !== null
    // Both cells have the same rule. The arrow is left out where the text needs its place, as
    // 'Completed' does in 60 px.
    expect([hasArrow(0), hasArrow(1)]).toEqual([true, false])
  })

  it('keeps to its own side of the frozen columns', () => {
    // Column 0 is the only frozen one, and free room is counted within one pane, so the empty
    // cells of column 1 and after do not help.
    expect(clipOf(row(long, null, null), 0, [0, 1, 2], { fixedColIndex: 0 })).toEqual([0, 60])
  })

  it('comes in from columns that are scrolled out', () => {
    const { renderer } = renderSheet(row(long, null, null, null), [0], [2, 3], withHeader)
    const { foreInfo, textBound } = renderer.getRenderInfo(0, 2)!
    expect(foreInfo!.text!.getWidth()).toBeGreaterThan(180)
    // The info of column 2 carries the text of column 0, placed where that cell would begin: two
    // columns, or 120 px, before the first cell in view.
    expect(textBound.x).toBe(header.x - 120)
    // The search to the left meets the value in column 1 first. That text stays in its cell, and
    // the long one behind it is not looked for.
    const blocked = renderSheet(row(long, 1, null, null), [0], [2, 3], withHeader)
    expect(blocked.renderer.getRenderInfo(0, 2)!.foreInfo!.text).toBeNull()
    // An arrow stops the text, though its cell isn't stored.
    const validation = { v1: { type: 'list', list: 'a,b', ranges: ['B1'] } }
    const besideArrow = (mode: 'history' | 'print') => {
      const snapshot = { ...row(long, null, null, null), validation }
      const { renderer } = renderSheet(snapshot, [0], [2, 3], { mode })
      return renderer.getRenderInfo(0, 2)!.foreInfo!.text
    }
    expect(besideArrow('history')).toBeNull()
    // Paper has no arrows.
    expect(besideArrow('print')).not.toBeNull()
  })
})

describe('rows', () => {
  const wrapping: StyleJson = {
    alignments: [{ wrap: 'wrap' }],
    styles: [[0, 0, 0, 1, 0, 0, 0]],
  }

  it('grow with the highest text, which leaves 4 px free', () => {
    const snapshot = { cells: { 0: { 0: { v: 'a' }, 1: { v: 'a\nb\nc' }, 2: { v: 'a\nb\nc' } } } }
    const { renderer, sheet } = renderSheet(snapshot, [0], [0, 1, 2], withHeader)
    const height = renderer.getRenderInfo(0, 1)!.foreInfo!.text!.getHeight()
    // Columns 1 and 2 are equally high, and the row is reported once, with the first of them.
    expect(renderer.measureGrid()).toEqual([{ row: 0, col: 1, height: height + 4 }])
    // The sheet counts one px more than was measured.
    expect(sheet.getRowHeight(0)).toBe(height + 5)
  })

  it('have room for the texts of columns beside the view, unless these fill more rows', () => {
    const text = (v: string) => ({ v, s: 1 })
    const heightIn = (cols: number[]) => {
      const cells = { 0: { 3: text('a\nb\nc'), 5: text('a\nb\nc\nd') } }
      // The text of four lines is merged over two rows, so it must not set the height of row 0;
      // only the three lines of column 3 may.
      const snapshot: SheetSnapshot = { cells, mergeCells: [[0, 5, 1, 5]] }
      const options = { ...withHeader, styles: wrapping }
      return renderSheet(snapshot, [0], cols, options).sheet.getRowHeight(0)
    }
    expect(heightIn([0, 1])).toBeGreaterThan(40)
    expect(heightIn([0, 1])).toBe(heightIn([3]))
    const fonts = { fonts: [{ size: 30 }], styles: [[0, 1, 0, 0, 0, 0, 0]] } as const
    const number = renderSheet({ cells: { 0: { 3: { v: 5, s: 1 } } } }, [0], [0], { styles: fonts })
    expect(number.sheet.getRowHeight(0)).toBeGreaterThan(40)
    const turned = { alignments: [{ rotation: 90 }], styles: [[0, 0, 0, 1, 0, 0, 0]] } as const
    const heads = renderSheet({ cells: { 0: { 3: text('Letters') } } }, [0], [0], {
      styles: turned,
    })
    expect(heads.sheet.getRowHeight(0)).toBeGreaterThan(40)
  })

  it('have their height before all of their columns are in view, unless that takes hundreds of fonts', () => {
    const rows = Array.from({ length: 300 }, (_, row) => row)
    const countMeasured = (fontCount: number) => {
      const styles: StyleJson = {
        fonts: rows.map(row => ({ size: 10 + row / 100 })),
        alignments: [{ wrap: 'wrap' }],
        styles: rows.map(row => [0, row + 1, 0, 1, 0, 0, 0]),
      }
      // Styles are dealt out in turn, so `fontCount` is the number of different fonts among the
      // 300 rows. The text is in column 3, while only column 0 is in view.
      const cells = rows.map(row => ({ 3: { v: 'a\nb\nc', s: 1 + (row % fontCount) } }))
      const { sheet } = renderSheet({ cells: Object.fromEntries(cells.entries()) }, rows, [0], {
        styles,
      })
      return rows.filter(row => sheet.getRowHeight(row) > 30).length
    }
    // Three lines make a row higher than 30 px, so the count tells how many rows were measured
    // ahead. A few fonts allow all of them; with a new font in each row, the work stops early.
    expect(countMeasured(3)).toBe(300)
    expect(countMeasured(300)).toBeLessThan(200)
  })

  it.each([
    ['upright', 90],
    ['one below the other', 'stacked'],
  ] as const)('are as high as letters that stand %s', (_, rotation) => {
    const styles = { alignments: [{ rotation }], styles: [[0, 0, 0, 1, 0, 0, 0]] } as const
    const snapshot = { cells: { 0: { 0: { v: 'Letters', s: 1 } } } }
    const { renderer } = renderSheet(snapshot, [0], [0], { ...withHeader, styles })
    const text = renderer.getRenderInfo(0, 0)!.foreInfo!.text!
    // A text turned upright takes its width as height. Stacked, each of the 7 letters has a line
    // of its own.
    const height = rotation === 90 ? text.getWidth() : 7 * [...text][0]!.lineHeight
    expect(renderer.measureGrid()).toEqual([{ row: 0, col: 0, height: height + 4 }])
  })

  it('show the start of a text that is too high for them, but no empty lines above it', () => {
    const styles: StyleJson = {
      alignments: [{ wrap: 'wrap', valign: 'bottom' }],
      styles: [[0, 0, 0, 1, 0, 0, 0]],
    }
    const placeOf = (v: string, height = 24) => {
      const snapshot = { cells: { 0: { 0: { v, s: 1 } } } }
      // Without its own height the row would be as high as the text.
      const { renderer } = renderSheet(snapshot, [0], [0], {
        styles,
        prepare: sheet => vi.spyOn(sheet, 'getRowHeight').mockReturnValue(height),
      })
      return renderer.getRenderInfo(0, 0)!.foreInfo!.valign
    }
    // Two lines do not fit in 24 px, so the text moves to the top to show its start. With an empty
    // first line that would show nothing, and it stays at the bottom.
    expect([placeOf('a\nb'), placeOf('\nb')]).toEqual(['top', 'bottom'])
    // The letters of a single line may still fit.
    expect(placeOf('a', 12)).toBe('middle')
  })

  // In a row of 27 px, two lines of 15 px would need 30, but 2 x 12 = 24 fits. Three would need 36
  // even when closer, so they gain nothing and keep their 15 px.
  it.each([
    ['have small lines closer together where all of them fit then', 'a\nb', [12, 12]],
    ['leave them apart where they would not', 'a\nb\nc', [15, 15, 15]],
  ])('%s', (_, v, heights) => {
    const styles: StyleJson = {
      fonts: [{ size: 8 }],
      alignments: [{ wrap: 'wrap' }],
      styles: [[0, 1, 0, 1, 0, 0, 0]],
    }
    const snapshot = { rows: { 0: { h: 27 } }, cells: { 0: { 0: { v, s: 1 } } } }
    const { renderer } = renderSheet(snapshot, [0], [0], { styles })
    const text = renderer.getRenderInfo(0, 0)!.foreInfo!.text!
    expect([...text].map(line => line.lineHeight)).toEqual(heights)
  })

  it('do not grow with a merged cell of which the other rows are out of view', () => {
    const snapshot: SheetSnapshot = {
      cells: { 0: { 0: { v: 'a\nb\nc' } } },
      mergeCells: [[0, 0, 2, 0]],
    }
    const { renderer } = renderSheet(snapshot, [0], [0], withHeader)
    expect(renderer.measureGrid()).toEqual([])
  })

  it('show a text that does not wrap in one line where they are too low for more, as the programs of files do', () => {
    const countLines = (h: number, isOfFile = true) => {
      const snapshot = { rows: { 0: { h } }, cells: { 0: { 0: { v: 'One \ntwo' } } } }
      const prepare = (sheet: Sheet) => {
        // Setting this marks the workbook as one that came from a file. The last count below shows
        // that without it both lines stay, even at 20 px.
        if (isOfFile) sheet.getWorkbook().fileFormulas = { isDayFirst: false }
      }
      const { renderer } = renderSheet(snapshot, [0], [0], { prepare })
      return [...renderer.getRenderInfo(0, 0)!.foreInfo!.text!].length
    }
    expect([countLines(20), countLines(40), countLines(20, false)]).toEqual([1, 2, 2])
  })

  it('are not drawn over the headers while they are half scrolled out', () => {
    const styles = { fills: [{ bg: 'FF0000' }], styles: [[0, 0, 1, 0, 0, 0, 0]] } as const
    const snapshot = { cells: { 3: { 0: { v: 'x', s: 1 } } } }
    const options = { ...withHeader, bottomRightOffsetY: -10, styles }
    const { renderer, colorAt } = renderSheet(snapshot, [3, 4], [0], options)
    // The row begins at 25 - 10 = 15, behind the column header, and shows its last 11 px from 25
    // to 36. So red at y = 20 would mean paint over the header, and 37 is already in the next row.
    expect([colorAt(70, 20), colorAt(52, 26), colorAt(52, 37)]).toEqual([
      'ffffff',
      'ff0000',
      'ffffff',
    ])
    expect(renderer.getClipBound(3, 0)).toEqual({ x: 50, y: 25, width: 60, height: 11 })
    expect(renderer.getHeaderBound('row', 3)).toEqual({ x: 0, y: 25, width: 50, height: 11 })
  })

  it('have no second line where the first one hardly misses it, if they stay as high as they are', () => {
    const drawIn = (w: number) => {
      const snapshot = {
        cells: { 0: { 0: { v: 'Human Resources', s: 1 } } },
        colSpans: [{ start: 1, end: 1, w }],
        rows: { 0: { h: 20 } },
      }
      const { renderer } = renderSheet(snapshot, [0], [0], { ...withHeader, styles: wrapping })
      return renderer.getRenderInfo(0, 0)!.foreInfo!
    }
    const width = drawIn(300).text!.getWidth()
    // The height is set to 20 px, so a second line would not be seen. At 0.9 of the width the text
    // is squeezed into one line; at 0.8 it is wrapped at its normal width.
    const drawn = [1, 0.9, 0.8].map(share => drawIn(Math.floor(share * width)))
    expect(drawn.map(({ text }) => text!.getWidth() === width)).toEqual([true, true, false])
    expect(drawn.map(({ squeeze }) => squeeze < 0.9)).toEqual([false, true, false])
  })

  itInTestFonts('break no word that hardly fits', () => {
    const lineCount = (w: number, v = 'All categories') => {
      const snapshot = { global: { w }, cells: { 0: { 0: { v, s: 1 } } } }
      const { renderer } = renderSheet(snapshot, [0], [0], { ...withHeader, styles: wrapping })
      return [...renderer.getRenderInfo(0, 0)!.foreInfo!.text!].length
    }
    // "categories" is 61 px wide.
    expect([lineCount(66), lineCount(50)]).toEqual([2, 3])
    // Ten letters of 13 px may be broken anywhere.
    expect(lineCount(130, '文化产业发展研究报告')).toBe(2)
  })

  itInTestFonts('keep a hyphen with the word before it', () => {
    const snapshot = { global: { w: 67 }, cells: { 0: { 0: { v: 'Categories-in', s: 1 } } } }
    const { renderer } = renderSheet(snapshot, [0], [0], { ...withHeader, styles: wrapping })
    const lines = [...renderer.getRenderInfo(0, 0)!.foreInfo!.text!]
    expect(lines.map(line => line.fragments[0]!.getText())).toEqual(['Categories-', 'in'])
  })

  const list = { v1: { type: 'list', list: 'a,b', ranges: ['A1'] } }
  // The 100 px lose 5 in a plain cell, 18 beside the arrow of a list and 21 beside the button of a
  // filter.
  it.each<[string, number, Record<string, object>, SheetSnapshot?]>([
    ['alone', 95, {}],
    ['beside the arrow of a list', 82, {}, { validation: list }],
    [
      'beside the button of a filter',
      79,
      {
        orliFilter: {
          getActiveFilterJSON: () => ({ range: [0, 0, 3, 0] }),
          hasCondition: () => false,
          isInViewState: () => false,
          isFilteredRow: () => false,
        },
      },
    ],
  ])('wrap a text %s in %i of 100 px', (_, width, plugins, features) => {
    const snapshot = { global: { w: 100 }, cells: { 0: { 0: { v: 'a', s: 1 } } }, ...features }
    const prepare = (sheet: Sheet) => {
      // Bound before the spy takes its place; looked up later, it would be the mock itself, which
      // would then call itself without end.
      const getPlugin = sheet.getPlugin.bind(sheet)
      vi.spyOn(sheet, 'getPlugin').mockImplementation(
        name => (plugins[name] ?? getPlugin(name)) as never,
      )
    }
    const { sheet } = renderSheet(snapshot, [0], [0], { styles: wrapping, prepare })
    expect(sheet.getCellTextDesc(0, 0)!.laidOut!.width).toBe(width)
  })
})

describe('a merged cell', () => {
  const styles = {
    borders: [{ b: [null, null, '#FF0000', null] }],
    styles: [[0, 0, 0, 0, 1, 0, 0]],
  } as const

  it('has the lower lines of its lowest cells, or else the grid line', () => {
    const snapshot: SheetSnapshot = {
      cells: { 0: { 0: { v: 'x', s: 1 } }, 1: { 1: { s: 1 } } },
      mergeCells: [[0, 0, 1, 2]],
    }
    const { renderer } = renderSheet(snapshot, [0, 1, 2], [0, 1, 2], { ...withHeader, styles })
    const sides = [0, 1, 2].map(col => renderer.getRenderInfo(1, col)!.backInfo.borderBottomColor)
    // The red line of the first cell belongs to row 0, inside the merged cell, so it is not drawn
    // there and does not move down to row 1. Only the cell at row 1, column 1 brings its own.
    expect(sides).toEqual(['rgba(0, 0, 0, 0.1)', '#FF0000', 'rgba(0, 0, 0, 0.1)'])
    expect(renderer.getRenderInfo(0, 0)!.backInfo.borderBottomColor).toBeNull()
  })

  it('is crossed out from corner to corner', () => {
    const snapshot: SheetSnapshot = {
      cells: { 0: { 0: { s: 1 } } },
      mergeCells: [[0, 0, 1, 2]],
    }
    const crossed = {
      borders: [{ d: ['#FF0000', null] }],
      styles: [[0, 0, 0, 0, 1, 0, 0]],
    } as const
    const { colorAt } = renderSheet(snapshot, [0, 1], [0, 1, 2], { styles: crossed })
    // The merged cell is 180 by 42 px, so the line from its upper left corner passes 45 at about
    // 10 and 135 at about 31. The third point lies on the other diagonal, which has no colour.
    const colors = [colorAt(45, 10), colorAt(135, 31), colorAt(45, 31)]
    expect(colors.map(color => color === 'ffffff')).toEqual([false, false, true])
  })

  it('aligns its text in all of it, also where its start is out of view', () => {
    const snapshot: SheetSnapshot = {
      cells: { 0: { 0: { v: 'x' } } },
      mergeCells: [[0, 0, 1, 2]],
    }
    const { renderer } = renderSheet(snapshot, [1, 2], [1, 2, 3], withHeader)
    const { textBound, cellBound } = renderer.getRenderInfo(1, 1)!
    // Row 0 and column 0 are out of view, so the whole begins 60 px left of and 21 px above the
    // first cell, at -10 and 4. The text is aligned in this, while `cellBound` is only the part in
    // view.
    expect(textBound).toEqual({ x: -10, y: 4, width: 180, height: 42 })
    expect(cellBound).toEqual({ x: 50, y: 25, width: 120, height: 21 })
  })

  // The frozen column always gives 60 px. Columns 3 and 4 of the merged cell add 120, while 5 and
  // 6 are not part of it.
  it.each([
    [180, [0, 3, 4, 5]],
    [60, [0, 5, 6]],
  ])('is %i px wide where, beside a frozen column, only %j are in view', (width, cols) => {
    const snapshot: SheetSnapshot = { mergeCells: [[0, 0, 0, 4]] }
    const options = { ...withHeader, fixedColIndex: 0 }
    const { renderer } = renderSheet(snapshot, [0], cols, options)
    expect(renderer.getClipBound(0, 0)).toEqual({ x: 50, y: 25, width, height: 21 })
  })
})

it('covers what was drawn before where all rows are hidden', () => {
  const { renderer, colorAt } = renderSheet({}, [], [0, 1], withHeader)
  // The colour is that of the corner where the headers meet, which is painted even when there is
  // no row to draw.
  expect([renderer.isEmpty(), colorAt(10, 10)]).toEqual([true, 'eceef0'])
})

it('keeps the lines over headers and buttons that are painted again', () => {
  const filter = { id: 'f', range: [1, 0, 2, 2], enabled: true, filters: [] }
  const options = {
    includeHeader: true,
    fixedRowIndex: 0,
    fixedColIndex: 0,
    bottomRightOffsetY: -5,
  }
  const snapshot = { ...row('a', 'b'), filter } as SheetSnapshot
  const { renderer, colorAt } = renderSheet(snapshot, [0, 1, 2], [0, 1, 2], options)
  // Both lines beside the headers, both freeze bars on them, and the one over a button that is half
  // scrolled out.
  const readLines = () => [
    colorAt(49, 60),
    colorAt(200, 24),
    colorAt(20, 45),
    colorAt(109, 10),
    colorAt(158, 46),
  ]
  const drawn = readLines()
  const button = colorAt(158, 47)
  // These run one after another on the same canvas. The lines are translucent, so one drawn again
  // over itself would turn darker, and one that was painted over would vanish; both show as a
  // changed colour.
  const repaints = [
    () => renderer.drawHeader([]),
    () => renderer.redrawRowSpreader(0, true, true),
    () => renderer.redrawRowSpreader(0, true, false),
    () => renderer.redrawColSpreader(0, true, false),
    () => renderer.redrawFilterDropdown(1, 1, true),
  ]
  for (const repaint of repaints) {
    repaint()
    expect(readLines()).toEqual(drawn)
  }
  // Shows that the last repaint did light up the button, one px below the line that had to stay
  // the same.
  expect(colorAt(158, 47)).not.toBe(button)
})
