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
/** Nobody can read a line of which less is seen. */
const readFrom = 0.55

/** The share of their height that lines keep which come closer */
const closestLines = 0.87

/** px between the text and the edges of a box that is nearly too low for it */
const leastInset = 2

/**
 * A box that is as high as its text has a stored height, too, but of another program's fonts or of no text
 * at all. Where that is plainly wrong, text would be cut off or stand above nothing. Any other box keeps its
 * height, unless its end would cut through a line that can't come closer to the others.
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
  const withBox = (
    attrs: AttrsJson<'text_box'>,
    content: readonly NodeJson[],
    height = stored,
  ) => ({
    ...drawing,
    node: {
      ...node,
      attrs: { ...node.attrs, config: { ...config, height } },
      content: [{ ...box, attrs: { ...box.attrs, ...attrs }, content: [...content] }],
    },
    height: round(drawing.height + height - stored),
  })
  if (fitsText(element)) {
    const height = round(blocksHeight(blocks, width, usual) + inset('tIns') + inset('bIns'))
    const isRight = height <= stored && height >= stored * leastUse
    return isRight ? drawing : withBox({}, blocks, height)
  }
  const text = blocks.slice(0, blocks.findLastIndex(hasText) + 1)
  if (text.length === 0) return drawing
  if (box.attrs?.anchor !== 't') {
    const room = stored - inset('tIns') - inset('bIns')
    const content = fittingText(blocks, width, room, usual)
    return content === blocks ? drawing : withBox({}, content)
  }
  const look = { width, usual }
  const top = inset('tIns')
  const end = stored - inset('bIns')
  const lines = linesOf(text, look).map(line => moveDown(line, top))
  const last = lines.at(-1)!
  if (last.top > stored - leastSeen * heightOf(last)) {
    const cut = lines.find(line => line.top < end && line.bottom > end)
    // What is left of a line above the end of its box is nothing but a smudge.
    const isSmudge = cut && end - cut.top < readFrom * heightOf(cut)
    return isSmudge ? withBox({ bIns: round(stored - cut.top) }, blocks) : drawing
  }
  if (last.top + wholeFrom * heightOf(last) <= end) return drawing
  const closer = closerLines(text, stored - 2 * leastInset, look)
  if (!closer) return withBox({ bIns: 0 }, blocks, round(last.bottom))
  // The room around the text gives way first, which nobody misses, then that between its lines.
  const above = Math.min(top, stored - leastInset - closer.height)
  const insets = { tIns: round(above), bIns: round(stored - above - closer.height) }
  return withBox(insets, [...closer.text, ...blocks.slice(text.length)])
}

interface Look {
  /** px of the lines */
  readonly width: number
  readonly usual: UsualLook
}

/** The text in lines that come as much closer as it takes to be `room` px high. Undefined where that isn't enough. */
function closerLines(
  text: readonly NodeJson[],
  room: number,
  look: Look,
): { text: readonly NodeJson[]; height: number } | undefined {
  for (let share = 1; share > closestLines; share -= 0.01) {
    const closer = share === 1 ? text : text.map(block => withLines(block, share, look.usual))
    const height = linesOf(closer, look).at(-1)!.bottom
    if (height <= room) return { text: closer, height }
    if (height * closestLines > room * share) return undefined
  }
  return undefined
}

function withLines(block: NodeJson, share: number, usual: UsualLook): NodeJson {
  const { type, attrs } = block
  // Headings have usual lines of their own.
  if (type !== 'paragraph' || (attrs?.headingId && !attrs.lineHeight)) return block
  const lineHeight = round(share * Number(attrs?.lineHeight ?? usual.lineHeight ?? 1))
  return { ...block, attrs: { ...attrs, lineHeight } }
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

/** px from the top of the text, or of its box */
interface Line {
  readonly top: number
  readonly bottom: number
}

const heightOf = ({ top, bottom }: Line) => bottom - top
const moveDown = ({ top, bottom }: Line, by: number): Line => ({
  top: top + by,
  bottom: bottom + by,
})

/** px; of a table only the end counts */
const rowHeight = 20

function linesOf(blocks: readonly NodeJson[], { width, usual }: Look): Line[] {
  let bottom = 0
  return blocks.flatMap(block => {
    const { type, attrs } = block
    if (type !== 'paragraph') {
      bottom += blocksHeight([block], width, usual)
      return { top: bottom - rowHeight, bottom }
    }
    bottom += Number(attrs?.paddingTop ?? usual.before ?? 0)
    const lines = layOutText([block], width, usual).lines.map(({ height }) => {
      const top = bottom
      bottom += height
      return { top, bottom }
    })
    bottom += Number(attrs?.paddingBottom ?? usual.after ?? 0)
    return lines
  })
}
