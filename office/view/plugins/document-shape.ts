import { liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import { firstElementDescendant } from '#office/model/dom/tree.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { PictureShapeRenderer } from './image-shape-renderer.ts'
import { ShapePlugin, type ShapeRendererConstructor } from './shape.ts'
import { createSvgElement, PathShapeRenderer, type ShapeDrawOptions } from './shape-renderer.ts'

const drawingClass = 'orli-o-doc-pm-drawing'

/**
 * A drawing's node gives a wrapper, and in it the text of a shape. The graphic goes before the text:
 *
 *     wrapper > svg > location group > shape group, stroke group
 */
export class DocumentShapePlugin extends ShapePlugin {
  override bindEvents(): void {
    this.bindEvent(this.draw, 'afterChildRender', this.onDrawingDrawAfterChildRender, this, {
      checker: 'Drawing',
    })
  }

  getShapeRendererConstructors(): Readonly<Record<string, ShapeRendererConstructor>> {
    return { shape: PathShapeRenderer, connector: PathShapeRenderer, picture: PictureShapeRenderer }
  }

  onDrawingDrawAfterChildRender(drawing: Node, element: Element, pass: DomRenderPass): void {
    if (!pass.isTarget('display')) return
    const wrapper = findWrapper(element)
    const id = drawing.getAttrValue<string>('id')
    const info = id ? this.pm.getPlugin('geometry')?.getGeometryInfo(id) : undefined
    if (!info) {
      this.hideWrapper(wrapper)
      return
    }
    this.drawWrapper(wrapper, info)
    const options: ShapeDrawOptions = { pathType: 'all', target: pass.getTarget() }
    this.drawGraphicShape(wrapper, info, options)
    this.drawGraphicStroke(wrapper, info, options)
  }

  hideWrapper(wrapper: HTMLElement): void {
    for (const child of wrapper.children) (child as HTMLElement).style.display = 'none'
  }

  drawWrapper(wrapper: HTMLElement, info: DrawingGeometryInfo): void {
    const { w, h } = info.getPaddingRect()
    const zIndex = info.isInline() ? '' : String(info.getZOrder())
    const mixBlendMode = info.config.darkens ? 'darken' : ''
    setInlineStyle(wrapper, { width: `${w}px`, height: `${h}px`, zIndex, mixBlendMode })
    if (liesOverText(info.config)) this.placeOverText(wrapper, info)
    const text = wrapper.firstElementChild
    if (text && info.getDrawingSchema() === 'shape') this.drawTextFrame(text as HTMLElement, info)
    this.drawGraphicFrame(wrapper, info)
  }

  /**
   * An absolute element without `left` and `top` stands where its line begins, and margins move it from there. The line
   * sets `--orli-over-text-down` for all its drawings. `--orli-o-column-left` says how far the paragraph's column is from the
   * first one (`shiftAside`): drawings that don't move with the column take that back.
   */
  placeOverText(wrapper: HTMLElement, info: DrawingGeometryInfo): void {
    const { l, t } = info.getClientPaddingRect()
    const isOnPage = info.config.alignment === 'over-page'
    setInlineStyle(wrapper, {
      position: 'absolute',
      marginLeft: info.config.staysBesideColumns
        ? `calc(${l}px - var(--orli-o-column-left, 0px))`
        : `${l}px`,
      ...(isOnPage
        ? { top: `${t}px` }
        : { marginTop: `calc(${t}px + var(--orli-over-text-down, 0px))` }),
      // Without an order, what comes later in the text lies on top.
      ...(info.getZOrder() !== 0 && { zIndex: String(info.getZOrder()) }),
    })
  }

  // The graphic

  drawGraphicFrame(wrapper: HTMLElement, info: DrawingGeometryInfo): void {
    const { l, t, ...size } = info.getPaddingRect()
    // At least 1px: browsers round fractions, which would scale the drawing, and show no SVG without a size.
    const [w, h] = [Math.max(size.w, 1), Math.max(size.h, 1)]
    const frame = this.createGraphicFrame(wrapper)
    setAttributes(frame, { width: w, height: h, viewBox: `${l} ${t} ${w} ${h}` })
    wrapper.prepend(frame)
    this.drawGraphicLocation(wrapper, info)
  }

  createGraphicFrame(wrapper: Element): SVGElement {
    const frame = createSvgElement(wrapper, 'svg')
    setAttributes(frame, {
      class: `${drawingClass}-graphic`,
      fill: 'none',
      stroke: 'none',
      'fill-rule': 'evenodd',
      overflow: 'visible',
    })
    const location = this.createLocationGroup(wrapper)
    location.append(this.createShapeGroup(wrapper), this.createStrokeGroup(wrapper))
    frame.append(location)
    return frame
  }

  createLocationGroup(wrapper: Element): SVGElement {
    return createSvgElement(wrapper, 'g')
  }

  createShapeGroup(wrapper: Element): SVGElement {
    return createTouchableGroup(wrapper)
  }

  createStrokeGroup(wrapper: Element): SVGElement {
    return createTouchableGroup(wrapper)
  }

  findGraphicLocation(wrapper: Element): Element | null | undefined {
    return wrapper.firstElementChild?.firstElementChild
  }

  drawGraphicLocation(wrapper: Element, info: DrawingGeometryInfo): void {
    this.findGraphicLocation(wrapper)?.setAttribute('transform', info.renderTransform())
  }

  drawGraphicShape(wrapper: Element, info: DrawingGeometryInfo, options: ShapeDrawOptions): void {
    const { shape } = this.#findGroups(wrapper)
    if (shape) this.getShapeRenderer(info.getDrawingSchema())?.drawShape(shape, info, options)
  }

  drawGraphicStroke(wrapper: Element, info: DrawingGeometryInfo, options: ShapeDrawOptions): void {
    const { stroke } = this.#findGroups(wrapper)
    if (stroke) this.getShapeRenderer(info.getDrawingSchema())?.drawStroke(stroke, info, options)
  }

  /** In the order in which `createGraphicFrame` puts them. */
  #findGroups(wrapper: Element): { readonly shape?: Element; readonly stroke?: Element } {
    const [shape, stroke] = this.findGraphicLocation(wrapper)?.children ?? []
    return { shape, stroke }
  }

  // The text

  drawTextFrame(frame: HTMLElement, info: DrawingGeometryInfo): void {
    const { w, h } = info.getViewRect()
    const { l, t } = info.getViewPadding()
    frame.classList.add(`${drawingClass}-text`)
    setInlineStyle(frame, { left: `${l}px`, top: `${t}px`, width: `${w}px`, height: `${h}px` })
    const textBox = frame.firstElementChild
    if (textBox) this.drawTextLocation(textBox as HTMLElement, info)
  }

  /** Turned with the shape, but never mirrored. */
  drawTextLocation(textBox: HTMLElement, info: DrawingGeometryInfo): void {
    const { l, t } = info.getViewRect()
    setInlineStyle(textBox, {
      left: `${-l}px`,
      top: `${-t}px`,
      transform: info.renderTransform({ flipMode: 'vertical' }),
      transformOrigin: '0 0',
    })
  }
}

function createTouchableGroup(wrapper: Element): SVGElement {
  const group = createSvgElement(wrapper, 'g')
  group.setAttribute('pointer-events', 'visiblePainted')
  return group
}

/** The node's own element, inside of what marks and the line put around it. */
function findWrapper(element: Element): HTMLElement {
  const container = new PmElement(element).getChildContainer()
  const own = container ? container.parentElement : firstElementDescendant(element)
  return (own ?? element) as HTMLElement
}
