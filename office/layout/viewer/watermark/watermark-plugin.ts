/*
 * Keeps the watermark drawings on the pages in step with the document's settings. A display render
 * gives a page its wrapper element, and pagination rereads the settings and fills the wrappers:
 * those of the whole document when the settings changed, otherwise those of the pages it was told
 * of. The drawing comes from a creator picked by the watermark's type. The box and settings
 * version noted on a page element decide whether it is drawn anew, so settings must be taken over
 * before pages are synced.
 */
import { isEqual } from 'es-toolkit'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { readWatermark, type Watermark } from '#office/schema/containers/document-settings.ts'
import { measureTextMetrics } from '#office/text/measuring/text-metrics.ts'
import {
  EditorPlugin,
  type PluginSubscriptions,
} from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { ImageWatermarkCreator, type ImageWatermarkOptions } from './image-watermark-creator.ts'
import { TextWatermarkCreator } from './text-watermark-creator.ts'
import type { WatermarkCreator } from './watermark-creator.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly watermark: WatermarkPlugin
  }
}

declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    watermarkSettingsChange: (settings: Watermark | undefined) => void
  }
}

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    watermark_dom: HTMLElement
    /** left, top, width and height of its room on the page, as CSS lengths */
    watermark_box: string
    watermark_settings_version: number
  }
}

export type WatermarkPluginOptions = Omit<ImageWatermarkOptions, 'imageLoader'>

/** Draws the document's watermark behind the text of every page. */
export class WatermarkPlugin extends EditorPlugin<WatermarkPluginOptions> {
  static override readonly pluginName = 'watermark'
  /**
   * Names the plugins that are fetched below with a non-null assertion; one dropped from here
   * could be absent when it is asked for.
   */
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'image', 'paginator']

  static override get pluginSubscriptions(): PluginSubscriptions {
    return { watermarkSettingsChange: new Subscription() }
  }

  readonly #paginator = this.pm.getPlugin('paginator')!
  readonly #creators: ReadonlyMap<string, WatermarkCreator> = new Map<string, WatermarkCreator>([
    [
      'image',
      new ImageWatermarkCreator({
        ...this.options,
        // The result is dropped, so `create` hands back its drawing without waiting for the
        // picture to load.
        imageLoader: (image, fileId) => {
          void this.pm.getPlugin('image')!.loadImageDom(image, 'foreground', fileId)
        },
      }),
    ],
    [
      'text',
      new TextWatermarkCreator({
        textSizeComputer: (text, font) => measureTextMetrics(text, { font }),
      }),
    ],
  ])
  #settings: Watermark | undefined
  /** Each page notes the version that it shows. */
  #settingsVersion = 0

  override bindEvents(): void {
    const draw = this.pm.getPlugin('draw')!
    this.bindEvent(draw, 'afterRender', this.onPageDrawAfterRender, this, { checker: 'Page' })
    this.bindEvent(this.pm, 'paginate', this.onPaginate, this)
  }

  onPageDrawAfterRender(_page: Node, element: Element, pass: DomRenderPass): void {
    if (pass.isTarget('display')) this.ensureWatermarkWrapper(element)
  }

  /** Only pages that were filled may have another room for their content. */
  onPaginate(pages: readonly number[]): void {
    // The update has to run first: it raises the version that `syncPage` compares. A change
    // concerns pages outside `pages` too, hence the full pass.
    if (this.updateWatermarkSettings()) this.syncAll()
    else for (const index of pages) this.syncPage(index)
  }

  getWatermarkSettings(): Watermark | undefined {
    return this.#settings
  }

  computeWatermarkSettings(): Watermark | undefined {
    return readWatermark(this.pm.doc.queryChildNode('Settings'))
  }

  /** Takes over what the document says now. Gives whether that has changed. */
  updateWatermarkSettings(): boolean {
    const settings = this.computeWatermarkSettings()
    if (isEqual(settings, this.#settings)) return false
    this.#settings = settings
    // Settings and version are both in place before the event goes out, so a listener that reads
    // the settings or syncs pages works with the new state.
    this.#settingsVersion++
    this.pm.dispatchEvent('watermarkSettingsChange', settings)
    return true
  }

  syncAll(): void {
    this.syncPages(0, this.#paginator.getPageCount() - 1)
  }

  syncPages(first: number, last: number): void {
    // Both ends are cut to the pages there are: with three pages, −1 to 9 visits 0, 1 and 2.
    // Without pages the end is −1 and the loop doesn't run.
    const end = Math.min(last, this.#paginator.getPageCount() - 1)
    for (let index = Math.max(first, 0); index <= end; index++) this.syncPage(index)
  }

  syncPage(index: number): void {
    const page = this.#paginator.getPageDOM(index)
    const wrapper = page && this.ensureWatermarkWrapper(page)
    if (!wrapper) return
    const { left, top } = this.#paginator.getPagePadding(index)
    const { width, height } = this.#paginator.getPageContentSize(index)
    const box = `${left}px ${top}px ${width}px ${height}px`
    const handle = new PmElement(page)
    const isMoved = handle.syncData('watermark_box', box)
    if (isMoved) {
      const { style } = wrapper
      style.left = `${left}px`
      style.top = `${top}px`
      style.width = `${width}px`
      style.height = `${height}px`
    }
    // Compared even when the box has moved, so that the new version is noted now and the next sync
    // doesn't draw the same thing again.
    const isChanged = handle.syncData('watermark_settings_version', this.#settingsVersion)
    // An empty list clears the wrapper, which is how a watermark that was removed leaves the page.
    if (isMoved || isChanged) wrapper.replaceChildren(...this.#draw(index))
  }

  #draw(index: number): readonly Element[] {
    const drawing = this.createWatermark(index)
    return drawing ? [drawing] : []
  }

  createWatermark(index: number): SVGElement | undefined {
    const settings = this.#settings
    // Page indexes count from 0, so this leaves out the first page alone.
    if (index === 0 && settings?.config.skipsFirst) return undefined
    const content = this.#paginator.getPageContentSize(index)
    // A type without a creator gives undefined, and the page stays empty just as it does without
    // settings.
    return settings && this.#creators.get(settings.type)?.create(settings, content)
  }

  /**
   * Can be called repeatedly: the wrapper is remembered on the page element, so the render handler
   * and `syncPage` share one. Undefined when the page has no body to put it in.
   */
  ensureWatermarkWrapper(page: Element): HTMLElement | undefined {
    const handle = new PmElement(page)
    const known = handle.getData('watermark_dom')
    if (known) return known
    const body = page.querySelector('.orli-o-doc-pm-page-body')
    if (!body) return undefined
    const wrapper = page.ownerDocument.createElement('div')
    wrapper.className = `${this.pluginClassPrefix}page-wrapper`
    handle.setData('watermark_dom', wrapper)
    // It goes in front of the body's other children, which follow it in document order and so can
    // paint over it.
    body.prepend(wrapper)
    return wrapper
  }
}
