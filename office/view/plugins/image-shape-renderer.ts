import { randomId } from '#common/random-id.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { RectData } from '#office/drawing/geometry/rect-data.ts'
import { Matrix } from '#office/drawing/math/matrix.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import {
  createSvgElement,
  drawPaths,
  type ShapeDrawOptions,
  ShapeRenderer,
} from './shape-renderer.ts'

/** A rectangle in the terms of SVG. */
export interface SvgBox {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** A picture cut out along the outline, with the stroke all outside: it never covers the picture. */
export abstract class ImageShapeRenderer extends ShapeRenderer {
  /** the whole picture, of which the outline may show a part */
  abstract getImageRect(info: DrawingGeometryInfo): RectData
  abstract getImageFileId(info: DrawingGeometryInfo): string

  // The shape's group holds a clip path and a group with the picture.

  override drawShape(group: Element, info: DrawingGeometryInfo, options: ShapeDrawOptions): void {
    if (!group.hasChildNodes()) {
      group.append(this.createImageClipPath(group), this.createImageGroup(group))
      this.drawImageClipId(group)
    }
    const [clipPath, imageGroup] = group.children
    const paths = info.drawPathAttrs({ type: options.pathType, stroke: false, fill: false })
    drawPaths(clipPath!, paths)
    this.drawImage(imageGroup!.firstElementChild!, info)
  }

  createImageClipPath(group: Element): SVGElement {
    return createSvgElement(group, 'clipPath')
  }

  createImageGroup(group: Element): SVGElement {
    const imageGroup = createSvgElement(group, 'g')
    const image = imageGroup.appendChild(createSvgElement(group, 'image'))
    image.setAttribute('preserveAspectRatio', 'none')
    return imageGroup
  }

  /** Ids hold for the whole page, so each copy of a drawing needs its own: call it for each. */
  drawImageClipId(group: Element): void {
    linkById(group, 'crop_', 'clip-path')
  }

  drawImage(image: Element, info: DrawingGeometryInfo): void {
    const { l, t, w, h } = this.getImageRect(info)
    const transform = Matrix.createTranslate(l, t).toString()
    setAttributes(image, { width: w, height: h, transform })
    this.view.getPlugin('image')?.loadImageDom(image, 'foreground', this.getImageFileId(info), {
      // Editors only take an address that is there at once.
      sync: this.view.isWritable(),
      useLoadingImage: true,
      useFallbackImage: true,
    })
  }

  // The stroke's group holds a mask and a group with the outline, twice as wide as it will show.

  override drawStroke(group: Element, info: DrawingGeometryInfo, options: ShapeDrawOptions): void {
    // Most pictures have no outline; a mask costs the browser a layer.
    if (info.getStrokeWidth() <= 0) {
      group.replaceChildren()
      return
    }
    if (!group.hasChildNodes()) {
      group.append(this.createStrokeMask(group), this.createStrokeBodyGroup(group))
      this.drawStrokeMaskId(group)
    }
    const [mask, body] = group.children
    this.drawStrokeMask(mask!, info, options)
    this.drawStrokeBodyGroup(body!, info, options)
  }

  createStrokeMask(group: Element): SVGElement {
    const mask = createSvgElement(group, 'mask')
    mask.setAttribute('maskUnits', 'userSpaceOnUse')
    mask.append(createSvgElement(group, 'rect'))
    return mask
  }

  createStrokeBodyGroup(group: Element): SVGElement {
    return createSvgElement(group, 'g')
  }

  /** As `drawImageClipId`. */
  drawStrokeMaskId(group: Element): void {
    linkById(group, 'mask_', 'mask')
  }

  /** White shows, black hides: the outline shows everywhere but on the picture. */
  drawStrokeMask(
    mask: Element,
    info: DrawingGeometryInfo,
    { pathType: type }: ShapeDrawOptions,
  ): void {
    const box = computeStrokeMaskBox(info.getDisplayRect(), info.getStrokeWidth())
    setAttributes(mask, box)
    setAttributes(mask.firstElementChild!, { ...box, fill: '#FFFFFF', 'fill-opacity': 1 })
    const paths = info.drawPathAttrs({ type, stroke: false, fill: false })
    drawPaths(
      mask,
      paths.map(path => ({ ...path, fill: '#000000', 'fill-opacity': 1 })),
    )
  }

  drawStrokeBodyGroup(
    body: Element,
    info: DrawingGeometryInfo,
    { pathType: type }: ShapeDrawOptions,
  ): void {
    const stroke = { 'stroke-width': info.getStrokeWidth() * 2 }
    const paths = info.drawPathAttrs({ type, stroke, fill: false })
    drawPaths(
      body,
      paths.map(path => ({ ...path, fill: 'transparent', 'fill-opacity': 1 })),
    )
  }
}

export class PictureShapeRenderer extends ImageShapeRenderer {
  getImageRect(info: DrawingGeometryInfo): RectData {
    return info.getImageRect()
  }

  getImageFileId(info: DrawingGeometryInfo): string {
    return info.getImageFileId()
  }
}

/** In whole pixels, with room for the stroke outside the outline: twice its width, as pointed corners reach further out. */
export function computeStrokeMaskBox(
  { l, t, r, b }: Pick<RectData, 'l' | 't' | 'r' | 'b'>,
  strokeWidth: number,
): SvgBox {
  const room = 2 * Math.ceil(strokeWidth)
  const x = Math.floor(l) - room
  const y = Math.floor(t) - room
  return { x, y, width: Math.ceil(r) + room - x, height: Math.ceil(b) + room - y }
}

/** Gives the group's first element a new id, by which the second one refers to it. */
function linkById(group: Element, prefix: string, attribute: string): void {
  const [definition, user] = group.children
  if (!definition || !user) return
  definition.id = prefix + randomId()
  user.setAttribute(attribute, `url(#${definition.id})`)
}
