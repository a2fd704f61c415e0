import type { Size } from '#common/size.ts'
import { logger } from '#office/view/core/logger.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import type {
  Highlighter,
  HighlightListResult,
  HighlightOptions,
  HighlightResult,
  HighlightTarget,
} from './highlights/highlighter.ts'
import { selectWholeParagraphs } from './select-paragraphs.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly viewer: ViewerPlugin
  }
}

export interface HighlightStyle {
  /** a CSS colour */
  readonly markerColor?: string
  /** one or several, with spaces between them; takes the place of the colour */
  readonly markerClass?: string
}

export interface ViewerPluginOptions {
  /** for an engine that has the code of highlights from the beginning */
  readonly highlights?: HighlightsModule
  readonly highlightConfig?: {
    readonly default?: HighlightStyle
    /** of targets that show a file */
    readonly media?: HighlightStyle
  }
}

/** The code of highlights. */
export interface HighlightsModule {
  createHighlighter(viewer: ViewerPlugin): Highlighter
}

/** What the application around a read-only document needs to know of it, and its highlights. */
export abstract class ViewerPlugin extends EditorPlugin<ViewerPluginOptions> {
  static override readonly pluginName: string = 'viewer'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!
  readonly highlightConfig = { default: {}, media: {}, ...this.options.highlightConfig }

  /**
   * Whether `getPageCount` is right while only the beginning of a file has been read. It is for slides: those that are still
   * to be read are there as empty ones.
   */
  readonly hasAllPages: boolean = false

  /** At zoom 1. */
  abstract getPageSize(): Size
  abstract getPageCount(): number
  /** How many are drawn, from the first one on: 1.5 where the second one is half full. */
  abstract getDrawnPages(): number
  /** Loaded with the first highlight, as most documents are read without any. */
  protected abstract loadHighlights(): Promise<HighlightsModule>

  #highlights = this.options.highlights
  #highlighter: Highlighter | undefined

  override init(): void {
    super.init()
    const mode = this.pm.getMode()
    if (mode !== 'viewer') {
      throw new Error(`Plugin viewer requires DocEngine in "viewer" mode: ${mode}`)
    }
  }

  override bindEvents(): void {
    const { wrapper } = this.pm
    // Links and pictures stay where they are when the pages are moved by mouse.
    this.bindEvent(wrapper, 'dragstart', event => event.preventDefault())
    this.bindEvent(wrapper, 'click', event => event.detail > 2 && selectWholeParagraphs())
  }

  getZoomValue(): number {
    return this.pm.getPlugin('zoom')?.getZoomValue() ?? 1
  }

  /** The size of a page on the screen. */
  getClientPageSize(): Size {
    const { width, height } = this.getPageSize()
    const zoom = this.getZoomValue()
    return { width: Math.round(width * zoom), height: Math.round(height * zoom) }
  }

  /** px on the screen over so many pages from the first one on, 1.5 for half of the second one, with `gap` px below each */
  getHeightOf(pages: number, gap: number): number {
    return pages * (this.getClientPageSize().height + gap)
  }

  /** How many pages that height takes. */
  getPagesIn(height: number, gap: number): number {
    return height / (this.getClientPageSize().height + gap)
  }

  /** Marks all targets and scrolls to the first one. */
  async highlight(
    targets: HighlightTarget | readonly HighlightTarget[],
    options: HighlightOptions = {},
  ): Promise<HighlightListResult> {
    const list: readonly HighlightTarget[] = Array.isArray(targets) ? targets : [targets]
    this.#highlights ??= await this.#loadOrReport()
    // Markers are put where things are drawn, so all drawing has to be done.
    await this.pm.nextTick()
    const results = list.map((target, index) =>
      this.doHighlight(target, index === 0 ? options : { ...options, skipScroll: true }),
    )
    return {
      isFirstFound: results[0] !== undefined,
      removeMarker: () => {
        for (const result of results) result?.removeMarker?.()
      },
      scrollPromise: Promise.all(results.map(result => result?.scrollPromise)).then(() => {}),
    }
  }

  /** Nothing for a target that isn't there, nor in a viewer before `highlight` has loaded what it takes. */
  doHighlight(target: HighlightTarget, options: HighlightOptions): HighlightResult | undefined {
    const { doc: root, commentStore } = this.pm
    this.#highlighter ??= this.#highlights?.createHighlighter(this)
    return this.#highlighter?.highlight({ root, commentStore }, target, options)
  }

  /** A document can be read without its highlights. */
  async #loadOrReport(): Promise<HighlightsModule | undefined> {
    try {
      return await this.loadHighlights()
    } catch (error) {
      logger.error('Failed to load what marks highlights.', error)
      return undefined
    }
  }

  fillHighlightMarkerStyle(marker: HTMLElement, { fileId }: HighlightTarget): void {
    const style: HighlightStyle = this.highlightConfig[fileId ? 'media' : 'default'] ?? {}
    if (style.markerClass) marker.className += ` ${style.markerClass}`
    else if (style.markerColor) marker.style.background = style.markerColor
  }
}
