import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { DrawingAnchorType, type RawPosition } from '../../model/plugin/drawing-position.ts'
import { ChartRecord, type DrawingRecord, ImageRecord } from '../../model/plugin/drawing-record.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { FeatureJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { ChartInfo } from '../charts/chart-info.ts'
import { ChartInfoHandler } from '../charts/chart-info-handler.ts'
import {
  type AnchoredPosition,
  extentOf,
  followInsertedLines,
  followRemovedLines,
  followSwappedLines,
} from './anchor-moves.ts'

type SheetChart = ChartRecord<ChartInfoHandler>

/** The pictures and charts of a sheet, and what edits do to them. */
export class DrawingPlugin extends SheetPlugin {
  static readonly pluginName = 'orliDrawingController'

  readonly #images: ImageRecord[] = []
  readonly #charts: SheetChart[] = []
  /** By id, how many drawings came before it. One that is removed keeps its place, should it come back. */
  readonly #places = new Map<string, number>()
  /** The files of pictures, by their ids. Kept like the places, as whoever brings a picture back knows its id alone. */
  readonly #paths = new Map<string, string>()

  constructor(sheet: Sheet) {
    super(sheet, DrawingPlugin.pluginName)
  }

  override enablePlugin(): void {
    this.onStart(snapshot => this.initData(snapshot))
    this.addHook('repairCross', (_: Sheet, changes: Record<string, unknown>) =>
      this.repairCross(changes),
    )
  }

  /** Answers whether there was anything. A drawing that can't be read is left out. */
  initData({ drawing }: SheetSnapshot): boolean {
    if (!Array.isArray(drawing) || drawing.length === 0) return false
    for (const json of drawing.filter(isRecord)) {
      try {
        this.#load(json)
      } catch (error) {
        console.warn(`The drawing "${json.id}" can't be shown.`, error)
      }
    }
    return true
  }

  #load({ id, type, pos, path, chartObj }: FeatureJson): void {
    if (!isRecord(pos)) throw new Error('It has no position.')
    const drawingId = String(id)
    const position = readPosition(pos)
    if (type === 'img') {
      this.#paths.set(drawingId, String(path ?? id))
      this.#images.push(this.#createImage(drawingId, position))
    } else if (type === 'chart') {
      this.#charts.push(this.#createChart(drawingId, position, (chartObj ?? {}) as FeatureJson))
    }
    this.#stack(drawingId)
  }

  #createImage(id: string, position: RawPosition): ImageRecord {
    return new ImageRecord(id, position, { path: this.#paths.get(id) ?? id })
  }

  #createChart(id: string, position: RawPosition, chartObj: FeatureJson): SheetChart {
    const info = this.convertChartInfo(chartObj)
    const bind = () => new ChartInfoHandler(id, info, this.pluginName)
    return new ChartRecord(id, position, { sheet: this.sheet, bind })
  }

  /** A subclass may give the chart another kind of info, which leaves out hidden cells. */
  convertChartInfo(chartObj: FeatureJson): ChartInfo {
    return new ChartInfo(chartObj, { sheet: this.sheet })
  }

  getImages(): readonly ImageRecord[] {
    return this.#images
  }

  getCharts(): readonly SheetChart[] {
    return this.#charts
  }

  drawings(): DrawingRecord[] {
    return [...this.#images, ...this.#charts]
  }

  /** From the one at the back to the one that covers the others. */
  listStacked(): DrawingRecord[] {
    const placeOf = ({ id }: DrawingRecord) => this.#places.get(id) ?? 0
    return this.drawings().sort((a, b) => placeOf(a) - placeOf(b))
  }

  /** A new drawing covers all that were there before. */
  #stack(id: string): void {
    if (!this.#places.has(id)) this.#places.set(id, this.#places.size)
  }

  getImageById(id: string): ImageRecord | null {
    return this.#images.find(image => image.id === id) ?? null
  }

  getChartById(id: string): SheetChart | null {
    return this.#charts.find(chart => chart.id === id) ?? null
  }

  collectColor(colors: Set<string>): void {
    for (const { infoHandler } of this.#charts) {
      for (const color of infoHandler.getInfo().getAllColors()) colors.add(color)
    }
  }

  insertImage(id: string, position: RawPosition, runHooks = true): void {
    if (this.getImageById(id)) return
    this.#images.push(this.#createImage(id, position))
    this.#stack(id)
    if (runHooks) this.sheet.runHooks('afterInsertImage', id, position)
    this.#notify()
  }

  removeImage(id: string, runHooks = true): void {
    const image = this.getImageById(id)
    if (!image) return
    this.#images.splice(this.#images.indexOf(image), 1)
    if (runHooks) this.sheet.runHooks('afterRemoveImage', id, image.getPosition())
    this.#notify()
  }

  resizeImage(id: string, position: RawPosition): void {
    this.#resize(this.getImageById(id), position)
  }

  insertChart(id: string, position: RawPosition, chartObj: FeatureJson, runHooks = true): void {
    if (this.getChartById(id)) return
    const chart = this.#createChart(id, position, chartObj)
    this.#charts.push(chart)
    this.#stack(id)
    if (runHooks) {
      this.sheet.runHooks('afterInsertChart', id, position, chart.infoHandler.getChartObj())
      this.sheet.getWorkbook().getNotifier()?.onColorAdded()
    }
    this.#notify()
  }

  removeChart(id: string, runHooks = true): void {
    const chart = this.getChartById(id)
    if (!chart) return
    const former = chart.infoHandler.getChartObj()
    chart.destroy()
    this.#charts.splice(this.#charts.indexOf(chart), 1)
    if (runHooks) this.sheet.runHooks('afterRemoveChart', id, chart.getPosition(), former)
    this.#notify()
  }

  resizeChart(id: string, position: RawPosition): void {
    this.#resize(this.getChartById(id), position)
  }

  adjustChart(id: string, chartObj: FeatureJson): void {
    const handler = this.getChartById(id)?.infoHandler
    if (!handler) return
    const former = handler.getChartObj()
    handler.adjust(this.convertChartInfo(chartObj))
    this.sheet.runHooks('afterAdjustChart', id, former, chartObj)
    this.#notify()
  }

  /** `name` is one of the commands that charts know; any other does nothing. */
  setChartConfig(id: string, name: string, args: unknown): void {
    const handler = this.getChartById(id)?.infoHandler
    // That of the range isn't among those of all charts: only charts over cells have it.
    const isKnown = name === 'applyDisplayRange' || ChartInfo.checkCmdName(name)
    if (!handler || !isKnown) return
    const list = Array.isArray(args) ? args : []
    const inverse = handler.setChartConfig(name, list)
    this.sheet.runHooks('afterSetChartConfig', id, name, args, inverse || [])
    this.#notify()
    this.sheet.getWorkbook().getNotifier()?.onColorAdded()
  }

  /** Charts whose ranges an undone change had cut get them back. */
  repairCross(changes: Readonly<Record<string, unknown>>): void {
    const saved = own(changes, this.pluginName) ?? []
    for (const { chartId, displayRange } of saved as { chartId: string; displayRange: string }[]) {
      if (displayRange) this.getChartById(chartId)?.infoHandler.updateDisplayRange(displayRange)
    }
  }

  modifyDrawingsByInsertRowCol(axis: Axis, index: number, amount: number): void {
    this.#forEachAnchored((position, drawing) => {
      followInsertedLines(position, axis, index, amount)
      this.#resize(drawing, position)
    })
  }

  modifyDrawingsByRemoveRowCol(axis: Axis, index: number, amount: number): void {
    const size = this.#lineSize(axis)
    const gone: (() => void)[] = []
    this.#forEachAnchored((position, drawing) => {
      const { from, to } = extentOf(position, axis, size)
      const isInside = index * size <= from && to <= (index + amount) * size
      if (position.type === DrawingAnchorType.TwoAnchor && isInside) {
        gone.push(() => this.#remove(drawing))
        return
      }
      followRemovedLines(position, axis, index, amount)
      this.#resize(drawing, position)
    })
    for (const remove of gone) remove()
  }

  /** Two neighbouring blocks of lines change places. */
  modifyDrawingsByMoveRowCol(
    axis: Axis,
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
  ): void {
    const count = Math.min(amount2, this.sheet.countLines(axis) - start - amount1)
    if (count < 0) return
    const size = this.#lineSize(axis)
    const lines = { start, amount1, amount2: count, isBackward }
    this.#forEachAnchored((position, drawing) => {
      if (followSwappedLines(position, axis, lines, size)) this.#resize(drawing, position)
    })
  }

  override destroy(): void {
    for (const chart of this.#charts) chart.destroy()
    super.destroy()
  }

  /** Hands out copies of the positions that hold on to cells. */
  #forEachAnchored(visit: (position: AnchoredPosition, drawing: DrawingRecord) => void): void {
    for (const drawing of this.drawings()) {
      const position = drawing.getPosition()
      if (position.type === DrawingAnchorType.Absolute) continue
      visit(position, drawing)
    }
  }

  /** px. Whether a drawing lies in some lines is decided as if all lines had this size. */
  #lineSize(axis: Axis): number {
    return axis === 'row' ? this.sheet.getDefaultRowHeight() : this.sheet.getDefaultColWidth()
  }

  #remove(drawing: DrawingRecord): void {
    if (drawing instanceof ImageRecord) this.removeImage(drawing.id)
    else this.removeChart(drawing.id)
  }

  #resize(drawing: DrawingRecord | null, position: RawPosition): void {
    if (!drawing) return
    const former = drawing.getPosition()
    drawing.setPosition(position)
    const hook = drawing instanceof ImageRecord ? 'afterResizeImage' : 'afterResizeChart'
    this.sheet.runHooks(hook, drawing.id, former, position)
    this.#notify()
  }

  #notify(): void {
    this.sheet.notifyPluginChanges(['drawing'])
  }
}

/** Older files measure from the corner of the whole grid, headers included. */
function readPosition(position: RawPosition): RawPosition {
  if (position.type !== undefined) return position
  return {
    ...position,
    type: DrawingAnchorType.Absolute,
    top: Number(position.top) - SheetConstants.COL_HEADER_HEIGHT,
    left: Number(position.left) - SheetConstants.ROW_HEADER_WIDTH,
  }
}
