/*
 * Checks the margins, gaps and title places worked out for charts of office files. Most cases
 * build two charts that differ in one setting and compare them, so that the measured width of text
 * needn't be known exactly; fixed numbers stand where the result follows from constants. The
 * expected places fit a chart of 600 by 400 px: a share of 0.25 gives 150 px across and 100 px
 * down.
 */
import { describe, expect, it } from 'vitest'
import { type Deep, officeOptionsOf, placedOptionsOf } from '../../testing/options-of.ts'

/**
 * In the order of CSS: top, right, bottom, left. Rounding hides the fractions of measured text and
 * of sums such as 1 - 0.05 - 0.75.
 */
const marginsOf = ({ grid: { top, right, bottom, left } }: Deep) =>
  [top, right, bottom, left].map(Math.round)

describe('a chart from an office file', () => {
  it('gives the title of names beside lying bars room, and lays what tells how exact they are beside them', () => {
    // The span is drawn as a series of its own after the two bars, so it is found at index 2. As
    // the bars lie, its values 1 and 2 go along x, and its place among the names along y.
    const spans = [{ ranges: [[0, 1, 2]], series: 0 }]
    const series = [{ type: 'bar' }, { type: 'bar' }]
    const { grid, yAxis, ...options } = officeOptionsOf(
      { chartType: 'bar', barDir: 'bar' },
      { series, spans, xAxis: { title: { text: 'Towns', textStyle: { fontSize: 10 } } } },
    )
    expect(grid).toMatchObject({ left: 26, bottom: 0 })
    expect(yAxis.nameGap).toBeLessThan(40)
    expect(options.series[2]).toMatchObject({ type: 'custom', encode: { x: [1, 2], y: 0 } })
  })

  it('breaks a level title beside the plot area into lines, which have their room there', () => {
    const title = { text: 'Oxygen that was set free', textStyle: { fontSize: 14 } }
    const leftOf = (own: object) => {
      const { grid, yAxis } = officeOptionsOf(
        { chartType: 'line' },
        { series: [{}], yAxis: { title: own } },
      )
      return { left: grid.left, ...yAxis[0] }
    }
    const level = leftOf({ ...title, isLevel: true })
    expect(level.nameRotate).toBe(0)
    expect(level.name.split('\n').length).toBeGreaterThan(1)
    // Turned, the title takes the height of one line from the width; level, it takes the width of
    // its longest line.
    expect(level.left).toBeGreaterThan(leftOf(title).left + 20)
    expect(leftOf(title).nameRotate).toBeUndefined()
  })

  it('keeps room below the plot area for all lines of a title', () => {
    const bottomOf = (text: string) => {
      const xAxis = { title: { text, textStyle: { fontSize: 10 } } }
      return officeOptionsOf({ chartType: 'scatter' }, { series: [{}], xAxis }).grid.bottom
    }
    // Two more lines of 14 px each, for text of 10 px.
    expect(bottomOf('Oxygen\n(ml)\nper hour')).toBe(bottomOf('Oxygen') + 28)
    // Without a limit, 200 such lines would take 2800 px.
    expect(bottomOf('a\n'.repeat(200))).toBeLessThan(200)
  })

  it('keeps a title below the plot area from a legend or the edge by one distance', () => {
    const roomOf = (legend: object) => {
      const bottomOf = (text: string) =>
        placedOptionsOf({ legend }, { xAxis: { title: { text, textStyle: { fontSize: 10 } } } })
          .grid.bottom
      // The difference leaves out what the legend or the edge takes, so just the title's share
      // remains. Without a legend this includes 12 px of distance to the edge (26 - 14), which a
      // legend below keeps itself.
      return bottomOf('Oxygen') - bottomOf('')
    }
    expect(roomOf({ position: 'b' })).toBe(14)
    expect(roomOf({ hidden: true })).toBe(26)
  })

  it('keeps a title within the chart that is longer than the axis beside it', () => {
    // The library centres the text together with its padding, so the padding above is twice the
    // way that the title moves down. A shift of less than 1 px gives no padding at all.
    const paddingOf = (text: string) => {
      const yAxis = { title: { text, textStyle: { fontSize: 10 } } }
      const [axis] = placedOptionsOf({ legend: { position: 'b' } }, { yAxis }).yAxis
      return axis.nameTextStyle.padding
    }
    expect(paddingOf('Oxygen')).toBeUndefined()
    // The middle of the axis is above that of the chart, so the title moves down.
    expect(paddingOf('m'.repeat(45))).toEqual([0, expect.toSatisfy(px => px > 5), 0, 0])
  })

  it('moves a title below the plot area to where the file has it', () => {
    const paddingAt = (left?: number, more?: object) => {
      const plotArea = { series: [{}], xAxis: { title: { text: 'Oxygen', left } }, ...more }
      const { nameTextStyle } = officeOptionsOf({ chartType: 'bar' }, plotArea).xAxis
      // The signs tell which side is padded, whatever the px: padding at the right moves the
      // centred title to the left, and the other way round.
      return nameTextStyle.padding?.map(Math.sign)
    }
    expect(paddingAt()).toBeUndefined()
    expect(paddingAt(0.1)).toEqual([0, 1, 0, 0])
    expect(paddingAt(0.7)).toEqual([0, 0, 0, 1])
    // The long numbers at the right side push the middle of the plot area to the left, so even
    // 0.47 lies to the right of it.
    const longLabels = { series: [{}, { axis2: true }], yAxis2: { scaling: { max: 1_000_000 } } }
    expect(paddingAt(0.47, longLabels)).toEqual([0, 0, 0, 1])
  })

  it('keeps the title of names beside lying bars off them, level or turned', () => {
    // With lying bars the names are on the library's vertical axis, so what is set for `xAxis`
    // comes out in `yAxis`.
    const gapOf = (isLevel: boolean) => {
      const xAxis = { title: { text: 'Towns', isLevel } }
      return officeOptionsOf({ chartType: 'bar', barDir: 'bar' }, { series: [{}], xAxis }).yAxis
        .nameGap
    }
    expect(gapOf(true)).toBe(gapOf(false))
  })

  it('keeps a title where its axis is', () => {
    const yAxis = { title: { text: 'Money', textStyle: { fontSize: 10 } }, crosses: 'max' }
    const { grid } = officeOptionsOf({ chartType: 'bar' }, { series: [{}, {}], yAxis })
    // The axis crosses at the last name, so the 26 px for its title move to the right side and
    // leave nothing at the left.
    expect(grid).toMatchObject({ left: 0, right: 26 })
  })

  it('lets the plot area reach to the edges, the title and the legend', () => {
    expect(marginsOf(placedOptionsOf({}))).toEqual([10, 10, 10, 10])
    const title = (text: string) => ({ title: { text, textStyle: { fontSize: 20 } } })
    const [top] = marginsOf(placedOptionsOf(title('Sales')))
    // 16 px of padding, 1.2 + 0.2 sizes of the 20 px text, which are 28, and a gap of 12. Each
    // further line adds 1.2 * 20 = 24.
    expect(top).toBe(56)
    expect(marginsOf(placedOptionsOf(title('Sales\nof the year')))).toEqual([top! + 24, 10, 10, 10])
    expect(marginsOf(placedOptionsOf({ legend: { position: 'b' } }))).toEqual([10, 10, 42, 10])
    expect(marginsOf(placedOptionsOf({ legend: { position: 't' } }))).toEqual([42, 10, 10, 10])
    const beside = (name: string) =>
      marginsOf(
        placedOptionsOf({ legend: { position: 'r' } }, {}, [
          ['', 'a'],
          [name, 1],
        ]),
      )[1]!
    expect(beside('a')).toBeLessThan(50)
    expect(beside('a name of some length')).toBeGreaterThan(beside('a') + 50)
    expect(beside('a name of some length '.repeat(20))).toBeLessThan(230)
    expect(marginsOf(placedOptionsOf({ legend: { position: 'r', isOver: true } }))).toEqual([
      10, 10, 10, 10,
    ])
  })

  it('takes the place that the file gives to the plot area, but none under a title', () => {
    const place = { left: 0.25, top: 0.05, width: 0.5, height: 0.75 }
    // Right: (1 - 0.25 - 0.5) * 600 = 150. Bottom: (1 - 0.05 - 0.75) * 400 = 80.
    expect(marginsOf(placedOptionsOf({}, { place }))).toEqual([20, 150, 80, 150])
    const title = { text: 'Sales', textStyle: { fontSize: 20 } }
    // The larger of both counts at each side: the title needs 56 px, the file gives 20.
    expect(marginsOf(placedOptionsOf({ title }, { place }))).toEqual([56, 150, 80, 150])
    const inner = placedOptionsOf({ title }, { place: { ...place, isInner: true } })
    // An inner place is that of the plot area without its labels, so it is used as it is, even
    // under the title.
    expect(inner.grid).toMatchObject({ containLabel: false, top: 20 })
    // A place with a part that isn't a number is ignored as a whole, which leaves the usual edges.
    expect(marginsOf(placedOptionsOf({}, { place: { left: 'x' } }))).toEqual([10, 10, 10, 10])
  })

  it('sets a title to where the file has it, inside the chart', () => {
    const titleAt = (place: object) => placedOptionsOf({ title: { text: 'Sales', ...place } }).title
    expect(titleAt({})).toMatchObject({ left: 'center', top: 16 })
    const { left, ...moved } = titleAt({ left: 0.1, top: 0.25 })
    expect(moved).toMatchObject({ top: 100, textAlign: 'center' })
    // The middle of its text
    expect(left).toBeGreaterThan(65)
    expect(left).toBeLessThan(100)
    // At a share of 1 the title would begin at 600, beyond the chart, so it is moved back.
    expect(titleAt({ left: 1 }).left).toBeLessThan(590)
  })

  it('leaves the last number below lying bars room beyond them', () => {
    const rightOf = (max: number) =>
      marginsOf(placedOptionsOf({ barDir: 'bar' }, { yAxis: { scaling: { max } } }))[1]!
    // Half of five digits more, of some 5 px each
    expect(rightOf(4_000_000) - rightOf(20)).toBeGreaterThan(8)
  })

  it('leaves the first number below lying bars room before them, where their names stand behind', () => {
    const leftOf = (min: number, labelPlace: string) => {
      // The values end at 0, where the names cross. With 'high' the names stand at the right, and
      // the first number alone needs room at the left; with 'low' they stand at the left
      // themselves, and its length no longer matters.
      const axes = { xAxis: { crosses: 0, labelPlace }, yAxis: { scaling: { min, max: 0 } } }
      return marginsOf(placedOptionsOf({ barDir: 'bar' }, axes))[3]!
    }
    expect(leftOf(-4_000_000, 'high') - leftOf(-20, 'high')).toBeGreaterThan(8)
    expect(leftOf(-4_000_000, 'low')).toBe(leftOf(-20, 'low'))
  })

  it('leaves the label of a lying bar room beyond its end', () => {
    const rightOf = (max: number, hidden: boolean) => {
      // The numbers of the axis are hidden, so that their own reach can't cover that of the bar's
      // label.
      const yAxis = { scaling: { min: 0, max }, label: { hidden: true } }
      const label = { hidden, texts: ['', 'three of them'] }
      return marginsOf(placedOptionsOf({ barDir: 'bar' }, { series: [{ label }], yAxis }))[1]!
    }
    // The bar of 3 reaches to the end, or to half of the plot area.
    expect(rightOf(3, false) - rightOf(3, true)).toBeGreaterThan(40)
    expect(rightOf(6, false)).toBe(rightOf(6, true))
    // A damaged file may end the axis where it begins.
    expect(rightOf(0, false)).toBeLessThan(100)
  })
})
