import type { NodeJson } from './document-json.ts'

/** Letters. Where indents seem to leave no room at all, lines still have some. */
const shortestLine = 3

/** px */
const letterWidth = 6
/** px that a letter is wide for each pt of its size: 12 pt make `letterWidth` */
const widthPerPoint = 0.5

/** Roughly how many lines a paragraph has. Other blocks count as one. */
export function linesOf(block: NodeJson, width: number): number {
  const length = (block.content ?? []).reduce((sum, { text = '' }) => sum + text.length, 0)
  return Math.max(length / lineLengthOf(block, width), 1)
}

/** Letters that a line has room for */
export function lineLengthOf({ attrs, content = [] }: NodeJson, width: number): number {
  const indents = Number(attrs?.indentLeft ?? 0) + Number(attrs?.indentRight ?? 0)
  return Math.max((width - indents) / averageWidth(content), shortestLine)
}

/** px of a letter. One that is much larger than the others counts for itself alone. */
function averageWidth(inlines: readonly NodeJson[]): number {
  let [length, width] = [0, 0]
  for (const { text = '', marks } of inlines) {
    const size = Number(marks?.find(({ _ }) => _ === 'font_size')?.value ?? 0)
    length += text.length
    width += text.length * Math.max(letterWidth, size * widthPerPoint)
  }
  return length > 0 ? width / length : letterWidth
}
