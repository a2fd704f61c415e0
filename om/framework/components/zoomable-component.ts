import type { Point } from '#common/point.ts'
import type { ZoomableStore } from '../stores/zoomable-store.ts'
import type { ScrollPosition } from './scrollable.ts'
import { ViewComponent, type ViewComponentConfig } from './view-component.ts'

export interface ZoomOptions {
  /** The point that stays where it is, in client px; the centre of the view when it is missing. */
  readonly pointer?: Point
  /** Where the view was scrolled to, if it has got another size and may have been scrolled back by the browser. */
  readonly scrolledTo?: ScrollPosition
}

declare module './view-component.ts' {
  interface ViewComponentEvents {
    zoomUpdate: [ratio: number, oldRatio: number, options?: ZoomOptions]
  }
}

export interface ZoomableComponentConfig extends ViewComponentConfig {
  readonly onZoomUpdate?: (ratio: number, oldRatio: number, options?: ZoomOptions) => void
}

/** Zooms. The ratio lives in the type's zoomable store, where the floating bar reads it too. */
export abstract class ZoomableComponent<
  Config extends ZoomableComponentConfig = ZoomableComponentConfig,
> extends ViewComponent<Config> {
  constructor(config: Config) {
    super(config)
    if (config.onZoomUpdate) this.on('zoomUpdate', config.onZoomUpdate)
  }

  /** Constructors ask, too, before a subclass has its own fields. */
  abstract getZoomableStore(): ZoomableStore

  getZoomRatio(): number {
    return this.getZoomableStore().ratio
  }

  getDefaultRatio(): number {
    return this.getZoomableStore().defaultRatio
  }

  getMaxRatio(): number {
    return this.getZoomableStore().maxRatio
  }

  getMinRatio(): number {
    return this.getZoomableStore().minRatio
  }

  getFitRatio(): number {
    return this.getZoomableStore().fitRatio
  }

  isZoomOutable(): boolean {
    return this.getZoomableStore().isZoomOutable
  }

  isZoomInable(): boolean {
    return this.getZoomableStore().isZoomInable
  }

  isZoomRatioFit(): boolean {
    return this.getZoomableStore().isZoomRatioFit
  }

  isZoomResetable(): boolean {
    return !this.getZoomableStore().isZoomRatioDefault
  }

  isZoomRatioSame(ratio: number): boolean {
    return this.getZoomableStore().isZoomRatioSame(ratio)
  }

  setZoomRatio(ratio: number, options?: ZoomOptions): void {
    const store = this.getZoomableStore()
    const oldRatio = store.ratio
    store.setZoomRatio(ratio)
    if (store.ratio !== oldRatio) this.onZoomUpdate(store.ratio, oldRatio, options)
  }

  /** Subclasses bring their content to the new ratio here. */
  protected onZoomUpdate(ratio: number, oldRatio: number, options?: ZoomOptions): void {
    this.emit('zoomUpdate', ratio, oldRatio, options)
  }

  zoomBy(delta: number, options?: ZoomOptions): void {
    this.setZoomRatio(this.getZoomRatio() + delta, options)
  }

  zoomTo(ratio: number, options?: ZoomOptions): void {
    this.setZoomRatio(ratio, options)
  }

  zoomOut(options?: ZoomOptions): void {
    this.zoomTo(this.getZoomableStore().getZoomOutRatio(), options)
  }

  zoomIn(options?: ZoomOptions): void {
    this.zoomTo(this.getZoomableStore().getZoomInRatio(), options)
  }

  zoomReset(): void {
    this.zoomTo(this.getDefaultRatio())
  }

  zoomFit(options?: ZoomOptions): void {
    this.zoomTo(this.getFitRatio(), options)
  }

  /** What the floating bar's display button does. */
  zoomDisplay(): void {}

  /** Ends the item shown. */
  cleanup(): void {
    this.setZoomRatio(this.getDefaultRatio())
  }
}
