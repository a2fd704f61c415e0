/*
 * Turns figures that have been read into the nodes of a slide: shapes with or without text, lines,
 * pictures and charts. `plainShape` and `textShape` choose the kind of node by outline, fill and
 * placeholder, and the private builders below them put together its attributes. A shape that the
 * engine can't draw goes through `drawnShape` instead and becomes a picture. Position, link and
 * comments are the business of `boxAttrs`, whichever kind is chosen.
 */
import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { AffordableFigure } from '../../drawing/affordable-figure.ts'
import { toArrowShape } from '../../drawing/arrows/arrow-shape.ts'
import {
  type ChartFigure,
  isPicture,
  type Outline,
  type PictureSource,
  type ShapeFigure,
} from '../../drawing/figure.ts'
import { boxOfArea, drawFigures } from '../../drawing/picture/draw-figures.ts'
import { fillingPicture } from '../../drawing/picture/draw-picture.ts'
import { wholePlace } from '../../drawing/picture/whole-place.ts'
import type { PageContext } from '../pages/page-context.ts'
import { holderKindOf } from '../pages/placeholders.ts'
import { boxAttrs, nest, pictureBox, textBox } from './box-nodes.ts'
import { withLineAround } from './line-around.ts'
import type { ShownObject } from './page-object.ts'
import { paintAttrs, strokeAttrs } from './paint-attrs.ts'
import type { TextBlock } from './text-block.ts'

/** A picture of a shape that the engine can't draw itself, without its text. */
export function drawnShape(
  { text: _text, ...figure }: AffordableFigure,
  object: ShownObject,
  { page, images }: PageContext,
): NodeJson[] {
  // Only the figure without its text is drawn, so the caller has to show the text itself. The box
  // is that of the drawn area, which needn't be the figure's own. When there is nothing to draw,
  // no node is made.
  const shape = toArrowShape(figure) ?? figure
  const drawn = drawFigures([shape], { ...page.source, images })
  if (!drawn) return []
  return [pictureBox(drawn.name, boxOfArea(drawn.area), object)]
}

/** A shape without text, or the picture that it shows. */
export function plainShape(
  figure: ShapeFigure,
  object: ShownObject,
  context: PageContext,
): NodeJson {
  const { fill, outline } = figure
  // An image node gets the name of its outline but no definition, so a picture in a custom outline
  // stays the fill of a shape.
  if (isPicture(fill) && outline.type !== customGeometryType)
    return imageBox(figure, fill, object, context)
  // The text block gets one empty paragraph, not an empty list.
  const paragraph: NodeJson = { type: 'paragraph' }
  return shapeBox(figure, { attrs: {}, paragraphs: [paragraph] }, object, context)
}

/** A shape with its text: a filled placeholder, a shape that is seen, or the text alone. */
export function textShape(
  figure: ShapeFigure,
  text: TextBlock,
  object: ShownObject,
  context: PageContext,
): NodeJson {
  const { placeholder } = object
  // This comes before the placeholder: a holder node has no attribute for an outline, so an
  // elliptic title becomes an ordinary shape and keeps its ellipse.
  if (figure.outline.type !== 'rect') return shapeBox(figure, text, object, context)
  const kind = placeholder && holderKindOf(placeholder)
  // The three nested nodes share the kind as the start of their names, such as
  // `body_slide_holder`, `body_slide_holder_shape` and `body_slide_holder_text_block`. A
  // placeholder without such a kind is treated like any other rectangle below.
  if (kind) {
    const name = `${kind}_slide_holder` as const
    const attrs: SlideAttrsJson<'body_slide_holder'> = {
      ...boxAttrs(figure.box, object),
      type_id: placeholder.index,
    }
    return nest(
      [name, attrs],
      [`${name}_shape`, paintAttrs(figure, context.images)],
      [`${name}_text_block`, text.attrs],
      text.paragraphs,
    )
  }
  if (figure.fill || figure.line) return shapeBox(figure, text, object, context)
  return textBox(figure.box, text, object)
}

/**
 * Asks only for attributes and paragraphs of the text, so that `plainShape` can pass its empty one
 * without making up a whole `TextBlock`.
 */
function shapeBox(
  figure: ShapeFigure,
  text: { readonly attrs: SlideAttrsJson<'text_block'>; readonly paragraphs: NodeJson[] },
  object: ShownObject,
  context: PageContext,
): NodeJson {
  return nest(
    ['shape_box', boxAttrs(figure.box, object)],
    ['shape', { ...paintAttrs(figure, context.images), ...outlineAttrs(figure.outline) }],
    ['shape_text_block', text.attrs],
    text.paragraphs,
  )
}

function outlineAttrs({ type, adjustValues, definition }: Outline): SlideAttrsJson<'shape'> {
  if (type === customGeometryType) return { shape_type: type, custGeomDefinition: definition }
  const attrs: SlideAttrsJson<'shape'> = { shape_type: type }
  // Without adjustments of its own, the shape is left to the engine's defaults for its type.
  if (adjustValues && Object.keys(adjustValues).length > 0) attrs.cust_points = adjustValues
  return attrs
}

export function lineBox({ box, outline, line }: ShapeFigure, object: ShownObject): NodeJson {
  const { shape_type, cust_points } = outlineAttrs(outline)
  const attrs: SlideAttrsJson<'line'> = { ...strokeAttrs(line), line_type: shape_type }
  if (cust_points) attrs.cust_points = cust_points
  return { type: 'line_box', attrs: boxAttrs(box, object), content: [{ type: 'line', attrs }] }
}

function imageBox(
  { box, line, outline }: ShapeFigure,
  picture: PictureSource,
  object: ShownObject,
  { images }: PageContext,
): NodeJson {
  // The crop is kept out of the picture that is stored, because `img_transform` applies it further
  // down. Otherwise it would count twice.
  const { crop: ownCrop, ...uncropped } = picture
  // A line around the picture changes both the place of the box and the crop, so the two must be
  // taken from the same result.
  const { crop, box: place } = line?.isAround
    ? withLineAround(box, line, ownCrop)
    : { crop: ownCrop, box }
  const { opacity, ...opaque } = uncropped
  // The engine's opacity counts for the outline too, which doesn't fade with the picture.
  const fadesWhole = opacity !== undefined && !line
  const attrs: SlideAttrsJson<'image'> = {
    file_id: fillingPicture(fadesWhole ? opaque : uncropped, box, images),
    ...strokeAttrs(line),
  }
  if (object.alt) attrs.alt = object.alt
  if (fadesWhole) attrs.opacity = opacity
  if (outline.type !== 'rect') {
    const { shape_type, cust_points } = outlineAttrs(outline)
    attrs.shape_type = shape_type
    if (cust_points) attrs.cust_points = cust_points
  }
  if (crop) attrs.img_transform = wholePlace(crop)
  const frame: SlideAttrsJson<'image_box'> = boxAttrs(place, object)
  // This belongs to the box, not to the image in it.
  if (picture.darkens) frame.darkens = true
  return { type: 'image_box', attrs: frame, content: [{ type: 'image', attrs }] }
}

export function chartBox({ box, chart }: ChartFigure, object: ShownObject): NodeJson {
  const attrs: SlideAttrsJson<'chart'> = { stroke: false, data: chart.data, config: chart.config }
  if (object.alt) attrs.alt = object.alt
  return { type: 'chart_box', attrs: boxAttrs(box, object), content: [{ type: 'chart', attrs }] }
}
