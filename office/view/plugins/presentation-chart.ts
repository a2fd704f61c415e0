import type { Size } from '#common/size.ts'
import { createHTMLImageElement } from '#office/model/dom/elements.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { ChartPlugin } from './chart.ts'
import type { ImageTask } from './image-loader.ts'

/** Types of charts on slides draw an SVG image themselves. */
interface SlideChartType extends NodeType {
  getImageDOM(element: Element): Element
}

export class PresentationChartPlugin extends ChartPlugin {
  getChartSize(chart: Node): Size {
    return {
      width: chart.getState<number>('width') ?? 0,
      height: chart.getState<number>('height') ?? 0,
    }
  }

  placeImage(element: Element, chart: Node, { width, height }: Size, isCopied: boolean): Element {
    if (!isCopied) return (chart.type as SlideChartType).getImageDOM(element)
    const image = createHTMLImageElement(null, width, height)
    element.append(image)
    return image
  }

  /** In a viewer, charts wait like pictures until their slide comes near the view. */
  protected override showDrawn(image: Element, draw: () => Promise<ImageTask>): void {
    if (this.draw.getDrawTarget() !== 'viewer') super.showDrawn(image, draw)
    else this.imageLoader.postponeImageDom(image, draw)
  }
}
