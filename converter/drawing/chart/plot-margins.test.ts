/*
 * Checks the margins that `placePlot` leaves around the plot area, turned from centimetres back
 * into px. The cases vary one plain bar chart, whose config keys they replace as a whole, and pass
 * a place from the file as XML. The expected numbers rest on its font of 10 px and on a size of
 * 600 by 400 px, at which edges are not scaled down.
 */
import { expect, it } from 'vitest'
import { xml } from '../testing/drawing-fixtures.ts'
import type { ChartJson } from './chart-json.ts'
import { placePlot } from './plot-margins.ts'

const chartWith = (config: Partial<ChartJson['config']>): ChartJson => ({
  data: [
    ['', 'A', 'B'],
    ['North', 1, 2],
  ],
  config: {
    chartType: 'bar',
    isImported: true,
    backgroundColor: '#ffffff',
    legend: { hidden: true },
    textStyle: { fontSize: 10 },
    plotArea: { series: [{ label: { hidden: true } }] },
    ...config,
  },
})

const space = (layout = '') =>
  xml(`<c:chartSpace><c:chart><c:plotArea>${layout}</c:plotArea></c:chart></c:chartSpace>`)

/** In px: top, right, bottom and left. */
function marginsOf(config: Partial<ChartJson['config']>, layout?: string) {
  const placed = placePlot(chartWith(config), space(layout), { width: 600, height: 400 })
  const own = placed.config.plotArea.layout
  return (
    own && [own.top!, own.right!, own.bottom!, own.left!].map(cm => Math.round((cm * 96) / 2.54))
  )
}

it('lets the plot area reach to the edges, the title and the legend', () => {
  expect(marginsOf({})).toEqual([10, 10, 10, 10])
  // An edge of 16, a line of 1.4 × 20 and a gap of 12 make 56. The legend below gets 42 in the
  // same way, from its font of 10.
  expect(marginsOf({ title: { text: 'Sales', textStyle: { fontSize: 20 } } })?.[0]).toBe(56)
  expect(marginsOf({ legend: { position: 'b' } })).toEqual([10, 10, 42, 10])
  // "North" takes some 30 px beside its icon.
  expect(marginsOf({ legend: { position: 'r' } })).toEqual([10, 67, 10, 10])
  expect(marginsOf({ legend: { position: 't' } })).toBeUndefined()
})

it.each(['Sum', 'none', 'Wwww', 'MAX'])('leaves a legend room for %j in one line', name => {
  const context = document.createElement('canvas').getContext('2d')!
  context.font = '10px Arial'
  const data = [
    ['', 'A'],
    [name, 1],
  ]
  const chart = { ...chartWith({ legend: { position: 'r' } }), data }
  const { layout } = placePlot(chart, space(), { width: 600, height: 400 }).config.plotArea
  // The icon's 25 px and the gap of 12. What remains is the estimated width, which must exceed the
  // real one: "none" gets 4 × 0.56 × 10 = 22.4 px.
  const besideName = 37
  expect((layout!.right! * 96) / 2.54 - besideName).toBeGreaterThan(context.measureText(name).width)
})

it('takes the place that the file gives to the plot area, but none under a title', () => {
  const layout = `<c:layout><c:manualLayout><c:x val="0.25"/><c:y val="0.05"/><c:w val="0.5"/><c:h val="0.75"/></c:manualLayout></c:layout>`
  // Shares of 600 by 400 px: right is (1 - 0.25 - 0.5) × 600 = 150, bottom (1 - 0.05 - 0.75) × 400
  // = 80.
  expect(marginsOf({}, layout)).toEqual([20, 150, 80, 150])
  // The title needs 16 + 14 + 12 = 42 px, more than the 20 from the file, and the larger one
  // counts on each side.
  expect(marginsOf({ title: { text: 'Sales' } }, layout)?.[0]).toBe(42)
})

it('leaves labels outside of a place that is that of the axes', () => {
  const layout = `<c:layout><c:manualLayout><c:layoutTarget val="inner"/><c:x val="0.1"/><c:y val="0.05"/>
    <c:w val="0.8"/><c:h val="0.75"/></c:manualLayout></c:layout>`
  // An inner place is taken as it is, so the title's 42 px do not raise the top of 20.
  expect(marginsOf({ title: { text: 'Sales' } }, layout)).toEqual([20, 60, 80, 60])
  const pie = { chartType: 'pie' } as const
  expect(
    placePlot(chartWith(pie), space(layout), { width: 9, height: 9 }).config.plotArea.layout
      ?.isInner,
  ).toBeUndefined()
})

it('leaves the last number below lying bars room beyond them', () => {
  const chart = chartWith({ barDir: 'bar' })
  // The reach beyond the bars is at least the font size: 20 gets 10 px rather than 5.6, and
  // 4000000 gets 7 × 5.6 / 2 = 19.6, which leaves 9.6 px between the two.
  const rightOf = (value: number) => {
    const data = [
      ['', 'A'],
      ['North', value],
    ]
    return placePlot({ ...chart, data }, space(), { width: 600, height: 400 }).config.plotArea
      .layout!.right!
  }
  // Half of five digits more, of some 5 px each
  expect(((rightOf(4_000_000) - rightOf(20)) * 96) / 2.54).toBeGreaterThan(8)
})
