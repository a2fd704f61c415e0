/*
 * Decides when charts get drawn. For the 'viewer' target a chart's draw is handed to the image
 * loader and held back until its image comes near the scroller; for other targets the base class
 * handles it at once. The rest reads a chart's size and places its image element.
 */
import type { Size } from '#common/size.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { createHTMLImageElement } from '#office/model/dom/elements.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { ChartPlugin } from './chart.ts'
import type { ImageTask } from './image-loader.ts'
import { NearElements } from './near-elements.ts'

export class DocumentChartPlugin extends ChartPlugin {
  #near: NearElements | undefined

  override bindEvents(): void {
    super.bindEvents()
    if (this.draw.getDrawTarget() !== 'viewer') return
    const scroller = this.pm.getPlugin('scroll')?.getDefaultScrollerInfo().dom
    const load = (image: Element) => void this.imageLoader.loadImageDom(image)
    const near = new NearElements(scroller ?? this.pm.root.body, load)
    this.#near = near
    this.monStopper(() => near.disconnect())
  }

  /** In a viewer, a chart isn't drawn before it comes near the view. What draws charts loads with the first. */
  protected override showDrawn(image: Element, draw: () => Promise<ImageTask>): void {
    if (!this.#near) {
      super.showDrawn(image, draw)
      return
    }
    // The draw goes to the loader before the watch starts, because `load` later passes on nothing
    // but the image.
    this.imageLoader.postponeImageDom(image, draw)
    this.#near.watch(image)
  }

  /**
   * A missing or non-numeric attribute gives NaN, not 0, while "120px" gives 120.
   */
  getChartSize(chart: Node): Size {
    return {
      width: Number.parseFloat(chart.getAttrValue('width') ?? ''),
      height: Number.parseFloat(chart.getAttrValue('height') ?? ''),
    }
  }

  placeImage(element: Element, _chart: Node, { width, height }: Size): Element {
    const image = createHTMLImageElement(null, width, height)
    setInlineStyle(image, { display: 'block', position: 'absolute' })
    element.append(image)
    return image
  }
}
