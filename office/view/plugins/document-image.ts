import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { createHTMLImageElement } from '#office/model/dom/elements.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { ImagePlugin } from './image.ts'
import { bulletPictureAttr } from './list.ts'

/** Positions in a text, which fill a page: a screen seldom shows more */
const positionsInView = 3000
const picturesInView = 4

export class DocumentImagePlugin extends ImagePlugin {
  override bindEvents(): void {
    super.bindEvents()
    this.bindEvent(this.pm, 'startDraw', this.onStartDraw, this)
    this.bindEvent(this.draw, 'render', this.onPictureDrawRender, this, { checker: 'Picture' })
    this.bindEvent(this.draw, 'render', this.onFileDrawRender, this, { checker: 'Image' })
    // After `ListPlugin`, which draws the bullets
    this.bindEvent(this.draw, 'render', this.onParagraphDrawRender, this, {
      checker: 'Paragraph',
      priority: -1,
    })
  }

  /** A slow phone shows the first blocks before it draws the next ones: their pictures are read meanwhile. */
  onStartDraw(doc: RootNode): void {
    if (!this.pm.flushing.isFirstView) return
    const fileIds = new Set<string>()
    doc.queryChildNode('EditArea')?.nodesBetween(0, positionsInView, node => {
      const config = node.is('Picture') ? node.getAttrValue<DrawingConfig>('config') : undefined
      if (config?.file_id && fileIds.size < picturesInView) fileIds.add(config.file_id)
    })
    this.askAhead(fileIds)
  }

  /** The bullets of lists may be pictures, whose places are marked. */
  onParagraphDrawRender(element: Element): Element {
    for (const bullet of element.querySelectorAll(`[${bulletPictureAttr}]`)) {
      void this.loadImageDom(bullet, 'background', bullet.getAttribute(bulletPictureAttr))
    }
    return element
  }

  /** Other programs know nothing of drawings: they get a plain image. */
  onPictureDrawRender(element: Element, picture: Node, pass: DomRenderPass): Element {
    const id = picture.getAttrValue<string>('id')
    if (!id || !pass.isTarget('clipboard')) return element
    const info: DrawingGeometryInfo | undefined = this.pm.getPlugin('geometry')?.getGeometryInfo(id)
    if (info?.getDrawingSchema() !== 'picture') return element
    const url = this.renderImageUrlSync(info.getImageFileId(), { renderTarget: 'clipboard' })
    if (!url) return element
    const image = createHTMLImageElement(url, info.getRectWidth(), info.getRectHeight())
    // For documents that it is pasted into: they read the drawing's settings from it.
    image.setAttribute('graph-config', JSON.stringify(info.extractShapeConfig()))
    return image
  }

  /** Editors mark a picture as "temp" while it is being prepared. In its place a colour and an icon are shown. */
  onFileDrawRender(element: Element, file: Node, pass: DomRenderPass): Element {
    const image = element.firstElementChild
    const isPreparing = file.getAttrValue('file_type') === 'temp' && pass.isTarget('major')
    const isWaiting = isPreparing && image?.nodeName.toLowerCase() === 'img'
    if (!isWaiting || !file.is('InlineObject')) return element
    this.imageLoader.setImageElementUrl(image, 'foreground', this.getFallbackImageUrl())

    const { width, height } = file.type.getObjectSize(file)
    if (!this.shouldShowPreparingIcon(width, height)) return element
    const icon = this.createPreparingIcon('background', 'span')
    if (!icon) return element
    const border = file.type.getObjectBorder(file)
    setInlineStyle(icon, {
      display: 'block',
      position: 'absolute',
      left: `${border.left}px`,
      top: `${border.top}px`,
      width: `${width}px`,
      height: `${height}px`,
      backgroundPosition: '50%',
      backgroundRepeat: 'no-repeat',
    })
    element.append(icon)
    return element
  }
}
