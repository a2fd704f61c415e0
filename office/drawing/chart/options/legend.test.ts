import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'
import {
  type Deep,
  officeOptionsOf,
  ownOptionsOf,
  placedOptionsOf,
  smallTable,
} from '../testing/options-of.ts'

describe('charts made here', () => {
  it('put the legend and the axes where the chart has them', () => {
    const layout = { enabled: true, isInner: true, left: 2.54, bottom: 2.54 }
    const optionsFor = (width: number) =>
      ownOptionsOf({ legend: { place: { left: 0.5, top: 0.1, width } }, plotArea: { layout } })
    const { legend, grid } = optionsFor(0.5)
    expect(legend).toMatchObject({ left: 280, top: 41, orient: 'horizontal' })
    expect(optionsFor(0.2).legend.orient).toBe('vertical')
    expect(grid).toEqual({ containLabel: false, top: 0, left: 96, right: 0, bottom: 96 })
  })

  it('give a legend of many or long names room beside the plot area', () => {
    const names = Array.from({ length: 40 }, (_, at) => `Region number ${at}`)
    const data: DataTable = [['', 'A'], ...names.map(name => [name, 1])]
    const at = (position: string) => ownOptionsOf({ legend: { position } }, data)
    const { grid: above, legend: rows } = at('t')
    expect(rows.top).toBe(44)
    expect(above.top).toBeGreaterThan(72.8 + 3 * 20)
    expect(at('b').grid.bottom).toBeGreaterThan(60.8 + 3 * 20)
    const { grid: beside, legend: column } = at('r')
    expect(beside.right).toBeGreaterThan(100)
    expect(column.left).toBe(560 - beside.right + 12)
    expect(column.data.length).toBe(25)
    const [name, long] = ['000Region number 1', `000${names[1]} beyond the river Kwando`]
    expect(column.formatter(name)).toBe('Region number 1')
    expect(column.formatter(long)).toContain('\n')
  })

  it('name series in the order of the legend, and write what a label says', () => {
    const series = [{ label: { texts: [null, 'Best', ''] } }]
    const legend = { order: [2, 0, 1], leftOut: [1] }
    const options = ownOptionsOf({ legend, plotArea: { series } })
    expect(options.legend.data.map(({ name }: { name: string }) => name)).toEqual([
      '002Category C',
      '000Category A',
    ])
    const { formatter } = options.series[0].label
    const textAt = (dataIndex: number) => formatter({ value: 7, dataIndex })
    expect([0, 1, 2].map(textAt)).toEqual(['7', 'Best', ''])
  })
})

describe('a chart from an office file', () => {
  it('shows lines in the legend as they are: with their marks, plain, or not at all', () => {
    const iconOf = (chartType: string, symbol: string, width: number) =>
      officeOptionsOf({ chartType }, { series: [{ marker: { symbol }, lineStyle: { width } }] })
        .legend.data[0].icon
    expect(iconOf('line', 'square', 2)).toBe('inherit')
    expect(iconOf('scatter', 'square', 2)).toBe('inherit')
    expect(iconOf('line', 'none', 2)).toBe('line')
    expect(iconOf('line', 'none', 0)).toBe('none')
    expect(iconOf('area', 'square', 0)).toBe('rect')

    // What nobody knows is a circle, on the line and here.
    const unknown = { marker: { symbol: 'heart' } }
    const own = ownOptionsOf({ chartType: 'line', plotArea: { series: [unknown] } })
    expect([own.series[0].symbol, own.legend.data[0].icon]).toEqual(['circle', 'circle'])

    const thinDashes = { marker: { symbol: 'none' }, lineStyle: { width: 1, type: 'dash' } }
    const { legend } = officeOptionsOf({ chartType: 'line' }, { series: [thinDashes] })
    expect(legend.data[0].itemStyle).toMatchObject({ borderWidth: 1, borderType: 'dashed' })
  })

  it('sets the names of several rows below each other, where all have room so', () => {
    const widthOf = (names: readonly string[]) => {
      const rows = names.map(name => [name, 1])
      const { legend } = placedOptionsOf({ legend: { position: 'b' } }, {}, [['', 'A'], ...rows])
      expect(legend.data).toHaveLength(names.length)
      return legend.textStyle.width
    }
    const few = ['Wind', 'Water']
    const many = Array.from({ length: 18 }, (_, at) => `Station number ${at}`)
    const oneLong = ['A name that is much longer than all others '.repeat(3), ...many.slice(0, 9)]
    expect([few, oneLong].map(widthOf)).toEqual([undefined, undefined])
    expect(widthOf(many)).toBeGreaterThan(50)
  })

  it('sets names in rows where their place is too low for a column', () => {
    const names = Array.from({ length: 9 }, (_, at) => `Name ${at}`)
    const data: DataTable = [['', 'A'], ...names.map(name => [name, 1])]
    const legendIn = (height: number) => {
      const legend = { place: { left: 0.1, top: 0.1, width: 0.5, height } }
      return officeOptionsOf({ chartType: 'bar', legend }, {}, data).legend
    }
    expect(legendIn(0.6).orient).toBe('vertical')
    expect(legendIn(0.1)).toMatchObject({ orient: 'horizontal', left: 40, width: 240 })
  })

  it('keeps the legend below the title of an axis where the file leaves both little room', () => {
    const place = { left: 0.1, top: 0.1, width: 0.8, height: 0.75, isInner: true }
    const textStyle = { fontSize: 12 }
    const xAxis = { title: { text: 'Months', textStyle }, label: { textStyle } }
    const legend = { position: 'b', textStyle }
    const options = officeOptionsOf(
      { chartType: 'bar', legend },
      { layout: undefined, place, xAxis },
    )
    // Of the chart's 400 px, it leaves 60.
    const endOfTitle = options.xAxis.nameGap + 12
    expect(options.xAxis.nameGap).toBeGreaterThan(16)
    expect(options.legend.bottom + 12 + endOfTitle).toBeLessThanOrEqual(60)
  })

  it('has squares beside the names of bars among lines, and areas as light as they are', () => {
    const series = [{ type: 'bar' }, { type: 'line', marker: { symbol: 'square' } }]
    const mixed = officeOptionsOf({ chartType: 'hybrid' }, { series }).legend
    expect(mixed.itemWidth).toBe(24)
    expect(mixed.data[0].icon).toMatch(/^path:.*M17,2.5h7v7h-7z$/)
    const areas = officeOptionsOf({ chartType: 'area' }, { series: [{ opacity: 0.4 }] }).legend
    expect(areas.data[0].itemStyle.opacity).toBe(0.4)
  })

  it('lets the squares of the legend grow with its letters', () => {
    const sizeOf = (fontSize: number) => {
      const legend = { position: 'r', textStyle: { fontSize } }
      const { itemWidth, itemHeight } = officeOptionsOf({ chartType: 'bar', legend }, {}).legend
      return [itemWidth, itemHeight]
    }
    expect(sizeOf(10)).toEqual([6, 6])
    expect(sizeOf(20)).toEqual([11, 11])
  })

  it('sets a legend of short names to the edge of the chart', () => {
    const leftOf = (layout: object) => officeOptionsOf({ chartType: 'bar' }, { layout }).legend.left
    const narrow = { enabled: true, right: 4 }
    expect(leftOf(narrow)).toBe(leftOf({ enabled: true, right: 2 }))
    expect(leftOf(narrow)).toBeGreaterThan(350)
  })

  it('gives the legend of a narrow chart more room where its words would be parted', () => {
    const linesOf = (name: string) => {
      const config = { isImported: true, chartType: 'line', legend: { position: 'r' } }
      const data: DataTable = [
        ['', 'a'],
        [name, 1],
      ]
      const { legend }: Deep = ChartNodeModel.fromAttrs({ config, data }).getChartOptions(210, 200)
      return legend.formatter(name).split('\n').length
    }
    expect([linesOf('Wide-Values'), linesOf('Wide Values')]).toEqual([1, 2])
  })

  it('names as many of a hundred series as have room beside the plot area', () => {
    const rows = Array.from({ length: 100 }, (_, at) => [`Series ${at}`, 1])
    const { legend } = placedOptionsOf({ legend: { position: 'r' } }, {}, [['', 'a'], ...rows])
    expect(legend.data.length).toBeGreaterThan(10)
    expect(legend.data.length).toBeLessThan(40)
    expect(legend.formatter(legend.data[0].name)).toBe('Series 0')
  })

  it('lists the bars of a single series in the legend, where they have colours of their own', () => {
    const pointColors = ['#FF0000', '#00FF00']
    const legend = { position: 'r', listsBars: true }
    const data = smallTable.slice(0, 2)
    const options = officeOptionsOf(
      { chartType: 'bar', legend },
      { series: [{ pointColors }] },
      data,
    )
    const names = options.legend.data.map(({ name }: Deep) => name)
    expect(names.map(options.legend.formatter)).toEqual(['a', 'b'])
    // The library takes the colours from what has these names.
    const { data: named, radius } = options.series.at(-1)
    expect(radius).toBe(0)
    expect(named.map(({ name, itemStyle }: Deep) => [name, itemStyle.color])).toEqual([
      [names[0], '#FF0000'],
      [names[1], '#00FF00'],
    ])
  })

  it('keeps the icons of slices visible within thick borders', () => {
    const styleOf = (borderWidth: number) =>
      officeOptionsOf({ chartType: 'pie' }, { series: [{ borderWidth }] }).legend.itemStyle
    expect([styleOf(3), styleOf(1)]).toEqual([{ borderWidth: 1 }, { borderWidth: 'inherit' }])
  })
})
