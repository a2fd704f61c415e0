/*
 * Checks the options that radar charts end up with, first for charts made from a table and then
 * for those from an office file. Each test builds the options through a helper and compares only
 * the parts that matter to it: axes, step count, radius or legend icon.
 */
import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { type Deep, gappyTable, officeOptionsOf, ownOptionsOf } from '../testing/options-of.ts'

describe('charts made here', () => {
  it('set categories around a middle where the chart says so', () => {
    const plotArea = { yAxis: { scaling: { min: 0, max: 9 } } }
    const { radar, series, xAxis } = ownOptionsOf(
      { chartType: 'line', isRound: true, plotArea },
      gappyTable,
    )
    expect(radar.indicator).toMatchObject([
      { name: 'A', min: 0, max: 9 },
      { name: 'C', min: 0, max: 9 },
    ])
    // The whole series is one item, with its values in the order of the indicators: 1 for A and 3
    // for C.
    expect(series[0]).toMatchObject({ type: 'radar', data: [{ value: [1, 3] }] })
    expect(xAxis).toBeUndefined()
  })

  it('have no more steps than can be drawn, whatever number a file gives', () => {
    const stepsOf = (tickNumber: unknown) =>
      ownOptionsOf({ chartType: 'line', isRound: true, plotArea: { yAxis: { tickNumber } } }).radar
        .splitNumber
    expect([7, 1e7, 'many'].map(stepsOf)).toEqual([7, 100, undefined])
  })

  it('show the numbers around a middle before areas that would hide them', () => {
    const { radar, series } = ownOptionsOf({ chartType: 'area', isRound: true }, gappyTable)
    // Looks for the key itself, as the axes beneath the areas have indicators rebuilt from name,
    // min and max alone. Only the first indicator is asked, since no other carries numbers.
    expect(radar.map(({ indicator, z = 0 }: Deep) => [z > 2, 'axisLabel' in indicator[0]])).toEqual(
      [
        [false, false],
        [true, true],
      ],
    )
    // Both end where the values do.
    expect(series.at(-1)).toMatchObject({ radarIndex: 1, data: [{ value: [1, 3] }, {}] })
  })

  it('keep the names around a middle inside the plot area', () => {
    const name = 'A rather long name'
    const data: DataTable = [
      ['', name, name, name, name],
      ['a', 1, 2, 3, 4],
    ]
    const layout = { enabled: true, left: 5, right: 5 }
    const { radar } = ownOptionsOf({ chartType: 'line', isRound: true, plotArea: { layout } }, data)
    const { width } = new OffscreenCanvas(1, 1).getContext('2d')!.measureText('rather')
    expect(radar.indicator[1].name).toContain('\n')
    // The second of four axes points straight sideways, so the widest line of its name comes off
    // half the room in full. Words stay whole, so that line is at least as wide as "rather", and
    // the radius must stay below 91 less that width.
    expect(radar.radius).toBeLessThan((560 - 378) / 2 - width)
  })
})

describe('a chart from an office file', () => {
  it('draws the axes of a radar chart as large as the file has them, with the names around', () => {
    const place = { left: 0.25, top: 0.25, width: 0.5, height: 0.5, isInner: true }
    const plotArea = { layout: undefined, place }
    const { radar } = officeOptionsOf({ chartType: 'line', isRound: true }, plotArea)
    // These numbers fit a chart 400 px square: the middle is at (0.25 + 0.5 / 2) * 400 = 200, and
    // the radius is half of 0.5 * 400, with nothing taken off for names.
    expect(radar).toMatchObject({ center: [200, 200], radius: 100 })
  })

  it('has lines with their marks in the legend, which the library lacks, and squares for areas', () => {
    const iconOf = (chartType: string, symbol: string) => {
      const series = [{ marker: { symbol }, lineStyle: { width: 2 } }]
      return officeOptionsOf({ chartType, isRound: true }, { series }).legend.data[0].icon
    }
    expect(iconOf('line', 'square')).toBe('path://M-7,4h24v2h-24zM0,0h10v10h-10z')
    expect(iconOf('line', 'none')).toBe('line')
    // A filled chart gets its icon without a look at the marker.
    expect(iconOf('area', 'none')).toBe('rect')
  })
})
