import { layoutCosts } from '#common/painting/costs.ts'
import { lineBreaks } from '#common/text/code-points.ts'
import type { AttrsJson, MarkJson, NodeJson } from '../../document-json.ts'
import { scaleText } from '../../fitting/scale-text.ts'
import { fontMark } from '../../fonts/font-mark.ts'
import { markedSize, sizeMark } from '../../fonts/size-mark.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { equationOf } from '../../node-attrs.ts'
import { toThousandths } from '../../round.ts'
import type { FigureText, WordArt } from '../figure.ts'
import { unseen } from '../lettering/unseen-letters.ts'
import type { DrawingSurroundings } from '../placed-drawing.ts'
import { readBodyParagraphs } from './body-paragraphs.ts'
import { splitAtTabs } from './read-body-text.ts'

/** px. Where insets leave less, a text still has lines. */
export const leastRoom = 10

/** The text of a shape that is `width` px wide. */
export function makeTextBox(
  text: FigureText | undefined,
  width: number,
  surroundings: DrawingSurroundings,
): NodeJson {
  const { left, top, right, bottom } = text?.insets ?? { left: 0, top: 0, right: 0, bottom: 0 }
  const room = Math.max(width - left - right, leastRoom)
  const all = text ? finishBlocks(readBlocks(text, room, surroundings), text.color) : []
  const blocks = withinBudget(all, room, surroundings)
  return {
    type: 'text_box',
    attrs: {
      anchor: text?.anchor ?? 't',
      lIns: toThousandths(left),
      tIns: toThousandths(top),
      rIns: toThousandths(right),
      bIns: toThousandths(bottom),
    } satisfies AttrsJson<'text_box'>,
    // The engine's text boxes begin with a paragraph: a table, say, may only follow one.
    content: blocks[0]?.type === 'paragraph' ? blocks : [{ type: 'paragraph' }, ...blocks],
  }
}

function readBlocks(
  text: FigureText,
  width: number,
  surroundings: DrawingSurroundings,
): NodeJson[] {
  const { content } = text
  if ('words' in content)
    return content.words.split(lineBreaks).map(line => wordArtLine(line, content))
  return content.name === 'w:txbxContent'
    ? surroundings.readTextBox(content, width, text)
    : [...scaleText(readBodyParagraphs(content, surroundings), text.scale ?? 1, engineLook)]
}

/** The blocks that don't take a browser too long together with the page's others. Their lines are `width` px long. */
export function withinBudget(
  blocks: readonly NodeJson[],
  width: number,
  { paint }: DrawingSurroundings,
): NodeJson[] {
  return blocks.filter(block => paint.layOut('texts', costOf(block, width)))
}

/** What a node costs without its content, by type. All others cost as much as a run. */
const ownCosts: Readonly<Record<string, number>> = {
  table_cell: layoutCosts.cell,
  paragraph: layoutCosts.line,
}
/** px that a letter takes up for each pt of its size */
const widthOfPoint = 0.6
/** px that a letter takes up in a text that names no size */
const usualLetter = 7

function costOf(node: NodeJson, width: number): number {
  const { type, text = '', marks, content = [] } = node
  if (type === 'equation') return layoutCosts.run * equationOf(node).texts.length
  const own = ownCosts[type] ?? layoutCosts.run
  const size = markedSize(marks) ?? 0
  const lines = (text.length * (size * widthOfPoint || usualLetter)) / width
  const inside = content.reduce((sum, child) => sum + costOf(child, width), 0)
  return inside + own + text.length * layoutCosts.letter + lines * layoutCosts.line
}

/** Letters that can be selected and found, but aren't seen: a picture shows them. */
function wordArtLine(line: string, { font, size }: WordArt): NodeJson {
  const marks: MarkJson[] = [sizeMark(size)]
  if (font) marks.push(fontMark(font))
  marks.push(unseen)
  const content = splitAtTabs(line).map((text): NodeJson => {
    return text === '\t' ? { type: 'tab' } : { type: 'text', text, marks }
  })
  return {
    type: 'paragraph',
    attrs: { textAlign: 'center' } satisfies AttrsJson<'paragraph'>,
    content,
  }
}

/**
 * Gives texts without a colour that of their shape. A shape inside a text box is never drawn: its text
 * follows the paragraph in which it stands.
 */
function finishBlocks(blocks: readonly NodeJson[], color: string | undefined): NodeJson[] {
  return blocks.flatMap(block => {
    if (block.type !== 'paragraph') {
      return block.content ? [{ ...block, content: finishBlocks(block.content, color) }] : [block]
    }
    const inline = block.content ?? []
    const lifted = inline.filter(({ type }) => type === 'shape').flatMap(textOfShape)
    const content = inline
      .filter(({ type }) => type !== 'shape' && type !== 'connector')
      .map(node => (color ? paintText(node, color) : node))
    if (lifted.length && !content.length) return lifted
    return [inline.length ? { ...block, content } : block, ...lifted]
  })
}

const textOfShape = (shape: NodeJson): NodeJson[] =>
  (shape.content?.[0]?.content ?? []).filter(({ type, content }) => {
    return type !== 'paragraph' || Boolean(content?.length)
  })

function paintText(node: NodeJson, color: string): NodeJson {
  const { marks = [] } = node
  const isText = node.type === 'text' || node.type === 'equation'
  if (!isText || marks.some(({ _ }) => _ === 'color')) return node
  return { ...node, marks: [...marks, { _: 'color', value: color }] }
}
