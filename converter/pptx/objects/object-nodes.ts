import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { type AffordableFigure, reduceFigure } from '../../drawing/affordable-figure.ts'
import { toArrowShape } from '../../drawing/arrows/arrow-shape.ts'
import { turnedBox } from '../../drawing/box.ts'
import {
  type Box,
  type ChartFigure,
  isFaded,
  isLineOutline,
  isPicture,
  type Outline,
  type PictureSource,
  type ShapeFigure,
} from '../../drawing/figure.ts'
import { boxOfArea, drawFigures } from '../../drawing/picture/draw-figures.ts'
import { fillingPicture } from '../../drawing/picture/draw-picture.ts'
import { wholePlace } from '../../drawing/picture/whole-place.ts'
import { shareUnit } from '../../drawing/units.ts'
import { childrenNamed } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { holderKindOf } from '../pages/placeholders.ts'
import { tableNodes } from '../tables/table-box.ts'
import { boxAttrs, nest, pictureBox, textAlone, textApart } from './box-nodes.ts'
import { withLineAround } from './line-around.ts'
import type { ShownObject, TableFigure } from './page-object.ts'
import { paintAttrs, strokeAttrs } from './paint-attrs.ts'
import { withReflection } from './reflection.ts'
import { withBoxShadow } from './shadow.ts'
import { readTextBlock, type TextBlock } from './text-block.ts'

/** Most objects are one node; one that is more than a node can show is several, back to front. */
export function toNodes(object: ShownObject, context: PageContext): NodeJson[] {
  const { figure } = object
  switch (figure.kind) {
    case 'table':
      return tableBox(figure, object, context)
    case 'chart':
      return [chartBox(figure, object)]
    default:
      // The first node is the shape itself. Those in front of it show its text, and have no effects of their own.
      return shapeNodes(figure, object, context).map((node, at) =>
        at === 0 ? withReflection(withBoxShadow(node, figure), figure) : node,
      )
  }
}

function tableBox(
  figure: TableFigure,
  { comments }: ShownObject,
  context: PageContext,
): NodeJson[] {
  const { grounds, nodes } = tableNodes(figure, context, comments)
  const below = grounds.flatMap(ground => {
    const shown = reduceFigure(ground, context.paint)
    return shapeNodes(shown, { figure: shown }, context)
  })
  return [...below, ...nodes]
}

function shapeNodes(
  whole: AffordableFigure,
  object: ShownObject,
  context: PageContext,
): NodeJson[] {
  const isStraight = isLineOutline(whole.outline) && !leadsAround(whole.outline)
  const figure = isStraight ? { ...whole, box: flattened(whole.box) } : whole
  const text = readTextBlock(figure.text, figure.box, context, { outline: figure.outline })
  const nodes = nodesWithText(figure, text, object, context)
  if (!text?.beside?.length) return nodes
  const { link } = object
  const bare = bareFigure(figure)
  return [
    ...nodes,
    ...text.beside.flatMap(one => nodesWithText(bare, one, { figure, link }, context)),
  ]
}

/**
 * px, just above 1/576 inch: by that unit, older programs store horizontal lines as higher than 0, and upright ones as
 * wider. Drawn so, they would have a step in the middle.
 */
const leastLength = 0.17

function flattened(box: Box): Box {
  const lengthOf = (side: number) => (side < leastLength ? 0 : side)
  return { ...box, width: lengthOf(box.width), height: lengthOf(box.height) }
}

/** Whether a connector bends out of its box. How far is a share of the box's sides, which must not become 0 then. */
const leadsAround = ({ adjustValues = {} }: Outline): boolean =>
  Object.values(adjustValues).some(value => Math.abs(value) > shareUnit)

const bareFigure = (figure: AffordableFigure): AffordableFigure => ({
  ...figure,
  fill: undefined,
  line: undefined,
  softEdge: undefined,
  innerShadow: undefined,
})

function nodesWithText(
  figure: AffordableFigure,
  text: TextBlock | undefined,
  object: ShownObject,
  context: PageContext,
): NodeJson[] {
  if (!text && object.placeholder && !isPicture(figure.fill) && !hasEmptyLines(figure)) return []
  // What the engine can't draw itself becomes a picture, with the text in front of it.
  if (figure.line?.blend || isFaded(figure)) {
    return [
      ...drawnShape(figure, object, context),
      ...(text ? nodesWithText(bareFigure(figure), text, object, context) : []),
    ]
  }
  const arrow = toArrowShape(figure)
  if (arrow || isLineOutline(figure.outline)) {
    const line = arrow ? plainShape(arrow, object, context) : lineBox(figure, object)
    return text ? [line, textAlone(figure.box, text, object)] : [line]
  }
  // The engine gives a node either a fill or arrow heads, so an open outline with both becomes two.
  const openLine = figure.fill && toArrowShape({ ...figure, fill: undefined })
  if (openLine) {
    const apart = { figure: openLine, link: object.link }
    return [
      ...nodesWithText({ ...figure, line: undefined }, text, object, context),
      plainShape(openLine, apart, context),
    ]
  }
  if (text?.isApart) {
    const box = turnedBox(figure.box, text.turn)
    const isSeen = figure.fill || figure.line
    const shape = isSeen ? [plainShape(figure, object, context)] : []
    return [...shape, ...textApart(box, text, object, context)]
  }
  return [text ? textShape(figure, text, object, context) : plainShape(figure, object, context)]
}

/** Empty placeholders aren't seen, unless they are painted and somebody has left several empty lines in them. */
function hasEmptyLines({ text, fill, line }: ShapeFigure): boolean {
  if (!text || 'words' in text.content || !(fill || line)) return false
  return childrenNamed(text.content, 'a:p').length > 1
}

/** A picture of a shape that the engine can't draw itself, without its text. */
function drawnShape(
  { text: _text, ...figure }: AffordableFigure,
  object: ShownObject,
  { page, images }: PageContext,
): NodeJson[] {
  const shape = toArrowShape(figure) ?? figure
  const drawn = drawFigures([shape], { ...page.source, images })
  if (!drawn) return []
  return [pictureBox(drawn.name, boxOfArea(drawn.area), object)]
}

/** A shape without text, or the picture that it shows. */
function plainShape(figure: ShapeFigure, object: ShownObject, context: PageContext): NodeJson {
  const { fill, outline } = figure
  if (isPicture(fill) && outline.type !== customGeometryType)
    return imageBox(figure, fill, object, context)
  const paragraph: NodeJson = { type: 'paragraph' }
  return shapeBox(figure, { attrs: {}, paragraphs: [paragraph] }, object, context)
}

/** A shape with its text: a filled placeholder, a shape that is seen, or the text alone. */
function textShape(
  figure: ShapeFigure,
  text: TextBlock,
  object: ShownObject,
  context: PageContext,
): NodeJson {
  const { placeholder } = object
  if (figure.outline.type !== 'rect') return shapeBox(figure, text, object, context)
  const kind = placeholder && holderKindOf(placeholder)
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
  return textAlone(figure.box, text, object)
}

function shapeBox(
  figure: ShapeFigure,
  text: Pick<TextBlock, 'attrs' | 'paragraphs'>,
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
  if (adjustValues && Object.keys(adjustValues).length > 0) attrs.cust_points = adjustValues
  return attrs
}

function lineBox({ box, outline, line }: ShapeFigure, object: ShownObject): NodeJson {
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
  const { crop: ownCrop, ...uncropped } = picture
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
  if (fadesWhole) attrs.opacity = opacity
  if (outline.type !== 'rect') {
    const { shape_type, cust_points } = outlineAttrs(outline)
    attrs.shape_type = shape_type
    if (cust_points) attrs.cust_points = cust_points
  }
  if (crop) attrs.img_transform = wholePlace(crop)
  const frame: SlideAttrsJson<'image_box'> = boxAttrs(place, object)
  if (picture.darkens) frame.darkens = true
  return { type: 'image_box', attrs: frame, content: [{ type: 'image', attrs }] }
}

function chartBox({ box, chart }: ChartFigure, object: ShownObject): NodeJson {
  const attrs: SlideAttrsJson<'chart'> = { stroke: false, data: chart.data, config: chart.config }
  return { type: 'chart_box', attrs: boxAttrs(box, object), content: [{ type: 'chart', attrs }] }
}
