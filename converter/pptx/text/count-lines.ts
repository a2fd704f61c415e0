import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { engineSize } from '../../fonts/line-height.ts'
import { lineStarts } from '../../fonts/line-starts.ts'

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
  const room = roomFor(paragraph, width) / scale
  return 1 + lineStarts(paragraph.content ?? [], room, engineText).length
}
