import type { CellLine } from './cell-lines.ts'
import { ChartInfo } from './chart-info.ts'

/** Leaves out what stands in hidden rows and columns, unless the chart is to show it. Names stay. */
export class DrawableChartInfo extends ChartInfo {
  protected override fillDrawableData(): void {
    if (this.ensureChart().getShowsHidden()) {
      super.fillDrawableData()
      return
    }
    const kept = this.dataHasTx() ? 1 : 0
    const hasCategories = this.dataHasCat()
    /** What is left of each list of places. Many lines share one. */
    const shown = new Map<readonly number[], readonly number[]>()
    const showLine = (line: CellLine): CellLine => {
      const sheet = this.sheet.getWorkbook().getSheetById(line.sheetId)
      const isHidden = (index: number, isColumn: boolean) =>
        !sheet || (isColumn ? sheet.isHiddenCol(index) : sheet.isHiddenRow(index))
      if (isHidden(line.index, line.isColumn)) {
        return { ...line, across: line.across.slice(0, kept) }
      }
      const across =
        shown.get(line.across) ??
        line.across.filter((place, at) => at < kept || !isHidden(place, !line.isColumn))
      shown.set(line.across, across)
      return { ...line, across }
    }
    this.drawableData = this.data
      .map(showLine)
      .filter(({ across }, at) => across.length > kept || (at === 0 && hasCategories))
  }
}
