// What draws the charts of documents and slides: loaded with the first of them, beside the chart library.
export { ChartPainter, loadChartLibrary } from './chart-painter.ts'
export { ChartNodeModel } from './node-model.ts'
