/*
 * Tests how the names of categories are drawn along an axis: whole, broken into lines, leaning,
 * cut, or only some of them. Each builds a small data table, turns it into chart options and reads
 * the axis labels, grid or legend that come out. A formatter or interval that is a function gets
 * called directly, as the chart library would do. One test draws the chart as well, since only the
 * result shows which names the library really writes.
 */
import { init } from 'echarts'
import { describe, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { DataTable } from '../../chart-data.ts'
import {
  officeOptionsOf,
  ownOptionsOf,
  placedOptionsOf,
  smallTable,
} from '../../testing/options-of.ts'

describe('charts made here', () => {
  itInTestFonts('show all names of categories whose words have room below them', () => {
    const labelsOf = (name: string) =>
      ownOptionsOf({}, [
        ['', name, name, name, name],
        ['a', 1, 2, 3, 4],
      ]).xAxis.axisLabel
    const { formatter, interval } = labelsOf('Northern region of the river')
    expect(interval).toBe(0)
    // The space before a break stays on the upper line.
    expect(formatter('Northern region of the river')).toBe('Northern region \nof the river')
    expect(labelsOf('Donaudampfschifffahrtsgesellschaft').rotate).toBe(0)
    expect(labelsOf('Donaudampfschifffahrt').rotate).toBe(45)
    // A single category has room for more lines than one.
    const long = 'a river that nobody has ever seen '.repeat(4).trim()
    const { xAxis } = ownOptionsOf({}, [
      ['', long],
      ['a', 1],
    ])
    // Breaks may fall anywhere, but without them the text must be the whole name, so a cut or a
    // lost space would fail here.
    expect(xAxis.axisLabel.formatter(long).replaceAll('\n', '')).toBe(long)
  })
})

describe('a chart from an office file', () => {
  it('sets the outer names level below inner ones that have to stand upright', () => {
    const names = ['Quarter 1', 'Quarter 2\n2024', 'Quarter 3', 'Quarter 4']
    const many = [1, 2, 3].flatMap(() => names)
    const data: DataTable = [
      ['', ...many],
      ['a', ...many.map(() => 1)],
    ]
    // The part of a name after its line break is an outer level, so there are two axes: the first
    // for quarters, the second for years.
    const [inner, outer] = ownOptionsOf({ isImported: true }, data).xAxis
    expect(inner.axisLabel.rotate).toBe(90)
    expect(inner.axisLabel.formatter(names[1])).toBe('Quarter 2')
    expect(outer.axisLabel.rotate).toBe(0)
    // The place passed is 0 for all four, so the answer can come only from the name: one without a
    // second line gets no outer name.
    expect(names.map(name => outer.axisLabel.interval(0, name))).toEqual([
      false,
      true,
      false,
      false,
    ])
    expect(outer.axisLabel.formatter(names[1])).toBe('2024')
  })

  it('cuts names that would leave a chart no room', () => {
    const long = 'a river that nobody has ever seen '.repeat(30)
    const names = [['', long, 'b'], ...smallTable.slice(1)] as DataTable
    // Each line counts as high as the size of its text, 10 px, just as the code counts rows when
    // it cuts names.
    const heightOf = (text: string) => text.split('\n').length * 10
    const label = { textStyle: { fontSize: 10 } }
    const plot = { series: [{}, {}], xAxis: { label } }
    const below = officeOptionsOf({ chartType: 'bar' }, plot, names).xAxis.axisLabel.formatter(long)
    const beside = officeOptionsOf({ chartType: 'bar', barDir: 'bar' }, plot, names)
    const slices = officeOptionsOf({ chartType: 'pie', legend: { position: 'r' } }, plot, names)
    for (const text of [below, beside.yAxis.axisLabel.formatter(long)]) {
      expect(heightOf(text)).toBeLessThanOrEqual(200)
      // The s flag lets the dot match line breaks, as the cut name has several lines and its
      // ellipsis ends the last.
      expect(text).toMatch(/^a river.*…$/s)
    }
    expect(slices.legend.data).toHaveLength(2)
  })

  it('keeps the leftmost of leaning names inside the chart', () => {
    const long = 'a name that leans'
    // With reachesEnds the first point stands right at the edge of the plot area, with no half
    // category beside it to take up part of the name.
    const xAxis = { label: { rotate: 45, textStyle: { fontSize: 10 } } }
    const leftOf = (more: object, names: string[], yAxis = {}) => {
      const data: DataTable = [
        ['', ...names],
        ['s', 1, 3],
      ]
      return officeOptionsOf(
        { chartType: 'line' },
        { series: [{}], yAxis, xAxis: { ...xAxis, reachesEnds: true, ...more } },
        data,
      ).grid.left
    }
    const usual = leftOf({}, [long, 'b'])
    expect(usual).toBeGreaterThan(10)
    // A reversed axis has its last category on the left, so the long name moves to the end of the
    // table to be leftmost again.
    expect(leftOf({ scaling: { orientation: 'maxMin' } }, ['b', long])).toBeCloseTo(usual)
    // The numbers on the right leave it no room.
    expect(leftOf({}, [long, 'b'], { crosses: 'max' })).toBeGreaterThan(usual + 10)
  })

  it('writes dates at equal distances from the first, where there is no room for all that are asked for', () => {
    const dates = Array.from({ length: 60 }, (_, at) => `May ${at}`)
    const named = dates.map((_, at) => at)
    const data = [
      ['', ...dates],
      ['s', ...named],
    ]
    const { interval } = placedOptionsOf({ chartType: 'line' }, { xAxis: { named } }, data).xAxis
      .axisLabel
    // Since the file lists its places, interval is a function that takes a place. These values
    // equal their indexes, so filter can call it directly.
    const [first, second, third] = named.filter(interval)
    expect(first).toBe(0)
    expect(second).toBeGreaterThan(1)
    expect(third).toBe(2 * second!)
  })

  it('has room between the last numbers of a long axis, which are longer than the first', () => {
    const intervalOf = (start: number) => {
      const numbers = Array.from({ length: 1000 }, (_, at) => at)
      const data = [
        ['', ...numbers.map(at => String(at + (at < 600 ? 0 : start)))],
        ['s', ...numbers],
      ]
      return officeOptionsOf({ chartType: 'line' }, {}, data).xAxis.axisLabel.interval
    }
    // From place 600 on, names have seven digits instead of three. If a digit took 6 px, a name
    // with its gap of 6 px would need 48 px instead of 24, so about twice as many are left out.
    expect(intervalOf(1_000_000)).toBeGreaterThan(1.5 * intervalOf(0))
  })

  itInTestFonts(
    'has room for the last number of a long axis, and for the second lines of names above their title',
    () => {
      const optionsOf = (names: readonly string[]) => {
        const title = { text: 'Years', textStyle: { fontSize: 10 } }
        const data = [
          ['', ...names],
          ['s', ...names.map((_, at) => at)],
        ]
        return placedOptionsOf({ chartType: 'line' }, { xAxis: { title } }, data)
      }
      const years = Array.from({ length: 1001 }, (_, at) => `${at}0000`)
      expect(optionsOf(years).grid.right).toBeGreaterThan(12)
      const words = Array.from({ length: 10 }, (_, at) => `Quarter number ${at} of all`)
      // The numbers take one line and the words two, which moves the title 10 px further down.
      expect([years, words].map(names => optionsOf(names).xAxis.nameGap)).toEqual([28, 38])
    },
  )

  it('writes all dates that a file asks for, leaning where they have no room side by side', () => {
    const dates = Array.from({ length: 85 }, (_, at) => `${at}/01/2026`)
    const data = [
      ['', ...dates],
      ['s', ...dates.map((_, at) => at)],
    ]
    const labelOf = (step: number) =>
      officeOptionsOf({ chartType: 'line' }, { xAxis: { step } }, data).xAxis.axisLabel
    // Step 7 leaves 13 of the 85 dates, from 0 to 84. Leaning, all of these have room, so 1 * 7 -
    // 1 = 6 are left out between two.
    expect(labelOf(7)).toMatchObject({ interval: 6, rotate: 45, hideOverlap: false })
    // Only the dates 0, 42 and 84 remain, with enough room to stay level.
    expect(labelOf(42)).toMatchObject({ interval: 41, rotate: 0 })
  })

  it('writes the second of many leaning dates as well', () => {
    const dates = Array.from({ length: 250 }, (_, at) => `${at}/01/2026`)
    const data = [
      ['', ...dates],
      ['s', ...dates.map((_, at) => at)],
    ]
    const { xAxis, yAxis } = placedOptionsOf({ chartType: 'line' }, {}, data)
    // Without an element to measure, drawing to a string needs the size given here.
    const chart = init(null, null, { renderer: 'svg', ssr: true, width: 600, height: 400 })
    chart.setOption({ xAxis, yAxis })
    const written = chart
      .renderToSVGString()
      .match(/\d+(?=\/01\/2026)/g)!
      .map(Number)
    // An interval counts the names left out between two written ones, so the distance is one more.
    const every = xAxis.axisLabel.interval + 1
    expect(written.slice(0, 3)).toEqual([0, every, 2 * every])
  })

  it('writes all names beside lying bars that have room for their letters, and else as few as it takes', () => {
    const label = { textStyle: { fontSize: 12 } }
    const place = { left: 0.2, top: 0, width: 0.7, height: 1, isInner: true }
    const intervalOf = (count: number, step?: number) => {
      const names = Array.from({ length: count }, (_, at) => `Name ${at}`)
      const data = [
        ['', ...names],
        ['s', ...names.map((_, at) => at)],
      ]
      const plotArea = { layout: undefined, place, xAxis: { label, step } }
      return officeOptionsOf({ chartType: 'bar', barDir: 'bar' }, plotArea, data).yAxis.axisLabel
        .interval
    }
    // The chart is 400 px high.
    expect([30, 40, 120].map(count => intervalOf(count))).toEqual([0, 1, 4])
    // Three categories together have 40 px, so the step of the file stays as it is.
    expect(intervalOf(30, 3)).toBe(2)
  })

  it('keeps the words of names beside lying bars whole, closer to the axis where there is little room', () => {
    const data = [
      ['', 'Home Appliances', 'Build'],
      ['s', 1, 2],
    ]
    const textStyle = { fontSize: 12, fontFamily: 'Arial' }
    const labelOf = (left: number) => {
      const place = { left, top: 0, width: 0.5, height: 1, isInner: true }
      const plotArea = { layout: undefined, place, xAxis: { label: { textStyle } } }
      return officeOptionsOf({ chartType: 'bar', barDir: 'bar' }, plotArea, data).yAxis.axisLabel
    }
    // Names that fit at the usual distance need no formatter.
    expect(labelOf(0.4).formatter).toBeUndefined()
    const narrow = labelOf(0.17)
    expect(narrow.formatter('Home Appliances').split('\n')).toEqual(['Home ', 'Appliances'])
    // The distance from the axis gives way before a word does, though not below 2 px.
    expect(narrow.margin).toBeLessThan(labelOf(0.4).margin)
  })
})
