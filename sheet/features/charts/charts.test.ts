/*
 * Checks which table a chart draws from the cells of a sheet, and how that table keeps up with
 * formulas, hidden lines, edits and commands. `openChart` builds a new workbook for each call and
 * hands out its sheet, drawing plugin, chart handler and chart info, so tests share no state. A
 * test then changes the sheet or gives a command, has the chart updated where that is needed, and
 * reads the table or a formatted number. Rows and columns in calls count from 0, while labels such
 * as B2 count from 1.
 */
import { describe, expect, it } from 'vitest'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { ChartExpiryDrawingPlugin } from '../drawings/chart-expiry-drawing-plugin.ts'
import { HiddenRangePlugin } from '../layout/hidden-lines.ts'
import { RenderCachePlugin } from '../layout/render-cache.ts'

const plugins = [FormulaPlugin, HiddenRangePlugin, ChartExpiryDrawingPlugin, RenderCachePlugin]

/** Five rows and columns of cells, each holding its own label unless it is given a value. */
function createCells(values: Readonly<Record<string, unknown>> = {}) {
  const lines = Array.from({ length: 5 }, (_, row) => {
    const cells = Array.from({ length: 5 }, (_, col) => {
      const label = coordToLabel({ row, col })
      // Only null and undefined fall back to the label, so a test can put 0 into a cell.
      return [col, { v: values[label] ?? label }]
    })
    return [row, Object.fromEntries(cells)]
  })
  return Object.fromEntries(lines)
}

/**
 * The chart stands on the first sheet, `sh_1`, and has the id that the lookup below needs. `Other`
 * follows as `sh_2`, so a range may name a sheet that is listed after the one with the chart.
 */
function openChart(chartObj: object, values?: Readonly<Record<string, unknown>>) {
  const drawing = [{ id: 'c', type: 'chart', pos: {}, chartObj }]
  const sheets = {
    Sheet1: { cells: createCells(values), drawing },
    Other: { cells: createCells() },
  }
  const workbook = createWorkbook(sheets, { plugins })
  const sheet = workbook.getSheetById('sh_1')!
  const drawings = sheet.getPlugin('orliDrawingController') as ChartExpiryDrawingPlugin
  const handler = drawings.getChartById('c')!.infoHandler
  return { workbook, sheet, drawings, handler, info: handler.getInfo() }
}

/**
 * `info` is taken before the update and read after it, so this relies on the update filling that
 * same object and not a new one.
 */
function tableOf(chartObj: object) {
  const { drawings, info } = openChart(chartObj)
  drawings.updateAllChartData()
  return info.getDrawableData()
}

describe('the table of a chart', () => {
  // In the expected texts "|" parts rows and a space parts cells, so a space at the end or two in
  // a row stand for empty cells. Ranges that make no grid are put below each other and filled up
  // to the widest: A3:B4 gets an empty third cell beside A1:C1. A5:B7 keeps its two rows below the
  // last cells, while D:E ends with row 5.
  it.each([
    ['a block', 'A1:C2', 'A1 B1 C1|A2 B2 C2'],
    ['blocks side by side', 'A1:B2,D1:E2', 'A1 B1 D1 E1|A2 B2 D2 E2'],
    ['a grid of blocks', 'A1:A2,C1:C2,A4,C4', 'A1 C1|A2 C2|A4 C4'],
    ['blocks that make no grid', 'A1:C1,A3:B4', 'A1 B1 C1|A3 B3 |A4 B4 '],
    ['a sheet that came later, beside a lost one', 'Other!B1:C2,#REF!', 'B1 C1|B2 C2'],
    ['a block with rows that are still to be filled', 'A5:B7', 'A5 B5| | '],
    ['whole columns, as far as there are cells', 'D:E', 'D1 E1|D2 E2|D3 E3|D4 E4|D5 E5'],
    ['whole rows, as far as there are cells', '1:2', 'A1 B1 C1 D1 E1|A2 B2 C2 D2 E2'],
  ])('is that of %s', (_, displayRange, expected) => {
    const table = tableOf({ displayRange })
    expect(table.map(row => row.map(cell => cell ?? '').join(' ')).join('|')).toBe(expected)
  })

  it('has shares where the chart shows them, and still tells the values', () => {
    const chart = { displayRange: 'A1:B3', showsShares: true }
    const { info } = openChart(chart, { B2: 30, B3: 10 })
    // The shares are of one category: 30 of 30 + 10 is 75 percent. `getData` counts the line of
    // labels on both sides, `getWholeValue` starts at the first value, so both calls mean B2.
    expect([info.getData(1, 1), info.getWholeValue(0, 0)]).toEqual([75, 30])
  })

  it('is no part of its record as JSON, nor is the workbook', () => {
    const { drawings } = openChart({ displayRange: 'A1:C2' })
    // Going through text matters here: `JSON.stringify` throws on objects that refer back to each
    // other, as well as writing out whatever the record holds on to.
    const { chartInfo } = JSON.parse(JSON.stringify(drawings.getChartJSONById('c')))
    expect(chartInfo).toEqual({ displayRange: 'A1:C2' })
  })

  it('is turned with its series in columns', () => {
    const chart = { displayRange: 'A1:B2,D1:D2', plotArea: { switchRowColumn: true } }
    expect(tableOf(chart)).toEqual([
      ['A1', 'A2'],
      ['B1', 'B2'],
      ['D1', 'D2'],
    ])
  })

  // With the first row hidden, its line stays but keeps only the place of the name, A1. The other
  // two cells turn up empty, hence the two spaces after A1. A hidden series goes altogether, and a
  // hidden column is cut from each line.
  it.each([
    ['a column', (sheet: Sheet) => sheet.controller.hideCols(1, 1), 'A1 C1|A2 C2|A3 C3'],
    ['a series', (sheet: Sheet) => sheet.controller.hideRows(1, 1), 'A1 B1 C1|A3 B3 C3'],
    ['the categories', (sheet: Sheet) => sheet.controller.hideRows(0, 0), 'A1  |A2 B2 C2|A3 B3 C3'],
  ])('leaves out %s that is hidden', (_, hide, expected) => {
    const { sheet, drawings, info } = openChart({ displayRange: 'A1:C3' })
    hide(sheet)
    drawings.updateAllChartData()
    const table = info.getDrawableData().map(row => row.map(cell => cell ?? '').join(' '))
    expect(table.join('|')).toBe(expected)
    // With `true` the hidden lines are counted too, so three rows are left in all cases. Without
    // it the cells must match the drawn table in width: 2 with column B hidden, else 3.
    expect(info.getRawData(true)).toHaveLength(3)
    expect(info.getRawData()[0]).toHaveLength(table[0]!.split(' ').length)
    // The corner cell stays the first one even when its own row is hidden.
    expect(info.getRawData()[0]![0]).toEqual({ row: 0, col: 0, id: 'sh_1' })
  })

  it('keeps what is hidden where the chart shows that too', () => {
    const { sheet, drawings, info } = openChart({ displayRange: 'A1:B2', showsHidden: true })
    // Hides both columns of the range. Without `showsHidden`, `DrawableChartInfo` would take B1
    // and B2 out of the lines.
    sheet.controller.hideCols(0, 1)
    drawings.updateAllChartData()
    expect(info.getDrawableData()).toEqual([
      ['A1', 'B1'],
      ['A2', 'B2'],
    ])
  })

  it('holds texts where there are labels, else values; a scatter chart has no labels', () => {
    const values = { A1: 1, B1: 2, A2: 3, B2: '=1/0' }
    const read = (chartType: string) =>
      openChart({ chartType, displayRange: 'A1:B2' }, values).info.getDrawableData()
    expect(read('bar')).toEqual([
      ['1', '2'],
      ['3', '#DIV/0!'],
    ])
    // The first row of a scatter chart holds numbers to place points by, so B1 stays 2, while A1
    // in the column of names is still a text.
    expect(read('scatter')[0]).toEqual(['1', 2])
  })
})

describe('a chart whose series name their own cells', () => {
  // No `displayRange` is given, so the range has to come from `migrateLegacySeries`, which also
  // tells whether series are columns.
  const read = (series: object[], more = {}) => {
    const { info } = openChart({ plotArea: { series }, ...more })
    return [info.ensureDisplayRange(), info.getSwitchRowColumn()]
  }
  const [tx2, tx3, cat] = [{ tx: 'A2' }, { tx: 'A3' }, { cat: 'B1:D1' }]

  // In the first case A2 stands right before B2:D2, which gives A2:D2, and likewise A3:D3. The
  // categories get the corner before them, A1:D1, and the three neighbours join to A1:D3. Columns
  // C and B stay apart because joining them would swap the series. A1:B1 isn't joined with a
  // series of two ranges, since D2:E2 has no partner in it.
  it.each([
    [
      'rows with names and categories',
      [
        { ...tx2, ...cat, val: 'B2:D2' },
        { ...tx3, ...cat, val: 'B3:D3' },
      ],
      'Sheet1!A1:D3',
      false,
    ],
    [
      'single cells below each other',
      [
        { ...tx2, val: 'B2' },
        { ...tx3, val: 'B3' },
      ],
      'Sheet1!A2:B3',
      false,
    ],
    ['one series of two cells', [{ val: 'B2,B3' }], 'Sheet1!B2,Sheet1!B3', true],
    [
      'columns in the opposite order',
      [
        { tx: 'C1', cat: 'A2:A4', val: 'C2:C4' },
        { tx: 'B1', cat: 'A2:A4', val: 'B2:B4' },
      ],
      'Sheet1!A1:A4,Sheet1!C1:C4,Sheet1!B1:B4',
      true,
    ],
    [
      'series of which one goes on elsewhere',
      [{ val: 'A1:B1' }, { val: 'A2:B2,D2:E2' }],
      'Sheet1!A1:B1,Sheet1!A2:B2,Sheet1!D2:E2',
      false,
    ],
  ])('gets one range for %s', (_, series, range, isSwitched) => {
    expect(read(series)).toEqual([range, isSwitched])
  })

  it('shows its own values where no range can say the same', () => {
    const ownData = [
      ['', 'one', 'two'],
      ['Income', 1, 2],
    ]
    const first = { tx: 'A2', cat: 'B1:C1', val: 'B2:C2' }
    const second = { tx: 'A3', cat: 'D1:E1', val: 'B3:C3' }
    const show = (...series: object[]) => tableOf({ ownData, plotArea: { series } })
    // One line of cells can't stand for a series and its categories, so the chart keeps its table.
    // The next chart keeps it because its series name different categories. In the last, A1:C2
    // says all that the series says, so the cells are read and the stored values dropped.
    expect(show({ val: 'B2:C2' })).toEqual(ownData)
    expect(show(first, second)).toEqual(ownData)
    expect(show(first)[1]).toEqual(['A2', 'B2', 'C2'])
  })

  it('shows what formulas give by now in place of its own values, and ends its axis there', () => {
    const chartObj = {
      chartType: 'bar',
      isImported: true,
      title: { text: '0' },
      titleCell: 'E1',
      ownData: [
        ['', 'Jan', 'Feb', 'Mar'],
        ['Sales', 0, 7, null],
      ],
      plotArea: {
        yAxis: { scaling: { min: 0, max: 8, openEnds: ['max'] } },
        series: [{ tx: 'A1', cat: 'B5:E5', val: 'B2:D2' }],
      },
    }
    // B2 gives 42 in place of the stored 0. C2 holds no formula, so the stored 7 stays and not the
    // 3 of the cell. D2 gives no number, so its null stays. The categories name four cells for
    // three stored texts, and with unequal counts none is replaced.
    const { info } = openChart(chartObj, {
      E1: '="Up to "&B2',
      A1: '="Sa"&"ved"',
      B2: '=40+2',
      C2: 3,
      D2: '=1/0',
    })
    expect(info.getDrawableData()).toEqual([
      ['', 'Jan', 'Feb', 'Mar'],
      ['Saved', 42, 7, null],
    ])
    const { title, yAxis } = info.getChartOptions(400, 300)!
    // The stored end of 8 is open and moves up to hold 42. The start isn't listed as open and
    // stays 0.
    expect(yAxis).toMatchObject([{ min: 0, max: 45 }, {}])
    expect(title).toMatchObject({ text: 'Up to 42' })
  })

  // `ownColumns` puts A1, B1 and C1 into columns 0, 4 and 2, which makes 8, null, 0, null, null:
  // the word counts as 0 and `NA()` as a gap. With `span` nothing is filled in. The others get 4
  // halfway between 8 and 0, but nothing after the 0, as no number follows.
  it.each([
    ['line', { blankAs: 'span' }, [8, null, 0, null, null]],
    ['line', { blankAs: 'gap' }, [8, 4, 0, null, null]],
    ['area', {}, [8, 4, 0, null, null]],
  ])('puts what formulas give at their dates: %s %o', (chartType, plot, expected) => {
    const chartObj = {
      chartType,
      isImported: true,
      ownData: [
        ['', '1 Jan', '2 Jan', '3 Jan', '4 Jan', '5 Jan'],
        ['Sales', 0, null, 0, null, 0],
      ],
      ownColumns: [0, 4, 2],
      plotArea: { ...plot, series: [{ val: 'A1:C1' }] },
    }
    const cells = { A1: '=2*4', B1: '=NA()', C1: '="none"' }
    const { info } = openChart(chartObj, cells)
    expect(info.getDrawableData()[1]).toEqual(['Sales', ...expected])
  })

  it('writes the dates that formulas give in the format of the axis', () => {
    const ownData = [
      ['', 'Jan-26', 'later'],
      ['Balance', 5, 4],
    ]
    const plotArea = { xAxis: { numberFormat: 'yyyy' }, series: [{ cat: 'A1:B1', val: 'A2:B2' }] }
    // A1 gives the day number 46037, which the axis format writes as its year. B1 gives no number,
    // so its text is taken as it is.
    const { info } = openChart({ ownData, plotArea }, { A1: '=46000+37', B1: '="later"' })
    expect(info.getDrawableData()[0]).toEqual(['', '2026', 'later'])
  })

  it('draws words as 0 as office programs do', () => {
    const show = (isImported: boolean) => {
      const plotArea = { series: [{ val: 'A1:C1' }] }
      const { info } = openChart({ isImported, plotArea }, { A1: 5, B1: '=""', C1: '=NA()' })
      return info.getSeriesVal(0)
    }
    // Only the text result of B1 depends on `isImported`. The number and the #N/A error come out
    // alike.
    expect(show(true)).toEqual([5, 0, '#N/A'])
    expect(show(false)).toEqual([5, '', '#N/A'])
  })

  it('shows its own values in the format of their cells, unless an axis has one itself', () => {
    const { sheet, drawings } = openChart({})
    // Row 1, column 1 is B2, the first series on the first axis. B3 on the second axis has no
    // format, so 0.45 stays as it is there.
    sheet.controller.setStyleByType('Format', [[1, 1, '0%']], false)
    const ownData = [
      ['', 'one'],
      ['Share', 0.45],
    ]
    const series = [{ val: 'B2' }, { val: 'B3', axis2: true }]
    const show = (more?: object) => {
      const info = drawings.convertChartInfo({ ownData, plotArea: { series, ...more } })
      return [info.dataFormatter(0.45, 'y1'), info.dataFormatter(0.45, 'y2')]
    }
    expect(show()).toEqual(['45%', '0.45'])
    expect(show({ yAxis: { numberFormat: '0.000' } })).toEqual(['0.450', '0.45'])
  })

  it('writes the numbers on its axis as the first series of its file', () => {
    const { sheet, drawings } = openChart({}, { B2: 1, B3: 2 })
    sheet.controller.setStyleByType('Format', [[2, 1, '0%']], false)
    const ownData = [
      ['', 'one'],
      ['Last', 1],
      ['First', 2],
    ]
    const plotArea = { series: [{ val: 'B2' }, { val: 'B3' }] }
    const show = (chart: object) =>
      drawings.convertChartInfo({ plotArea, ...chart }).dataFormatter(0.45, 'y1')
    // A turned chart lists its series in reverse, so B3 with its percent format is the first one
    // of the file. Only then does the axis write 45%.
    expect([show({}), show({ isTurned: true })]).toEqual(['0.45', '45%'])
    expect([show({ ownData }), show({ ownData, isTurned: true })]).toEqual(['0.45', '45%'])
  })
})

describe('the cells of a chart', () => {
  const start = 'Sheet1!A1:D3,Sheet1!E1:E5'

  // Two rows put in at row 2 stretch both ranges by two. Taking out rows 1 to 3 removes all of
  // A1:D3, so that range goes, and E1:E5 shrinks to E1:E2.
  it.each([
    ['rows come in', ({ sheet }) => sheet.controller.alterGrid('insert_row', 1, 2), 'A1:D5,E1:E7'],
    ['rows go', ({ sheet }) => sheet.controller.alterGrid('remove_row', 0, 3), 'E1:E2'],
    [
      'rows come into another sheet',
      ({ workbook }) => workbook.getSheetById('sh_2')!.controller.alterGrid('insert_row', 1, 2),
      'A1:D3,E1:E5',
    ],
  ] as [string, (opened: ReturnType<typeof openChart>) => void, string][])(
    'are followed when %s',
    (_, edit, expected) => {
      const opened = openChart({ displayRange: start })
      edit(opened)
      // The info is asked for again after the edit, so the test holds whether or not the edit
      // replaces the one from opening.
      const range = opened.handler.getInfo().ensureDisplayRange()
      expect(range.replaceAll('Sheet1!', '')).toBe(expected)
    },
  )

  it('are read anew after one of them changed, and only then', () => {
    const { sheet, handler } = openChart({ displayRange: 'A1:B2' })
    const write = (row: number, value: number) => {
      // The old value must be read before the write, because the formula engine is told both.
      const old = sheet.getDataAtCell(row, 1)
      sheet.setDataAtCell(row, 1, value)
      sheet.formula!.generateChangeDep([[row, 1, old, value]])
    }
    write(3, 7)
    expect(handler.updateData()).toBe(false)
    write(1, 7)
    // The first call reads the changed B2 and uses up the expiry, so the second finds nothing to
    // do.
    expect([handler.updateData(), handler.updateData()]).toEqual([true, false])
    sheet.controller.hideRows(3, 4)
    expect(handler.dataExpired).toBe(false)
    // Rows 2 to 5 now include row 2 of the chart, whereas rows 4 and 5 above lie outside its
    // range.
    sheet.controller.hideRows(1, 4)
    expect(handler.dataExpired).toBe(true)
  })

  it('change by a command that gives its opposite', () => {
    const { handler, info } = openChart({ displayRange: 'A1:B2' })
    const undo = handler.setChartConfig('applyDisplayRange', ['C1:D2'])
    expect(info.getDrawableData()[0]).toEqual(['C1', 'D1'])
    // The opposite is a list of commands in the same form, here with the range from before the
    // change.
    expect(undo).toEqual([{ name: 'applyDisplayRange', args: ['A1:B2'] }])
  })
})
