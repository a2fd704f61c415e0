import { ChartPainter, loadChartLibrary } from '../chart-painter.ts'
import { ChartNodeModel } from '../node-model.ts'
import { sampleCharts } from './sample-charts.ts'

// Every kind of chart on one page, live, for looking at them while working on how they are drawn.

await loadChartLibrary()
for (const { name, config, data, width = 560, height = 410 } of sampleCharts) {
  const figure = document.createElement('figure')
  const caption = document.createElement('figcaption')
  const target = document.createElement('div')
  caption.append(name)
  target.style.cssText = `width:${width}px;height:${height}px`
  figure.append(caption, target)
  document.body.append(figure)
  new ChartPainter(target).draw(ChartNodeModel.fromAttrs({ config, data }))
}
document.body.dataset.ready = 'true'
