import type { NodeJson } from '../../document-json.ts'
import { type AffordableFigure, reduceFigure } from '../../drawing/affordable-figure.ts'
import { toArrowShape } from '../../drawing/arrows/arrow-shape.ts'
import { turnedBox } from '../../drawing/box.ts'
import {
  type Box,
  isFaded,
  isLineOutline,
  isPicture,
  type Outline,
  type ShapeFigure,
} from '../../drawing/figure.ts'
import { shareUnit } from '../../drawing/units.ts'
import { childrenNamed } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { tableNodes } from '../tables/table-box.ts'
import { textApart, textBox } from './box-nodes.ts'
import { chartBox, drawnShape, lineBox, plainShape, textShape } from './figure-boxes.ts'
import type { ShownObject, TableFigure } from './page-object.ts'
import { readTextBlock } from './read-text-block.ts'
import { withReflection } from './reflection.ts'
import { withBoxShadow } from './shadow.ts'
import type { TextBlock } from './text-block.ts'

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
    return text ? [line, textBox(figure.box, text, object)] : [line]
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
