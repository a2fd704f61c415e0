/*
 * Each test makes a painter, draws models on it and judges what is left on the canvas, by
 * comparing PNG texts or reading pixels. The chart library is loaded once beforehand, because the
 * painter's constructor throws without it. Pictures are taken right after `draw`, with no wait, so
 * a chart that finished painting later would show up as a difference.
 */
import { beforeAll, expect, it } from 'vitest'
import { ChartPainter, loadChartLibrary } from './chart-painter.ts'
import { ChartNodeModel } from './node-model.ts'

beforeAll(loadChartLibrary)

it('draws at once after the library is loaded, and nothing left over from the chart before', () => {
  const painter = new ChartPainter(document.createElement('canvas'), { width: 100, height: 100 })
  const pictureOf = (config: unknown) => {
    painter.draw(new ChartNodeModel(config))
    return painter.getDataURL({ pixelRatio: 1 })
  }
  // From here on the pictures are 300 by 200, so two of them differ only by what is drawn.
  painter.resize({ width: 300, height: 200 })
  const empty = pictureOf({ chartType: 'radar' })
  const bars = pictureOf(null)
  expect(bars.length).toBeGreaterThan(empty.length)
  expect(pictureOf({ chartType: 'pie' })).not.toBe(bars)
  expect(pictureOf(null)).toBe(bars)
  // Equal to the first picture only if nothing stays from the bars and the pie drawn in between.
  expect(pictureOf({ chartType: 'radar' })).toBe(empty)
  painter.dispose()
})

it('draws the line of names where it crosses the values', () => {
  const canvas = document.createElement('canvas')
  const painter = new ChartPainter(canvas, { width: 300, height: 200 }, 1)
  // Gives the first row from the top where the middle column is blue. At a pixel ratio of 1, rows
  // are pixels.
  const blueRowOf = (crosses: number, more = {}, margins = {}) => {
    const xAxis = { lineColor: '#0000ff', crosses, label: { hidden: true }, ...more }
    const yAxis = { scaling: { min: 0, max: 10 } }
    const layout = { enabled: true, ...margins }
    painter.draw(
      new ChartNodeModel({ plotArea: { xAxis, yAxis, layout }, legend: { hidden: true } }),
    )
    const picture = painter.getCanvas()!
    const { data } = picture.getContext('2d')!.getImageData(150, 0, 1, picture.height)
    return Array.from({ length: 200 }, (_, row) => row).find(row => {
      // A pixel takes four bytes: row 40 begins at byte 160. White is full of blue too, so red has
      // to be low.
      const [red, , blue] = data.subarray(row * 4)
      return blue! > 200 && red! < 160
    })
  }
  // On an axis from 0 to 10, 200 pixels high, 5 lies at row 100 and 8 at row 40. The precision of
  // -0.5 allows about 1.6 pixels.
  expect(blueRowOf(5)).toBeCloseTo(100, -0.5)
  expect(blueRowOf(8)).toBeCloseTo(40, -0.5)
  const margins = { isInner: true, top: 1, bottom: 1 }
  expect(blueRowOf(5, { label: {}, labelPlace: 'low' }, margins)).toBeCloseTo(100, -0.5)
  painter.dispose()
})

it('draws values on two axes that differ by less than a rounding', () => {
  const painter = new ChartPainter(document.createElement('canvas'), { width: 300, height: 200 })
  const plotArea = { series: [{}, { axis2: true }] }
  const data = [
    ['', 'a', 'b'],
    ['s', 0.3, 0.1 + 0.2],
    ['t', 5, 7],
  ]
  // The first axis gets 0.3 and 0.30000000000000004, a range almost too small to divide into
  // ticks.
  expect(() => painter.draw(new ChartNodeModel({ plotArea }, { data }))).not.toThrow()
  painter.dispose()
})

it('has drawn thousands of points when the picture is taken', async () => {
  const painter = new ChartPainter(document.createElement('canvas'), { width: 300, height: 200 })
  const values = Array.from({ length: 4000 }, (_, at) => at % 97)
  painter.draw(
    new ChartNodeModel(
      { chartType: 'scatter' },
      {
        data: [
          ['', ...values],
          ['s', ...values],
        ],
      },
    ),
  )
  const picture = painter.getDataURL({ pixelRatio: 1 })
  // Time enough for later frames: points painted in them would change the second picture.
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(painter.getDataURL({ pixelRatio: 1 }) === picture).toBe(true)
  painter.dispose()
})

it('leaves all other objects alone when a file names things like their members', () => {
  const painter = new ChartPainter(document.createElement('canvas'), { width: 300, height: 200 })
  const name = '__proto__'
  const data = [
    ['', 'constructor', name, `two ${name}`],
    [name, 1, 2, 3],
    [`${name}\nlines`, 1, 2, 3],
  ]
  const label = { showCat: true, showVal: true }
  for (const chartType of ['bar', 'pie', 'scatter']) {
    const plotArea = { xAxis: { title: name }, series: [{ label }, { label }] }
    painter.draw(ChartNodeModel.fromAttrs({ config: { chartType, title: name, plotArea }, data }))
    painter.getDataURL({ pixelRatio: 1 })
  }
  painter.dispose()
  // In a plain object, `__proto__` leads to Object.prototype and `constructor` to Object. A `next`
  // written to an entry looked up by such a name would end up there.
  expect([Object.prototype, Object].some(one => Object.hasOwn(one, 'next'))).toBe(false)
})
