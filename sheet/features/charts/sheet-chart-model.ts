import type { DataTable } from '#office/drawing/chart/chart-data.ts'
import { AxisConfig } from '#office/drawing/chart/config/axis.ts'
import { ChartConfig } from '#office/drawing/chart/config/chart.ts'
import { chartConfigClasses } from '#office/drawing/chart/config/chart-config-classes.ts'
import type { ChartConfigClass } from '#office/drawing/chart/config/config-item.ts'
import { ChartModel } from '#office/drawing/chart/model.ts'

/** Also names the cells that the chart shows. */
class SheetChartConfig extends ChartConfig {
  static override readonly configList = [
    ...ChartConfig.configList,
    'displayRange',
    'titleCell',
    'ownData',
    'showsShares',
    'showsHidden',
    'isTurned',
  ]

  readonly getDisplayRange = this.getter<string>('displayRange', '')
  readonly setDisplayRange = this.setter<string>('displayRange')
  /** Its text is the title. */
  readonly getTitleCell = this.getter<string | null>('titleCell', null)
  readonly setTitleCell = this.setter<string>('titleCell')
  /** What is shown instead of cells, by a chart whose series no display range can name. */
  readonly getOwnData = this.getter<DataTable | null>('ownData', null)
  readonly setOwnData = this.setter<DataTable>('ownData')
  /** Each value counts as its percentage of what all series have in its category. */
  readonly getShowsShares = this.getter('showsShares', false)
  readonly setShowsShares = this.flagSetter('showsShares')
  /** Also what stands in hidden rows and columns. */
  readonly getShowsHidden = this.getter('showsHidden', false)
  readonly setShowsHidden = this.flagSetter('showsHidden')
  /** The file has the series in reverse order. The cells of its first one give the axis its number format. */
  readonly getIsTurned = this.getter('isTurned', false)
  readonly setIsTurned = this.flagSetter('isTurned')
}

/** Files may give an axis another number format than its cells have. */
class SheetAxisConfig extends AxisConfig {
  static override readonly configList = [...AxisConfig.configList, 'numberFormat']

  readonly getNumberFormat = this.getter<string | null>('numberFormat', null)
  readonly setNumberFormat = this.setter<string>('numberFormat')
}

const configClasses: Readonly<Record<string, ChartConfigClass>> = {
  ...chartConfigClasses,
  chart: SheetChartConfig,
  axis: SheetAxisConfig,
}

/** Its settings are those that `getConfigMap` names, so the casts below hold. */
export class SheetChartModel extends ChartModel {
  override getConfigMap(): Readonly<Record<string, ChartConfigClass>> {
    return configClasses
  }

  override ensureChart(): SheetChartConfig {
    return super.ensureChart() as SheetChartConfig
  }

  override ensureXAxis(): SheetAxisConfig {
    return super.ensureXAxis() as SheetAxisConfig
  }

  override ensureYAxis(): SheetAxisConfig {
    return super.ensureYAxis() as SheetAxisConfig
  }

  override ensureYAxis2(): SheetAxisConfig {
    return super.ensureYAxis2() as SheetAxisConfig
  }
}
