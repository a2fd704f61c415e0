/*
 * Draws pictures, charts and videos as SVG and finds their parts again in the DOM. Each type puts
 * what it shows first in its body and the outline's stroke second, with sizes taken from the
 * element's state. The finders go by child positions, so the order in `renderBody` and `renderSvg`
 * and the indexes in the finders have to change together. Charts and videos are drawn here with a
 * group for the picture but without its address.
 */
import { isEqual } from 'es-toolkit'
import { createDefaultData, ensureData } from '#office/drawing/chart/data-table.ts'
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { shapeGeometries } from '#office/drawing/geometry/shape-geometries.ts'
import type { ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import { createImageDefault, type TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/block-types.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { randomId } from '#office/model/values/random-id.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { strokeAttrs } from './paint-attrs.ts'
import { SvgElementType } from './svg-element.ts'

/** A picture, a chart or a video. */
export class AbstractImageType extends SvgElementType {
  get isAbstractImage(): boolean {
    return true
  }
}

const imageAttrs: AttrMap = {
  ...strokeAttrs(false),
  file_id: AttrSpec.create({ default: '' }),
  alt: AttrSpec.optional,
  /** marks a picture that is still being prepared */
  ref: AttrSpec.optional,
  opacity: AttrSpec.createOptional({ empty_value: 1 }),
  /** cuts the picture to an outline */
  shape_type: AttrSpec.optional,
  /** the whole picture's place in its box, in fractions of the box: a cropped one is larger */
  img_transform: AttrSpec.create({ deep: TransformUtil.getImageAttrs() }),
  cust_points: AttrSpec.create({ default: emptyObject }),
}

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

  override getGeometry({ attrs }: Node): ShapeGeometry {
    // An unknown or missing shape type falls back to the geometry of the base type.
    return shapeGeometries.get(attrs.shape_type) ?? super.getGeometry()
  }

  isCropped({ attrs }: Node): boolean {
    // A deep comparison, because the attribute is a record: any value that differs from the
    // default place counts as cropping.
    return !isEqual(attrs.img_transform, createImageDefault())
  }

  getClippedImageGroupDOM(dom: Element): Element | null {
    // `renderBody` puts the clipped picture at 0 and the stroke at 1.
    return this.getBodyGroupDOM(dom)?.children[0] ?? null
  }

  getStrokeGroupDOM(dom: Element): Element | null {
    return this.getBodyGroupDOM(dom)?.children[1] ?? null
  }

  getClipPathDOM(dom: Element): Element | null {
    // Inside the clipped group the clip path is at 0 and the group that uses it at 1, as
    // `#renderClippedImage` returns them.
    return this.getClippedImageGroupDOM(dom)?.children[0] ?? null
  }

  getImageGroupDOM(dom: Element): Element | null {
    return this.getClippedImageGroupDOM(dom)?.children[1] ?? null
  }

  getImageDOM(dom: Element): Element | null {
    // The whole way from the body is child 0, the clipped group, then child 1, the group with the
    // clip path, then child 0, the image.
    return this.getImageGroupDOM(dom)?.children[0] ?? null
  }

  getCropImageWrapperDOM(dom: Element): Element | null {
    return this.getClippedImageGroupDOM(dom)
  }

  getCropTriggerWrapperDOM(dom: Element): Element | null {
    return this.getSvgDOM(dom)
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = { ...super.renderAttrsDom(attrs, node, options), ref: node.attrs.ref }
    return addInlineStyle(rendered, { opacity: String(node.getAttrValue('opacity')) })
  }

  override renderBody(node: Node): RenderSpec {
    // SVG paints in document order, so the stroke lies over the picture. It also stays outside the
    // clipped group, which would otherwise cut off the half of its width that lies beyond the
    // outline.
    return drawingSpecs.createGroup(this.#renderClippedImage(node), this.renderStroke(node))
  }

  #renderClippedImage(node: Node): RenderSpec {
    const size = svgElementState(node)
    const place = TransformUtil.fromImageTransform(
      size,
      node.attrs.img_transform as TransformRecord,
    )
    // Ids count for the whole document, so a fresh one for each rendering keeps two drawings of
    // one picture from using each other's clip path.
    const clipId = `crop_${randomId()}`
    // A shape may have several paths; as children of one clip path they show the picture wherever
    // at least one of them covers it.
    const outline = this.getRawPaths(node).map(({ define }): RenderSpec => ['path', { d: define }])
    // Width and height are written without their sign, as SVG allows no negative ones, but the
    // matrix gets the place with its signs. The picture is stretched to this size whatever its own
    // proportions are.
    const image = {
      preserveAspectRatio: 'none',
      x: '0',
      y: '0',
      width: String(Math.abs(place.width)),
      height: String(Math.abs(place.height)),
      transform: MatrixUtil.transformToMatrixStr(place),
    }
    // The image has a transform of its own, so the clip path is set on a group around it; that
    // keeps the outline in the coordinates of the box.
    return [
      'g',
      ['clipPath', { id: clipId }, ...outline],
      ['g', { 'clip-path': `url(#${clipId})` }, ['image', image]],
    ]
  }
}

const chartAttrs: AttrMap = {
  ...strokeAttrs(false),
  /** the first row and column hold labels */
  data: AttrSpec.create({ default: createDefaultData, normalizer: ensureData }),
  config: AttrSpec.optional,
}

export class SlideChartType extends AbstractImageType {
  get isChart(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return chartAttrs
  }

  getImageGroupDOM(dom: Element): Element | null {
    // One level less than for pictures: a chart has no clipped group, so its picture group is
    // directly child 0 of the body.
    return this.getBodyGroupDOM(dom)?.children[0] ?? null
  }

  getStrokeGroupDOM(dom: Element): Element | null {
    return this.getBodyGroupDOM(dom)?.children[1] ?? null
  }

  getImageDOM(dom: Element): Element | null {
    return this.getImageGroupDOM(dom)?.children[0] ?? null
  }

  /** The picture of the chart is drawn later. */
  override renderBody(node: Node): RenderSpec {
    // A size that isn't in the state yet counts as 0, so the chart can be rendered before it is
    // measured.
    const { width = 0, height = 0 } = svgElementState(node)
    return drawingSpecs.createGroup(
      drawingSpecs.createChartGroup('', { width, height }),
      this.renderStroke(node),
    )
  }
}

/**
 * With nothing set, a video plays by itself and isn't muted, as the empty values say.
 */
const videoAttrs: AttrMap = {
  ...strokeAttrs(false),
  permanent_link: AttrSpec.optional,
  autoplay: AttrSpec.createOptional({ empty_value: true }),
  muted: AttrSpec.createOptional({ empty_value: false }),
  format: AttrSpec.optional,
  youtube_url: AttrSpec.optional,
}

export class VideoType extends AbstractImageType {
  get isVideo(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return videoAttrs
  }

  getPosterImageDOM(dom: Element): Element | null {
    // Child 0 of the body holds the backdrop at 0 and the poster's group at 1; the poster is the
    // first element in that group.
    return this.getBodyGroupDOM(dom)?.children[0]?.children[1]?.children[0] ?? null
  }

  getActionButtonGroupDOM(dom: Element): Element | null {
    // Counts the children that `renderSvg` passes: the empty group 0, the body 1, the trigger 2
    // and the buttons 3.
    return this.getSvgDOM(dom)?.children[3] ?? null
  }

  getPlayButtonImageDOM(dom: Element): Element | null {
    return this.getActionButtonGroupDOM(dom)?.children[0] ?? null
  }

  override renderBody(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    const backdrop = { fill: '#000000' }
    // The inner group keeps backdrop and poster together as child 0, which leaves child 1 to the
    // stroke. The black backdrop comes first, so the poster is painted over it.
    return drawingSpecs.createGroup(
      drawingSpecs.createGroup(
        drawingSpecs.createShapeGroup(backdrop, this.getRawPaths(node)),
        drawingSpecs.createChartGroup('', { width, height }),
      ),
      this.renderStroke(node),
    )
  }

  override renderSvg(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    // The empty group holds position 0 and so keeps the positions of the others. The button comes
    // after the trigger, so it is painted on top and gets the pointer first where the two overlap.
    return drawingSpecs.createSvg(
      width,
      height,
      drawingSpecs.createGroup(),
      this.renderBody(node),
      this.renderTrigger(node),
      ['g', ['image', { preserveAspectRatio: 'none' }]],
    )
  }
}
