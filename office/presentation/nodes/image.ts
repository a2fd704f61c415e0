/*
 * Draws a picture on a slide as an SVG image that is cut to an outline, and finds the drawn
 * elements again in the DOM. The outline comes from the node's geometry, and the picture's place
 * from `img_transform` applied to the box size in the state. Drawing and finding go through one
 * shared `DrawnParts`, so the finders don't count children of the body themselves.
 */
import { isEqual } from 'es-toolkit'
import { randomId } from '#common/random-id.ts'
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { shapeGeometries } from '#office/drawing/geometry/shape-geometries.ts'
import type { ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import { createImageDefault, type TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { description } from '#office/schema/objects/description.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { AbstractImageType } from './abstract-image.ts'
import { strokeAttrs } from './paint-attrs.ts'

export const imageAttrs = {
  ...strokeAttrs(false),
  file_id: AttrSpec.create({ default: '' }),
  alt: description,
  /** marks a picture that is still being prepared */
  ref: AttrSpec.optional,
  opacity: AttrSpec.createOptional({ empty_value: 1 }),
  /** cuts the picture to an outline */
  shape_type: AttrSpec.optional,
  /** the whole picture's place in its box, in fractions of the box: a cropped one is larger */
  img_transform: AttrSpec.create({ deep: TransformUtil.getImageAttrs() }),
  cust_points: AttrSpec.create({ default: emptyObject }),
} satisfies AttrMap

/**
 * `renderPicture` draws with these names and `getImageGroupDOM` searches with them, so a renamed
 * part has to change in each of these places.
 */
const clippedGroups = new DrawnParts('clipPath', 'image')

export class SlideImageType extends AbstractImageType {
  get isImage(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return imageAttrs
  }

  override getFileId({ attrs }: Node): string {
    return attrs.file_id as string
  }

  override getGeometry(node: Node): ShapeGeometry {
    // A shape type that the table doesn't know, or none at all, falls back to the geometry of the
    // base type.
    return shapeGeometries.get(node.attrs.shape_type) ?? super.getGeometry(node)
  }

  isCropped({ attrs }: Node): boolean {
    // Compared by content, since two records with the same numbers are still different objects to
    // `===`.
    return !isEqual(attrs.img_transform, createImageDefault())
  }

  getImageGroupDOM(dom: Element): Element | null {
    // The part called "image" is the group with the clip path; the image element itself is its
    // first child.
    return clippedGroups.find(this.getPictureGroupDOM(dom), 'image')
  }

  getImageDOM(dom: Element): Element | null {
    return this.getImageGroupDOM(dom)?.firstElementChild ?? null
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = { ...super.renderAttrsDom(attrs, node, options), ref: node.attrs.ref }
    return addInlineStyle(rendered, { opacity: String(node.getAttrValue('opacity')) })
  }

  /** Without an address: `SlideImagePlugin` gives the picture one when it is there. */
  override renderPicture(node: Node): RenderSpec {
    const size = svgElementState(node)
    const place = TransformUtil.fromImageTransform(
      size,
      node.attrs.img_transform as TransformRecord,
    )
    // `url(#…)` looks an id up in the whole document, so a picture drawn in two places needs two
    // ids. Rendering the same node again therefore gives a different spec.
    const clipId = `crop_${randomId()}`
    const outline = this.getRawPaths(node).map(({ define }): RenderSpec => ['path', { d: define }])
    // SVG allows no negative sizes: a place with width -120 is written as 120, while the matrix is
    // still worked out from the signed place. `preserveAspectRatio: 'none'` lets the picture
    // stretch to exactly this size.
    const image = {
      preserveAspectRatio: 'none',
      x: '0',
      y: '0',
      width: String(Math.abs(place.width)),
      height: String(Math.abs(place.height)),
      transform: MatrixUtil.transformToMatrixStr(place),
    }
    // The clip path sits on the group and not on the image, because the image's own `transform`
    // would move the outline along with it.
    const groups = clippedGroups.draw({
      clipPath: ['clipPath', { id: clipId }, ...outline],
      image: ['g', { 'clip-path': `url(#${clipId})` }, ['image', image]],
    })
    return drawingSpecs.createGroup(...groups)
  }
}
