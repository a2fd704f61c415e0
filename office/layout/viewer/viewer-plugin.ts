import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { ZoomPlugin } from './zoom-plugin.ts'

/** px */
export interface Size {
  readonly width: number
  readonly height: number
}

/** Something to mark and to scroll to. What else it holds depends on the build. */
export interface HighlightTarget {
  /** the target shows this file, such as a picture */
  readonly fileId?: string
  readonly [key: string]: unknown
}

export interface HighlightOptions {
  readonly skipMarker?: boolean
  readonly skipScroll?: boolean
}

export interface HighlightResult {
  readonly removeMarker?: () => void
  readonly scrollPromise?: Promise<unknown>
}

export interface HighlightStyle {
  /** a CSS colour */
  readonly markerColor?: string
  /** takes the place of the colour */
  readonly markerClass?: string
}

export interface ViewerPluginOptions {
  readonly highlightConfig?: {
    readonly default?: HighlightStyle
    /** of targets that show a file */
    readonly media?: HighlightStyle
  }
}

/** What the application around a read-only document asks of it. */
export abstract class ViewerPlugin extends EditorPlugin<ViewerPluginOptions> {
  static override readonly pluginName: string = 'viewer'
  static override readonly pluginDependency: readonly string[] = ['draw']

  readonly draw = this.pm.getPlugin<DrawPlugin>('draw')!
  readonly highlightConfig = { default: {}, media: {}, ...this.options.highlightConfig }

  /** At zoom 1. */
  abstract getPageSize(): Size
  abstract getPageCount(): number
  /** Nothing for a target that the document doesn't have. */
  abstract doHighlight(
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined

  override init(): void {
    super.init()
    const mode = this.pm.getMode()
    if (mode !== 'viewer') {
      throw new Error(`Plugin viewer requires DocEngine in "viewer" mode: ${mode}`)
    }
  }

  /** Links and pictures stay where they are when the pages are moved by mouse. */
  override bindEvents(): void {
    this.bindEvent(this.pm.wrapper, 'dragstart', event => event.preventDefault())
  }

  getZoomValue(): number {
    return this.pm.getPlugin<ZoomPlugin>('zoom')?.getZoomValue() ?? 1
  }

  /** As the page shows on the screen. */
  getClientPageSize(): Size {
    const { width, height } = this.getPageSize()
    const zoom = this.getZoomValue()
    return { width: Math.round(width * zoom), height: Math.round(height * zoom) }
  }

  /** Marks all targets and scrolls to the first one. */
  async highlight(
    targets: HighlightTarget | readonly HighlightTarget[],
    options: HighlightOptions = {},
  ): Promise<Required<HighlightResult>> {
    const list: readonly HighlightTarget[] = Array.isArray(targets) ? targets : [targets]
    // The markers go by where things are, so what is still to be drawn comes first.
    await this.pm.nextTick()
    const results = list.map((target, index) =>
      this.doHighlight(target, index === 0 ? options : { ...options, skipScroll: true }),
    )
    return {
      removeMarker: () => {
        for (const result of results) result?.removeMarker?.()
      },
      scrollPromise: Promise.all(results.map(result => result?.scrollPromise)).then(() => {}),
    }
  }

  fillHighlightMarkerStyle(marker: HTMLElement, { fileId }: HighlightTarget): void {
    const style: HighlightStyle = this.highlightConfig[fileId ? 'media' : 'default'] ?? {}
    if (style.markerClass) marker.classList.add(style.markerClass)
    else if (style.markerColor) marker.style.background = style.markerColor
  }
}
