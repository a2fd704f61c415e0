import { shiftDecimalPoint } from '#common/number-format/shift-decimal-point.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import {
  EditorPlugin,
  type PluginSubscriptions,
} from '#office/view/core/plugin-host/editor-plugin.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly zoom: ZoomPlugin
  }
}

declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    zoomLevelChange: (level: string, old: string) => void
    zoomValueChange: (value: number, old: number) => void
  }
}

export interface ZoomPluginOptions {
  /** the level that fits the page; "fit" when absent */
  readonly fitLevelName?: string
  /** 0.1 when absent */
  readonly minValue?: number
  /** 5 when absent */
  readonly maxValue?: number
  /** decimal places that values keep, 3 when absent; false keeps them all */
  readonly valuePrecision?: number | false
  readonly computeFitZoomValue?: () => number
  readonly defaultLevel?: string
}

/** A level as people see it, in whole percent or the name for fitting, and the factor to draw by. */
interface ZoomData {
  readonly level: string
  readonly value: number
}

/** Holds the zoom. The viewer plugin of each build draws by it. */
export class ZoomPlugin extends EditorPlugin<ZoomPluginOptions> {
  static override readonly pluginName = 'zoom'

  static override get pluginSubscriptions(): PluginSubscriptions {
    return { zoomLevelChange: new Subscription(), zoomValueChange: new Subscription() }
  }

  readonly #fitLevelName = this.options.fitLevelName || 'fit'
  readonly #minValue = this.options.minValue ?? 0.1
  readonly #maxValue = this.options.maxValue ?? 5
  readonly #precision = this.options.valuePrecision ?? 3
  zoomLevel = '100'
  zoomValue = 1
  fitZoomValue = 1

  constructor(view: EditorView, options: ZoomPluginOptions) {
    super(view, options)
    const { defaultLevel } = this.options
    if (defaultLevel !== undefined) this.#take(this.computeZoomData(defaultLevel))
  }

  #take(data: ZoomData | undefined): void {
    if (!data) return
    this.zoomLevel = data.level
    this.zoomValue = data.value
  }

  getZoomLevel(): string {
    return this.zoomLevel
  }

  getZoomValue(): number {
    return this.zoomValue
  }

  getFitZoomValue(): number {
    return this.fitZoomValue
  }

  /** The current level when none is given. */
  isZoomLevelFit(level?: string): boolean {
    return (level || this.getZoomLevel()) === this.#fitLevelName
  }

  clampZoomValue(value: number, precision: number | false = this.#precision): number {
    const clamped = Math.min(Math.max(value, this.#minValue), this.#maxValue)
    const isRounded = typeof precision === 'number' && Number.isFinite(precision)
    return isRounded ? roundDecimal(clamped, precision) : clamped
  }

  /** A number is the value itself, a text says percent. NaN where neither makes sense. */
  computeLevelZoomValue(level: number | string): number {
    const value = typeof level === 'number' ? level : Number.parseInt(level, 10) / 100
    return this.clampZoomValue(value)
  }

  computeZoomData(level: number | string): ZoomData | undefined {
    if (level === this.#fitLevelName) return { level, value: this.fitZoomValue }
    const value = this.computeLevelZoomValue(level)
    return Number.isNaN(value) ? undefined : { level: String(Math.round(value * 100)), value }
  }

  /** A level that makes no sense changes nothing. */
  setZoomLevel(level: number | string): void {
    const data = this.computeZoomData(level)
    const { zoomLevel, zoomValue } = this
    this.#take(data)
    if (this.zoomLevel !== zoomLevel) {
      this.pm.dispatchEvent('zoomLevelChange', this.zoomLevel, zoomLevel)
    }
    if (this.zoomValue !== zoomValue) {
      this.pm.dispatchEvent('zoomValueChange', this.zoomValue, zoomValue)
    }
  }

  updateFitZoomValue(): void {
    const value = this.clampZoomValue(this.options.computeFitZoomValue?.() ?? 1)
    if (Number.isNaN(value) || value === this.fitZoomValue) return
    this.fitZoomValue = value
    if (this.isZoomLevelFit()) this.setZoomLevel(this.#fitLevelName)
  }
}

/** Rounds the number as it is written: 1.0005 is a little less than that in binary. */
function roundDecimal(value: number, places: number): number {
  return shiftDecimalPoint(Math.round(shiftDecimalPoint(value, places)), -places)
}
