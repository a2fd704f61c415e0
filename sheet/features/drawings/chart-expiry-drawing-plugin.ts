import type { Sheet } from '../../model/cells/sheet.ts'
import type { DrawingRecord } from '../../model/plugin/drawing-record.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import { DrawableChartInfo } from '../charts/drawable-chart-info.ts'
import { DrawingPlugin } from './drawing-plugin.ts'

/** Keeps the charts of a sheet with what their cells show, also where lines are hidden. */
export class ChartExpiryDrawingPlugin extends DrawingPlugin {
  override enablePlugin(): void {
    super.enablePlugin()
    // Of the whole workbook: a chart may show cells of another sheet.
    const follow = (axis: Axis) => (sheet: Sheet, first: number, last: number) =>
      this.afterHiddenChange(axis, sheet, first, last)
    for (const hook of ['afterShowRows', 'afterHideRows', 'filterHiddenChange'] as const) {
      this.registerWorkbookHook(hook, follow('row'))
    }
    for (const hook of ['afterShowCols', 'afterHideCols'] as const) {
      this.registerWorkbookHook(hook, follow('col'))
    }
  }

  override convertChartInfo(chartObj: FeatureJson): DrawableChartInfo {
    return new DrawableChartInfo(chartObj, { sheet: this.sheet })
  }

  afterHiddenChange(axis: Axis, sheet: Sheet, first: number, last: number): void {
    for (const { infoHandler } of this.getCharts()) {
      infoHandler.afterHiddenChange(axis, sheet, first, last)
    }
  }

  /** Runs before the sheet is drawn. Charts whose cells have changed since read them anew. */
  updateAllChartData(): void {
    for (const { infoHandler } of this.getCharts()) infoHandler.updateData()
  }

  getImageJSONById(id: string) {
    return this.getImageById(id)?.getJSON() ?? null
  }

  getChartJSONById(id: string) {
    return this.getChartById(id)?.getJSON() ?? null
  }

  getImagesJSON() {
    return this.getImages().map(image => image.getJSON())
  }

  getChartsJSON() {
    return this.getCharts().map(chart => chart.getJSON())
  }

  /** With what the charts show. `getDataView` only says where the drawings are. */
  getStateJSON() {
    return {
      images: this.getImagesJSON(),
      charts: this.getCharts().map(chart => {
        const info = chart.infoHandler.getInfo()
        return {
          ...placeOf(chart),
          config: info.getChartCfg(),
          data: info.getDrawableData(),
          fc: info.getAxisFc(),
        }
      }),
    }
  }

  getDataView() {
    return { images: this.getImages().map(placeOf), charts: this.getCharts().map(placeOf) }
  }
}

function placeOf(drawing: DrawingRecord) {
  return { id: drawing.id, position: drawing.getPosition() }
}
