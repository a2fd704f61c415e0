/*
 * Draws charts in a real document view and follows their pictures from the empty `img` to the
 * finished address. Pictures arrive after the text, so the tests wait for them; direct calls to
 * the plugin then check what it remembers and how it recovers.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import { fitPixelRatio } from '#common/pictures/fit-pixel-ratio.ts'
import { loadChartLibrary } from '#office/drawing/chart/node-charts.ts'
import { DocumentChartPlugin } from './document-chart.ts'
import { drawParagraph, findAll } from './testing/document-view.ts'

// Charts load it when they need it.
beforeAll(loadChartLibrary)

const numberless = [
  ['', 'a'],
  ['b', 'none'],
]

function drawChart(attrs: object) {
  const view = drawParagraph([
    { type: 'chart', attrs: { width: '100px', height: '80px', ...attrs } },
  ])
  const [image] = findAll(view, 'img') as HTMLImageElement[]
  return { image: image!, charts: view.getPlugin('chart')! }
}

it('shows a chart once it is drawn, twice as fine as the screen', async () => {
  const { image } = drawChart({})
  expect(image.hasAttribute('src')).toBe(false)
  // 100 px wide at twice the screen's ratio makes 200 picture pixels for each unit of
  // `devicePixelRatio`.
  await vi.waitFor(() => expect(image.naturalWidth).toBe(200 * window.devicePixelRatio), 5000)
  expect([image.width, image.height]).toEqual([100, 80])
})

it('waits with a chart until it comes near the view', async () => {
  const { image, charts } = drawChart({})
  const { style } = charts.pm.wrapper
  style.marginTop = '9999px'
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  expect(charts.imageLoader.isDomLoading(image)).toBe(false)
  style.marginTop = ''
  await vi.waitFor(() => expect(image.hasAttribute('src')).toBe(true), 5000)
})

it('shows an icon for a chart without numbers, which it tries once a size', async () => {
  const tries = vi.spyOn(DocumentChartPlugin.prototype, 'doGetChartUrl')
  const { image, charts } = drawChart({ data: numberless })
  await vi.waitFor(() => expect(image.src).toBe(charts.getEmptyUrl(100, 80)))
  const attrs = { data: numberless }
  // Both widths round to the key "100.000000x80.000000", so the second finds the remembered
  // failure. Addresses are kept by attrs object: the page's chart is one try, this new object the
  // other.
  for (const width of [100, 100.0000001]) {
    expect(charts.renderChartUrl(attrs, { width, height: 80 }, 'clipboard')).toBeUndefined()
  }
  expect(tries).toHaveBeenCalledTimes(2)
})

it('draws the charts that follow one which the chart library refuses', async () => {
  // Until a first chart has loaded the library, `getChartUrl` gives undefined for any data, and
  // the checks below would prove nothing.
  const { image, charts } = drawChart({})
  await vi.waitFor(() => expect(image.hasAttribute('src')).toBe(true), 5000)
  const draw = (value: number) => {
    const data = [
      ['', 'a', 'b'],
      ['s', 0, value],
    ]
    return charts.getChartUrl({ data }, { width: 100, height: 80 })
  }
  // A failed drawing disposes of the painter, so the next chart gets a new one.
  expect(draw(1e-300)).toBeUndefined()
  expect(draw(1)).toBeDefined()
})

// The wanted scale holds only while the canvas stays within bounds: 1250 x 1000 comes down from 6
// to 2, which makes 2500 x 2000.
it.each([
  [560, 410, 4, 4],
  [1250, 1000, 6, 2],
  [1e6, 1, 2, 0.016],
])('draws %i x %i px at a scale of at most %d as %d', (width, height, wanted, ratio) => {
  expect(fitPixelRatio({ width, height }, wanted)).toBeCloseTo(ratio, 9)
})
