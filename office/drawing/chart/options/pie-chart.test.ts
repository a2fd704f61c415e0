/*
 * Checks the options that pie charts hand to the chart library, for charts made here and for those
 * from office files. Each test builds a chart from a few settings and a small table, then reads
 * radii, colours, label offsets or formatters from the result. Offsets are px from the middle of a
 * slice, with x to the right and y downwards, and slices run clockwise from the top. Many expected
 * numbers follow from these two rules.
 */
import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'
import {
  type Deep,
  gappyTable,
  officeOptionsOf,
  ownOptionsOf,
  smallTable,
} from '../testing/options-of.ts'

describe('charts made here', () => {
  it('draw a pie of the first series, without signs', () => {
    const series = [{ holeSize: 50, pieColors: [null, '#111111'] }]
    const pie = ownOptionsOf({ chartType: 'pie', plotArea: { series } }, [
      ['', 'A', 'A'],
      ['s', -5, 10],
    ])
    expect(pie.series).toHaveLength(1)
    // The hole is 50 percent of the outer radius: 167 / 2 = 83.5.
    expect(pie.series[0]).toMatchObject({ radius: [83.5, 167], center: [244, 211] })
    expect(pie.series[0].itemStyle).toEqual({ borderColor: 'rgba(255,255,255,0)' })
    // Both categories are called A, so the prefix of their position keeps them apart, and -5 loses
    // its sign.
    expect(pie.series[0].data).toEqual([
      { name: '000A', value: 5 },
      { name: '001A', value: 10 },
    ])
    // A null in `pieColors` leaves that slice the colour of the palette.
    expect(pie.color).toEqual(['#509BE6', '#111111'])
    const label = { showPercent: true }
    const [labelled] = ownOptionsOf({ chartType: 'pie', plotArea: { series: [{ label }] } }).series
    expect(labelled.label.formatter({ percent: 8.57 })).toBe('9%')
  })

  it('make no series of the slices in the legend of a pie', () => {
    const data = smallTable.slice(0, 2)
    const model = ChartNodeModel.fromAttrs({ config: { chartType: 'pie' }, data })
    // The options are made before the count, so that legend entries made from slices would show up
    // in it.
    model.getChartOptions()
    expect(model.getSeriesCount(true)).toBe(1)
  })

  it('write the labels of a pie inside the slices that have room for them', () => {
    const label = { position: 'bestFit', showCat: true, showPercent: true, separator: '\n' }
    const [pie] = ownOptionsOf({ chartType: 'pie', plotArea: { series: [{ label }] } }, [
      ['', 'Wide', 'Narrow'],
      ['s', 30, 1],
    ]).series
    // Of 31, the narrow slice has 1, about 12 degrees, and gets no place inside.
    expect(pie.data.map((slice: Deep) => slice.label?.position)).toEqual(['inside', undefined])
    // The wide slice lies below: its label stands near the lower edge.
    expect(pie.data[0].label.offset[1]).toBeGreaterThan(50)
    // The formatter gets the name with its prefix, and has to take off the three digits.
    const written = pie.label.formatter({ name: '000Wide', percent: 96.8, dataIndex: 0 })
    expect(written).toBe('Wide\n97%')
  })

  it('write no labels into a pie that are too long to be read or drawn', () => {
    const showsLabels = (length: number) => {
      const label = { showVal: true, texts: [['a'.repeat(length), null]] }
      return ownOptionsOf({ chartType: 'pie', plotArea: { series: [{ label }] } }).series[0].label
        .show
    }
    expect([100, 100_000].map(showsLabels)).toEqual([true, false])
  })

  it('keep the labels of slices within a pie, whichever way round it is', () => {
    const sidesOf = (names: string[], isBackwards: boolean) => {
      const series = [{ isBackwards, label: { position: 'bestFit', showCat: true } }]
      const data = [
        ['', ...names],
        ['s', 1, 1],
      ]
      const [pie] = ownOptionsOf({ chartType: 'pie', plotArea: { series } }, data).series
      // A slice without a label of its own gives `Math.sign(undefined)`, which is NaN. The last
      // case below relies on that for the name of 99 letters.
      return pie.data.map((slice: Deep) => Math.sign(slice.label?.offset[0]))
    }
    // Two equal slices have their middles at 90 and 270 degrees, so the labels lie right and left.
    // Backwards, the sides change places.
    expect(sidesOf(['A', 'B'], false)).toEqual([1, -1])
    expect(sidesOf(['A', 'B'], true)).toEqual([-1, 1])
    expect(sidesOf(['A', 'B'.repeat(99)], false)).toEqual([1, Number.NaN])
  })

  it('set slices of a pie off from its middle', () => {
    const series = [{ explosion: 25, explodedSlices: [2] }]
    const layout = { enabled: true }
    const [pie] = ownOptionsOf(
      { chartType: 'pie', plotArea: { series, layout } },
      gappyTable,
    ).series
    // An explosion of 25 percent shrinks the pie to keep the slices in the plot area: 205 / 1.25 =
    // 164, and 164 * 0.25 = 41 is the way they move.
    expect(pie).toMatchObject({ radius: [0, 164], selectedOffset: 41, selectedMode: false })
    // The category without a number isn't drawn.
    expect(pie.selectedMap).toEqual({ '000A': false, '001C': true })
  })
})

describe('a chart from an office file', () => {
  it('sets rings around each other, and a pie in their middle or, as a needle, over them', () => {
    const radiiOf = (...series: object[]) =>
      officeOptionsOf({ chartType: 'pie' }, { series }).series.map(({ radius }: Deep) => radius)
    const ring = { holeSize: 50 }
    // The hole takes 100 of the radius of 200, and the two rings share the rest, 50 each.
    expect(radiiOf(ring, ring)).toEqual([
      [100, 150],
      [150, 200],
    ])
    // With a single ring the pie fills its hole.
    expect(radiiOf(ring, {})).toEqual([
      [100, 200],
      [0, 100],
    ])
    // A colour that ends in the alpha 00 marks the needle, which gets the full radius. It comes
    // after the ring in the list.
    expect(radiiOf(ring, { pieColors: ['#ffffff00', '#000000'] })[1]).toEqual([0, 200])
    // Without a ring only the first pie is drawn.
    expect(radiiOf({}, {})).toEqual([[0, 200]])
  })

  it('leaves the words of labels room beside a pie, and cuts names that would cover it', () => {
    const label = { showCat: true, showVal: true, textStyle: { fontSize: 10 } }
    const pieOf = (name: string) =>
      officeOptionsOf({ chartType: 'pie' }, { series: [{ label }] }, [
        ['', name, 'b'],
        smallTable[1]!,
      ]).series[0]
    expect(pieOf('a').radius[1]).toBeGreaterThan(160)
    const { radius, label: shown } = pieOf('Donaudampfschifffahrt')
    expect(radius[1]).toBeLessThan(110)
    const long = { name: `000${'word '.repeat(100)}`, value: 3, dataIndex: 0 }
    // Only the name is cut, after twelve words, and the value still follows it.
    expect(shown.formatter(long)).toBe(`${'word '.repeat(12).trim()}… 3`)
  })

  it('breaks labels beside a pie between words, and leads them past its slices', () => {
    const label = { showCat: true, textStyle: { fontSize: 10 } }
    const long = 'Latin America and the Caribbean with all of their islands'
    const data: DataTable = [
      ['', long, 'b', 'another one beside it'],
      ['s', 1, 98, 1],
    ]
    // The first slice is at the top. The second has 98 percent, so its middle is at the bottom,
    // where a short line is enough.
    const [above, below] = officeOptionsOf({ chartType: 'pie' }, { series: [{ label }] }, data)
      .series[0].data
    const lines: string[] = above.label.formatter().split('\n')
    expect(lines.length).toBeGreaterThan(1)
    // Joining with spaces gives the name back only if no word was broken.
    expect(lines.join(' ')).toBe(long)
    expect(above.labelLine.length2).toBeGreaterThan(15)
    expect(below.labelLine.length2).toBe(6)
  })

  it('sets labels around a pie, each in the middle of its slice, but beside it where they would cover each other', () => {
    const label = { showVal: true, textStyle: { fontSize: 10 } }
    const offsetsOf = (...sizes: number[]) => {
      const data: DataTable = [
        ['', ...sizes.map(String)],
        ['s', ...sizes],
      ]
      const [pie] = officeOptionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series
      // A label beside the pie has no offset, which gives undefined here.
      return pie.data.map((slice: Deep) => slice.label.offset?.map(Math.sign))
    }
    // Clockwise from the top
    expect(offsetsOf(25, 25, 25, 25)).toEqual([
      [1, -1],
      [1, 1],
      [-1, 1],
      [-1, -1],
    ])
    // The first three slices fill the right half, and their labels all go beside the pie. The
    // fourth has the left half to itself.
    expect(offsetsOf(0.4, 0.4, 49.2, 50).map(Boolean)).toEqual([false, false, false, true])
  })

  it('draws a line from a label to its slice only where that is not right beside it', () => {
    const label = { showPercent: true, textStyle: { fontSize: 10 } }
    const linesOf = (...sizes: number[]) => {
      const data: DataTable = [
        ['', ...sizes.map(String)],
        ['s', ...sizes],
      ]
      const [pie] = officeOptionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series
      return pie.data.map(({ labelLine }: { labelLine: { show: boolean } }) => labelLine.show)
    }
    expect(linesOf(30, 30, 40)).toEqual([false, false, false])
    // Only the two narrow neighbours, which start at 90 degrees, get lines.
    expect(linesOf(25, 1, 1, 23, 50)).toEqual([false, true, true, false, false])
  })

  it('writes labels on their own ground, and those at the edge of a pie inside also narrow slices', () => {
    const slicesOf = (position: string) => {
      const label = { showCat: true, position, backgroundColor: '#FFFFFF' }
      const data = [
        ['', 'Long name', 'b'],
        ['s', 1, 99],
      ]
      return officeOptionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series[0]
    }
    expect(slicesOf('inEnd').label).toMatchObject({ backgroundColor: '#FFFFFF', padding: 3 })
    expect(slicesOf('inEnd').data[0].label.position).toBe('inside')
    const { data, radius } = slicesOf('bestFit')
    // The label of a narrow slice is counted from the middle of that, and stands above the pie.
    expect(data[0].label.offset[1]).toBeLessThan(-radius[1] / 2)
  })

  it('draws a pie as large as the file has it, and labels one of a single slice below it', () => {
    const label = { showCat: true }
    const pieOf = (data: DataTable, firstAngle = 0) => {
      const place = { left: 0.2, top: 0.2, width: 0.6, height: 0.6, isInner: true }
      const plotArea = { layout: undefined, place, series: [{ label, firstAngle }] }
      return officeOptionsOf({ chartType: 'pie' }, plotArea, data).series[0]
    }
    const long = ['', 'Extraordinarily long', 'Names']
    // Half of 0.6 * 400 px is 120: the long names don't make the pie smaller.
    expect(pieOf([long, ['s', 1, 3]]).radius[1]).toBeCloseTo(120)
    // The slice of 0 leaves the other the whole circle. Its middle is then 60 px below the centre,
    // half of the radius, and the label has to pass the other 60.
    const { label: below, labelLine } = pieOf([long, ['s', 1, 0]]).data[0]
    expect(below).toMatchObject({ position: 'inside', offset: [0, expect.any(Number)] })
    expect(below.offset[1]).toBeGreaterThan(60)
    expect(labelLine.show).toBe(false)
    // The middle of the slice is on the left now.
    const turned = pieOf([long, ['s', 1, 0]], 90).data[0].label.offset
    // With a start at 90 degrees the middle is 60 px left of the centre instead of below it. The
    // label stays where it was, so its offset grows by 60 both ways.
    expect(turned[0]).toBeCloseTo(60)
    expect(turned[1]).toBeCloseTo(below.offset[1] + 60)
  })
})
