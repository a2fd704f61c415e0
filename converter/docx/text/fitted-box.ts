import type { Size } from '#common/size.ts'
import type { AttrsJson, DrawingJson, NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { fitText } from '../../fitting/fit-text.ts'
import type { Tightness } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { setText } from '../../fitting/set-text.ts'
import { type GrowingSides, growingSides } from '../../growing-box.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'

/** Less than this share of a box in use means that its stored height was never that of its text. */
const leastUse = 0.6

/** A line with less than this share of it in its box isn't missed; one with all but its distance from the next is whole. */
const leastSeen = 0.3
const wholeFrom = 0.9

/**
 * A box that is as high as its text has a stored height, too, but of another program's fonts or of no text
 * at all. Where that is plainly wrong, text would be cut off or stand above nothing. Any other box keeps its
 * height, unless its end would cut through a line.
 */
export function fitToText(
  drawing: PlacedDrawing,
  element: XmlElement,
  usual: UsualLook,
): PlacedDrawing {
  const { node, overlays } = drawing
  const growth = findGrowth(element)
  if (growth) return growWithText(drawing, growth, usual)
  const config = node.attrs?.config as DrawingJson | undefined
  const [box] = node.content ?? []
  if (node.type !== 'shape' || overlays || config?.deg || !box) return drawing
  const inset = (name: keyof AttrsJson<'text_box'>) => Number(box.attrs?.[name]) || 0
  const width = Number(config?.width) - inset('lIns') - inset('rIns')
  const stored = Number(config?.height)
  const blocks = box.content ?? []
  let height: number
  if (fitsText(element)) {
    height = round(blocksHeight(blocks, width, usual) + inset('tIns') + inset('bIns'))
    if (height <= stored && height >= stored * leastUse) return drawing
  } else {
    const text = blocks.slice(0, blocks.findLastIndex(hasText) + 1)
    if (text.length === 0) return drawing
    if (box.attrs?.anchor !== 't') {
      const room = stored - inset('tIns') - inset('bIns')
      const content = fittingText(blocks, width, room, usual)
      return content === blocks
        ? drawing
        : { ...drawing, node: { ...node, content: [{ ...box, content: [...content] }] } }
    }
    const { above, line } = lastLine(text, width, usual)
    const top = inset('tIns') + above
    if (top > stored - leastSeen * line || top + wholeFrom * line <= stored) return drawing
    height = round(top + line)
  }
  return {
    ...drawing,
    node: { ...node, attrs: { ...node.attrs, config: { ...config, height } } },
    height: round(drawing.height + height - stored),
  }
}

/** A stored size may be the least that a box has. In a group, all boxes grow that need more room. */
function growWithText(
  drawing: PlacedDrawing,
  sides: GrowingSides,
  usual: UsualLook,
): PlacedDrawing {
  const grown = growBox(drawing.node, sides, usual)
  if (drawing.overlays) {
    const [node, ...overlays] = nodesOf(drawing).map(member => growMember(member, usual))
    return { ...drawing, node: node!, overlays }
  }
  return {
    ...drawing,
    node: grown.node,
    width: round(drawing.width + grown.width),
    height: round(drawing.height + grown.height),
  }
}

/** What it grows is taken from the room below it, so that the group stays as it is. */
function growMember(member: NodeJson, usual: UsualLook): NodeJson {
  if (!member.content?.[0]?.content?.some(hasText)) return member
  const { node, height } = growBox(member, 'down', usual)
  if (height === 0) return member
  const config = node.attrs?.config as DrawingJson
  const paddingBottom = Number(config.paddingBottom ?? 0) - height
  return { ...node, attrs: { ...node.attrs, config: { ...config, paddingBottom } } }
}

/** The box, with the px that it is larger now. */
function growBox(node: NodeJson, sides: GrowingSides, usual: UsualLook): Size & { node: NodeJson } {
  const config = node.attrs?.config as DrawingJson | undefined
  const [box] = node.content ?? []
  if (node.type !== 'shape' || config?.deg || !box) return { node, width: 0, height: 0 }
  const { content = [] } = box
  const inset = (name: keyof AttrsJson<'text_box'>) => Number(box.attrs?.[name]) || 0
  const [across, down] = [inset('lIns') + inset('rIns'), inset('tIns') + inset('bIns')]
  const stored = { width: Number(config?.width), height: Number(config?.height) }
  const widest = sides === 'down' ? 0 : textWidth(content, usual) + across
  const width = Math.max(stored.width, Math.ceil(widest))
  const needed = sides === 'across' ? 0 : blocksHeight(content, width - across, usual) + down
  const height = Math.max(stored.height, round(needed))
  return {
    node: { ...node, attrs: { ...node.attrs, config: { ...config, width, height } } },
    width: width - stored.width,
    height: height - stored.height,
  }
}

/** px of the longest paragraph in one line */
function textWidth(blocks: readonly NodeJson[], usual: UsualLook): number {
  const text = blocks.filter(({ type }) => type === 'paragraph')
  const { lines } = layOutText(text, Number.POSITIVE_INFINITY, usual)
  return Math.max(0, ...lines.map(({ width }) => width))
}

/**
 * Text that stands at the end of its box, or in its middle, loses its first line where it has one more than its author
 * saw.
 */
function fittingText(
  blocks: readonly NodeJson[],
  width: number,
  height: number,
  usual: UsualLook,
): readonly NodeJson[] {
  if (blocks.some(({ type }) => type !== 'paragraph')) return blocks
  const set = ({ letters }: Tightness) =>
    setText(scaleLetters(blocks, letters, usual), width, usual)
  // Marks name the fonts that are drawn: which of them stand in for others isn't known any more.
  return fitText({ fit: 'fits', hasStandIn: true, set }, { height }).paragraphs
}

function findGrowth(element: XmlElement): GrowingSides | undefined {
  if (element.name === 'a:spAutoFit')
    return element.attributes[growingSides] as GrowingSides | undefined
  if (element.name === 'w:txbxContent') return undefined
  for (const child of elements(element)) {
    const sides = findGrowth(child)
    if (sides) return sides
  }
  return undefined
}

function fitsText(element: XmlElement): boolean {
  const { name, attributes } = element
  if (name === 'a:spAutoFit') return true
  if (name === 'v:textbox') return /mso-fit-shape-to-text:\s*t/.test(attributes.style ?? '')
  // The text in the box may have boxes of its own.
  return name !== 'w:txbxContent' && elements(element).some(fitsText)
}

function hasText({ type, content = [] }: NodeJson): boolean {
  return type === 'paragraph' && content.some(({ text }) => text?.trim())
}

/** px that the last line is high, and that stand above it */
function lastLine(
  blocks: readonly NodeJson[],
  width: number,
  usual: UsualLook,
): { above: number; line: number } {
  const last = blocks.at(-1)!
  const after = Number(last.attrs?.paddingBottom ?? usual.after ?? 0)
  const line = layOutText([last], width, usual).lines.at(-1)?.height ?? 0
  return { above: blocksHeight(blocks, width, usual) - after - line, line }
}
