import type { Size } from '#common/size.ts'
import { waitForPaint } from '#common/waiting/event-loop.ts'
import { type HighlightsModule, ViewerPlugin } from '#office/layout/viewer/viewer-plugin.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { slideClass } from './slide-class.ts'

/**
 * Elements that are copied in one frame: an object has some twenty, a line of text ten. The browser takes 0.02 ms to copy,
 * lay out and paint each.
 */
const mostCopiesInFrame = 3000

/** Shows slides one below the other at the zoom, each with what its layout and its master put behind it. */
export class SlideViewerPlugin extends ViewerPlugin {
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'slide_clone']

  /** Slides that are still to be read are empty ones. */
  override readonly hasAllPages = true

  readonly #clone = this.pm.getPlugin('slide_clone')!
  readonly #slides = this.pm.content.getElementsByClassName(slideClass)
  /** how many slides there are up to the last one that is drawn */
  #drawn = 0
  /** elements that came behind slides since the last frame */
  #copied = 0
  #nextFrame: Promise<void> | undefined

  override bindEvents(): void {
    super.bindEvents()
    const { draw, pm: view } = this
    if (draw.getDrawTarget() !== 'viewer') return
    this.bindEvent(draw, 'afterRender', this.onSlideDrawAfterRender, this, { checker: 'Slide' })
    this.bindEvent(draw, 'change', this.onSlideDrawChange, this, { checker: 'Slide' })
    this.bindEvent(draw, 'afterChildRender', this.onContentDrawAfterChildRender, this, {
      checker: 'SlideContentContainer',
    })
    if (!view.getPlugin('zoom')) return
    for (const checker of ['SlideBackground', 'SlideContentContainer']) {
      this.bindEvent(draw, 'afterRender', this.onSlideChildDrawAfterRender, this, { checker })
    }
    this.bindEvent(view, 'zoomValueChange', this.onZoomValueChange, this)
  }

  override getPageSize(): Size {
    const { doc } = this.pm
    return {
      width: doc.getAttrValue<number>('cx') ?? 0,
      height: doc.getAttrValue<number>('cy') ?? 0,
    }
  }

  override getPageCount(): number {
    return (this.pm.doc as PresentationRootNode).getSlideCount()
  }

  override getDrawnPages(): number {
    return this.#drawn
  }

  protected override loadHighlights(): Promise<HighlightsModule> {
    return import('../highlights/slide-highlights.ts')
  }

  // Sizes

  onSlideDrawAfterRender(_slide: Node, element: Element, pass: DomRenderPass): void {
    if (pass.isTarget('viewer')) this.updateSlideSize(element)
  }

  onSlideChildDrawAfterRender(_child: Node, element: Element, pass: DomRenderPass): void {
    if (pass.isTarget('viewer')) this.updateSlideChildSize(element)
  }

  onZoomValueChange(): void {
    // By elements, not by nodes: slides that are still to be drawn have places on the page, but their nodes know of none.
    for (const element of this.#slides) {
      this.updateSlideSize(element)
      const slide = new PmElement(element)
      const [background, content] = [slide.child(0), slide.child(1)]
      if (background) this.updateSlideChildSize(background)
      if (content) this.updateSlideChildSize(content)
    }
  }

  /** The slide takes the room that it has on the screen; what is on it keeps its own measures. */
  updateSlideSize(slide: Node | Element): void {
    const element = this.draw.getDom(slide) as HTMLElement | undefined
    if (!element) return
    const { width, height } = this.getClientPageSize()
    element.style.width = `${width}px`
    element.style.height = `${height}px`
  }

  updateSlideChildSize(child: Node | Element): void {
    const element = this.draw.getDom(child) as HTMLElement | undefined
    if (!element) return
    element.style.transform = `scale(${this.getZoomValue()})`
    element.style.transformOrigin = '0 0'
  }

  // What shows behind the slide's own objects

  /** A slide without a background of any colour is white, once there is something on it. */
  onSlideDrawChange(_slide: Node, element: Element): void {
    const container = new PmElement(element).childContainer()
    if (container?.hasChildNodes()) (element as HTMLElement).style.background = '#FFFFFF'
  }

  async onContentDrawAfterChildRender(
    _content: Node,
    element: Element,
    pass: DomRenderPass,
    pos: number,
  ): Promise<void> {
    const container = new PmElement(element).childContainer()
    if (!pass.isTarget('viewer') || !container?.parentElement) return
    const index = this.pm.doc.resolve(pos).findIndex('SlideContainer')
    this.#drawn = Math.max(this.#drawn, index + 1)
    // The event's other listeners run first.
    await Promise.resolve()
    const layer = container.cloneNode() as Element
    // By this attribute the engine finds the element that holds the slide's own objects.
    layer.removeAttribute('pm-container')
    layer.classList.add(`${this.pluginClassPrefix}bg-floatings`)
    container.before(layer)
    for (const object of this.#clone.listBehindSlide(index)) {
      while (this.#copied >= mostCopiesInFrame) {
        await this.#nextFrame
        if (!layer.isConnected) return
      }
      const copy = this.#clone.cloneFloating(object)
      if (!copy) continue
      this.#countCopies(copy.getElementsByTagName('*').length)
      layer.append(copy)
    }
  }

  #countCopies(count: number): void {
    this.#copied += count
    this.#nextFrame ??= waitForPaint().then(() => {
      this.#copied = 0
      this.#nextFrame = undefined
    })
  }

  /** The element that holds the objects of the slide, layout or master around the position. */
  getFloatingWrapperEl($pos: ResolvedPos): Element | undefined {
    const slide = $pos.findNode('AbstractSlide')
    const content = slide?.getContent().find(child => child.is('ContentContainer'))
    return content?.dom ? new PmElement(content.dom).childContainer() : undefined
  }
}
