/*
 * Makes options for charts of 600 by 400 px and checks the table of values below their plot area.
 * The table is the last of the options' series, and its `renderItem` gives back shapes for the
 * place it is told. So the tests that look at shapes hand it a `coordSys` of their own and need no
 * drawn chart. The last test reads just the grid and the axis labels, which make way for a table
 * that is shown.
 */
import { describe, expect, it } from 'vitest'
import { type Deep, placedOptionsOf } from '../testing/options-of.ts'

describe('a chart from an office file', () => {
  it('writes the values below the plot area instead of the names, and leaves them room', () => {
    const series = [{ tableNumbers: { format: '0.0' } }, {}]
    const plain = placedOptionsOf({}, { series })
    const { grid, xAxis, ...options } = placedOptionsOf(
      {},
      { series, valueTable: { hasKeys: true } },
    )
    expect(xAxis.axisLabel.show).toBe(false)
    // The names and two rows make three lines of 1.5 times the letters: 45 px where these have 10
    // px.
    expect(grid.bottom).toBeGreaterThan(plain.grid.bottom + 40)
    const below = options.series.at(-1)
    const coordSys = { x: 50, y: 10, width: 200, height: 100 }
    const { children } = below.renderItem({ coordSys })
    const texts = children.filter(({ type }: Deep) => type === 'text')
    expect(texts.map(({ style }: Deep) => style.text)).toEqual([
      ...['a', 'b'],
      ...['s', '1.0', '3.0'],
      ...['t', '2', '2'],
    ])
    // Two columns share 200 px from x = 50 on, so their middles are 50 + 50 and 50 + 150.
    expect(texts.map(({ style }: Deep) => style.x).slice(0, 2)).toEqual([100, 200])
    // None has a column below itself.
    const lying = placedOptionsOf({ barDir: 'bar' }, { series, valueTable: {} })
    expect(lying.series).toHaveLength(2)
  })

  it('has names upright above a table of values where a word is wider than its column', () => {
    const turnsIn = (name: string, width: number) => {
      const data = [
        ['', name, 'May'],
        ['s', 1, 2],
      ]
      const { series } = placedOptionsOf({}, { valueTable: { hasOutline: true } }, data)
      const coordSys = { x: 50, y: 10, width, height: 100 }
      const { children } = series.at(-1).renderItem({ coordSys })
      // A name broken into lines no longer equals `name`, so the last expectation has a single 0,
      // that of May.
      const names = children.filter(({ style }: Deep) => [name, 'May'].includes(style.text))
      return names.map(({ rotation = 0 }: Deep) => rotation)
    }
    expect(turnsIn('September', 200)).toEqual([0, 0])
    // Columns are 40 px wide here. All names turn together, May too, though it would fit.
    expect(turnsIn('September', 80)).toEqual([Math.PI / 2, Math.PI / 2])
    // It would take the room of the columns.
    expect(turnsIn('September'.repeat(9), 80)).toEqual([0])
  })

  it('has an outline without gaps, which the axis above it closes', () => {
    const { series } = placedOptionsOf({}, { valueTable: { hasOutline: true } })
    const coordSys = { x: 50, y: 10, width: 200, height: 100 }
    const { children } = series.at(-1).renderItem({ coordSys })
    const ends = children
      .filter(({ type }: Deep) => type === 'line')
      .flatMap(({ shape: { x1, y1, x2, y2 } }: Deep) => [`${x1} ${y1}`, `${x2} ${y2}`])
    // Where two lines meet, their end occurs twice. The two ends left over lie on the plot area's
    // lower edge, y = 10 + 100; sorted as texts, '250' precedes '50'.
    const open = ends.filter((end: string) => ends.indexOf(end) === ends.lastIndexOf(end))
    expect(open.sort()).toEqual(['250 110', '50 110'])
  })

  it('leaves the plot area room above a long table of values, and shows none that nobody can read', () => {
    const tableOf = (rows: number, columns: number) => {
      const data = Array.from({ length: rows + 1 }, () => new Array<number>(columns + 1).fill(1))
      const { grid, xAxis } = placedOptionsOf({}, { valueTable: { hasKeys: true } }, data)
      return { isShown: !xAxis.axisLabel.show, bottom: grid.bottom }
    }
    const long = tableOf(25, 3)
    expect(long.isShown).toBe(true)
    expect(long.bottom).toBeLessThan(300)
    // 201 lines in 70% of 400 px leave letters of less than 1 px, below `leastLetters`.
    expect(tableOf(200, 1).isShown).toBe(false)
    // 300 columns with letters of 4 px would need 1200 px, twice the chart's width.
    expect(tableOf(1, 300).isShown).toBe(false)
  })
})
