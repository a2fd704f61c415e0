import { cutName } from '#office/drawing/chart/options/cut-name.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'

/** Nobody listens to more. */
const mostSeries = 10

/** What a screen reader calls the chart: its title, else the names of what it shows. */
export function nameChart(info: ChartInfo): string {
  const title = info.ensureChartTitle()
  if (title.getText() && !title.getHidden()) return cutName(title.getText())
  const count = Math.min(info.getSeriesCount(), mostSeries)
  const names = Array.from({ length: count }, (_, index) => cutName(info.getSeriesTx(index)))
  return names.filter(Boolean).join(', ')
}
