import { ChartConfig } from '#office/drawing/chart/config/chart.ts'
import { chartConfigClasses } from '#office/drawing/chart/config/chart-config-classes.ts'
import type { ChartConfigClass } from '#office/drawing/chart/config/config-item.ts'
import { ChartModel } from '#office/drawing/chart/model.ts'

/** Also names the cells that the chart shows. */
export class SheetChartConfig extends ChartConfig {
  static override readonly configList = [...ChartConfig.configList, 'displayRange']

  readonly getDisplayRange = this.getter<string>('displayRange', '')
  readonly setDisplayRange = this.setter<string>('displayRange')
}

const configClasses: Readonly<Record<string, ChartConfigClass>> = {
  ...chartConfigClasses,
  chart: SheetChartConfig,
}

export class SheetChartModel extends ChartModel {
  override getConfigMap(): Readonly<Record<string, ChartConfigClass>> {
    return configClasses
  }

  override ensureChart(): SheetChartConfig {
    return super.ensureChart() as SheetChartConfig
  }
}
