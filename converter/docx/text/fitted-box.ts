import type { AttrsJson, DrawingJson, NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { lineStarts } from '../../fonts/line-starts.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { blocksHeight } from '../sections/blocks-height.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'

/** Less than this share of a box in use means that its stored height was never that of its text. */
const leastUse = 0.6

/** More than this means that most of the text is hidden below the box. */
const mostUse = 2.5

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
  base: BaseParagraph,
): PlacedDrawing {
  const { node, overlays } = drawing
  const config = node.attrs?.config as DrawingJson | undefined
  const [box] = node.content ?? []
  if (node.type !== 'shape' || overlays || config?.deg || !box) return drawing
  const inset = (name: keyof AttrsJson<'text_box'>) => Number(box.attrs?.[name]) || 0
  const width = Number(config?.width) - inset('lIns') - inset('rIns')
  const stored = Number(config?.height)
  const blocks = box.content ?? []
  let height: number
  if (fitsText(element)) {
    height = round(textHeight(blocks, width, base) + inset('tIns') + inset('bIns'))
    if (height <= stored && height >= stored * leastUse) return drawing
  } else {
    const text = blocks.slice(0, blocks.findLastIndex(hasText) + 1)
    if (text.length === 0) return drawing
    // Measuring words takes long, and there may be thousands of boxes.
    const share = blocksHeight(text, width, base) / stored
    if (share < leastUse || share > mostUse) return drawing
    if (box.attrs?.anchor !== 't') {
      const room = stored - inset('tIns') - inset('bIns')
      const content = fittingText(blocks, width, room, base)
      return content === blocks
        ? drawing
        : { ...drawing, node: { ...node, content: [{ ...box, content: [...content] }] } }
    }
    const { above, line } = lastLine(text, width, base)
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

const step = 0.05
/** Other fonts aren't much wider: a text that is higher still ran out of its box for its author, too. */
const smallest = 0.75

/**
 * Text that stands at the end of its box, or in its middle, loses its first line where it has one more than its author
 * saw. It is drawn a little smaller then.
 */
function fittingText(
  blocks: readonly NodeJson[],
  width: number,
  room: number,
  base: BaseParagraph,
): readonly NodeJson[] {
  const { line } = lastLine(blocks, width, base)
  if (textHeight(blocks, width, base) <= room + (1 - leastSeen) * line) return blocks
  for (let scale = 1 - step; scale >= smallest; scale -= step) {
    const smaller = blocks.map(block => withSmallerLetters(block, scale, base.font.size))
    if (textHeight(smaller, width, base) <= room + leastSeen * line) return smaller
  }
  return blocks
}

/** `usual` is the size of text that names none, in pt. */
function withSmallerLetters(node: NodeJson, scale: number, usual: number): NodeJson {
  const { text, marks = [], content } = node
  if (content) {
    return { ...node, content: content.map(child => withSmallerLetters(child, scale, usual)) }
  }
  if (!text) return node
  const size = Number(marks.find(({ _ }) => _ === 'font_size')?.value ?? usual)
  const value = Math.max(1, Math.round(size * scale))
  return {
    ...node,
    marks: [{ _: 'font_size', value }, ...marks.filter(({ _ }) => _ !== 'font_size')],
  }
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

/** px that it is high, and that stand above it */
function lastLine(
  blocks: readonly NodeJson[],
  width: number,
  base: BaseParagraph,
): { above: number; line: number } {
  const last = blocks.at(-1)!
  const lineOnly = { ...last, attrs: { ...last.attrs, paddingTop: 0, paddingBottom: 0 } }
  const breaks = (last.content ?? []).filter(({ type }) => type === 'hard_break').length
  const line = blocksHeight([lineOnly], Number.POSITIVE_INFINITY, base) / (breaks + 1)
  const after = Number(last.attrs?.paddingBottom ?? base.after)
  return { above: textHeight(blocks, width, base) - after - line, line }
}

function textHeight(blocks: readonly NodeJson[], width: number, base: BaseParagraph): number {
  let height = 0
  for (const block of blocks) {
    height +=
      block.type === 'paragraph'
        ? paragraphHeight(block, width, base)
        : blocksHeight([block], width, base)
  }
  return height
}

function paragraphHeight(paragraph: NodeJson, width: number, base: BaseParagraph): number {
  const { attrs, content = [] } = paragraph
  const room = width - (Number(attrs?.indentLeft) || 0) - (Number(attrs?.indentRight) || 0)
  const spaces =
    Number(attrs?.paddingTop ?? base.before) + Number(attrs?.paddingBottom ?? base.after)
  const unwrapped = blocksHeight([paragraph], Number.POSITIVE_INFINITY, base)
  const breaks = content.filter(({ type }) => type === 'hard_break').length
  const line = (unwrapped - spaces) / (breaks + 1)
  const usual = { family: String(base.font.family.value), size: base.font.size }
  const lines = lineStarts(content, Math.max(room, 10), usual).length + 1
  return unwrapped + line * (lines - breaks - 1)
}
