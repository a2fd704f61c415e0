import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { engineSize } from '../../fonts/line-height.ts'
import { type LineStart, lineStarts } from '../../fonts/line-starts.ts'

/** px that the engine puts a list's marker before its text, for each level */
export const markerRoom = 30

/** of text that names none */
export const engineText = { family: 'Arial', size: engineSize }

export const lengthOf = ({ attrs }: NodeJson, name: keyof SlideAttrsJson<'paragraph'>): number =>
  Number(attrs?.[name]) || 0

/** px that the lines of a paragraph have in a text of that width */
export function roomFor(paragraph: NodeJson, width: number): number {
  const isListed = paragraph.attrs?.listId !== undefined
  const marker = isListed ? markerRoom * (lengthOf(paragraph, 'listLevel') + 1) : 0
  const indents = lengthOf(paragraph, 'indentLeft') + lengthOf(paragraph, 'indentRight')
  return Math.max(width - indents - marker, 10)
}

/** How many lines a paragraph has in a text of that width (px), where its letters are this much smaller. */
export function countLines(paragraph: NodeJson, width: number, scale = 1): number {
  return 1 + startsOf(paragraph, width, scale).length
}

/** The same lines with what stands in each; a text that goes on in the next line is in both. */
export function linesOf(paragraph: NodeJson, width: number, scale = 1): readonly NodeJson[][] {
  const { content = [] } = paragraph
  const starts = startsOf(paragraph, width, scale)
  const ends = [...starts, { node: content.length, offset: 0 }]
  return ends.map(({ node, offset }, at) =>
    content.slice(starts[at - 1]?.node ?? 0, offset ? node + 1 : node),
  )
}

function startsOf(paragraph: NodeJson, width: number, scale: number): readonly LineStart[] {
  const { content = [] } = paragraph
  // A tab behind a marker leads to where the other lines begin.
  const hasTab = content.some(({ type }) => type === 'tab')
  const indent = lengthOf(paragraph, 'indentFirst') - lengthOf(paragraph, 'indentLeft')
  const room = roomFor(paragraph, width)
  return lineStarts(content, room / scale, engineText, hasTab ? 0 : indent / scale)
}
