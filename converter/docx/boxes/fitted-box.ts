import type { Size } from '#common/size.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { type BoxTextLook, fitIntoBox } from './fit-into-box.ts'
import { findGrowth, growWithText } from './grown-box.ts'
import { narrowToText } from './narrowed-box.ts'
import {
  type BoxChange,
  changeBox,
  leastUse,
  lineWidthOf,
  type StoredBox,
  storedBoxOf,
} from './stored-box.ts'

/**
 * A box that is as high as its text has a stored height, too, but of another program's fonts or of no text
 * at all. Where that is plainly wrong, text would be cut off or stand above nothing. Any other box keeps its
 * height, unless its end would cut through a line that can't come closer to the others.
 */
export function fitToText(
  drawing: PlacedDrawing,
  element: XmlElement,
  look: BoxTextLook,
): PlacedDrawing {
  const growth = findGrowth(element)
  if (growth) return growWithText(drawing, growth, look.usual)
  if (drawing.overlays || storedBoxOf(drawing.node)?.isTurned) return fitInPlace(drawing, look)
  const isFitted = fitsText(element)
  const own = isFitted ? narrowToText(drawing, element, look.usual) : drawing
  const box = storedBoxOf(own.node)
  const change = box && (isFitted ? fitBox(box, look.usual) : fitIntoOutline(own.node, box, look))
  if (!change) return own
  const { height = box.height } = change
  return {
    ...own,
    node: changeBox(own.node, change),
    height: round(own.height + height - box.height),
  }
}

/** In a group, and turned, boxes stay as high as they are: what they grew would move them, or run over the next one. */
function fitInPlace(drawing: PlacedDrawing, look: BoxTextLook): PlacedDrawing {
  const [node, ...overlays] = nodesOf(drawing).map(one => {
    const box = storedBoxOf(one)
    const change = box && fitIntoOutline(one, box, look)
    return change ? changeBox(one, withoutGrowth(change, box)) : one
  })
  return { ...drawing, node: node!, ...(drawing.overlays && { overlays }) }
}

/** A diamond, say, leaves text but half of its height. It keeps that height, as the arrows of a chart end at its corners. */
function fitIntoOutline(shape: NodeJson, box: StoredBox, look: BoxTextLook): BoxChange | undefined {
  const change = fitIntoBox(box, look)
  const room = change ? undefined : roomInOutline(shape)
  const area = room && { ...box, ...room }
  const within = area && fitIntoBox(area, look)
  if (!within) return change
  const { height: _, ...kept } = withoutGrowth(within, area)
  return kept
}

/** px that the outline of a shape leaves for its text; undefined for a plain box */
function roomInOutline(shape: NodeJson): Size | undefined {
  const config = configOf(shape)
  if (config?.type === 'rect') return undefined
  const rect = DrawingGeometryInfo.createFromShape({ ...config, schema: shape.type })?.getTextRect()
  return rect && { width: rect.w, height: rect.h }
}

/** What the box would grow is taken from the room above its text. */
function withoutGrowth(change: BoxChange, { height, insets }: StoredBox): BoxChange {
  const growth = (change.height ?? height) - height
  if (growth <= 0) return { ...change, height }
  const tIns = round(Math.max(0, insets.top - growth))
  return { ...change, height, insets: { ...change.insets, tIns } }
}

function fitsText(element: XmlElement): boolean {
  const { name, attributes } = element
  if (name === 'a:spAutoFit') return true
  if (name === 'v:textbox') return /mso-fit-shape-to-text:\s*t/.test(attributes.style ?? '')
  // The text in the box may have boxes of its own.
  return name !== 'w:txbxContent' && elements(element).some(fitsText)
}

/** Makes it as high as its text, if its stored height can't be that. */
function fitBox(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height: stored, insets } = box
  // Some programs write the text into a second box, which lies on this one.
  if (blocks.every(({ type, content }) => type === 'paragraph' && !content?.length)) {
    return undefined
  }
  const text = blocksHeight(blocks, lineWidthOf(box), usual)
  const height = round(text + insets.top + insets.bottom)
  return height <= stored && height >= stored * leastUse ? undefined : { height }
}
