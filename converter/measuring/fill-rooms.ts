import { sum } from 'es-toolkit'
import { indentOfItem } from '#common/text/engine-measures.ts'
import type { NodeJson } from '../document-json.ts'
import { type DrawnLine, layOutText, lookOf } from './lay-out-text.ts'
import type { UsualLook } from './usual-look.ts'

/** px, of a paragraph in lines of a certain width */
export interface MeasuredParagraph {
  readonly paragraph: NodeJson
  readonly before: number
  readonly after: number
  readonly lines: readonly DrawnLine[]
}

export function measureParagraph(
  paragraph: NodeJson,
  width: number,
  usual: UsualLook,
): MeasuredParagraph {
  const { attrs } = paragraph
  const { lines } = layOutText([paragraph], width, usual)
  const look = lookOf(paragraph, usual)
  const before = Number(attrs?.paddingTop ?? look.before ?? 0)
  const after = Number(attrs?.paddingBottom ?? look.after ?? 0)
  return { paragraph, before, after, lines }
}

export const heightOf = ({ before, after, lines }: MeasuredParagraph): number =>
  before + sum(lines.map(({ height }) => height)) + after

/** A line that lacks less than this share of its height still fits. */
const tolerance = 0.2

/**
 * Parts a text among rooms of these heights, in px, each of which is filled before the next one begins. A long paragraph
 * goes on in the next room.
 */
export function fillRooms(
  paragraphs: readonly MeasuredParagraph[],
  heightAt: (room: number) => number,
): NodeJson[][] {
  const rooms: NodeJson[][] = [[]]
  /** px of the last room */
  let used = 0
  /** The first room takes one line at least, even if it is too low for it. Each further one begins with a line anyway. */
  let hasLine = false
  const add = (part: NodeJson) => {
    // The text keeps the space above its very first paragraph. Where it goes on, it begins at the top of the room.
    const goesOn = rooms.length > 1 && rooms.at(-1)!.length === 0
    rooms.at(-1)!.push(goesOn ? { ...part, attrs: { ...part.attrs, paddingTop: 0 } } : part)
  }
  for (const measured of paragraphs) {
    const { before, after, lines } = measured
    let from = 0
    used += before
    for (const [at, line] of lines.entries()) {
      if (hasLine && used + line.height * (1 - tolerance) > heightAt(rooms.length - 1)) {
        if (at > from) add(linesOf(measured, from, at))
        rooms.push([])
        from = at
        used = 0
      }
      used += line.height
      hasLine = true
    }
    add(linesOf(measured, from, lines.length))
    used += after
  }
  return rooms
}

/** The lines of a paragraph from one up to another, as a paragraph of their own. */
function linesOf({ paragraph, lines }: MeasuredParagraph, from: number, to: number): NodeJson {
  if (from === 0 && to === lines.length) return paragraph
  const { attrs = {}, content = [] } = paragraph
  const shown = { ...attrs }
  if (to < lines.length) shown.paddingBottom = 0
  if (from > 0) {
    const marker = attrs.listId ? indentOfItem(Number(attrs.listLevel ?? 0)) : 0
    shown.indentLeft = Number(attrs.indentLeft ?? 0) + marker
    shown.indentFirst = shown.indentLeft
    shown.paddingTop = 0
    delete shown.listId
    delete shown.listLevel
  }
  const part = between(content, lines[from]!, lines[to] ?? { node: content.length, offset: 0 })
  // The next line begins elsewhere anyway.
  if (to < lines.length && part.at(-1)?.type === 'hard_break') part.pop()
  return { ...paragraph, attrs: shown, content: part }
}

type LineStart = Pick<DrawnLine, 'node' | 'offset'>

function between(content: readonly NodeJson[], start: LineStart, end: LineStart): NodeJson[] {
  return content.slice(start.node, end.node + 1).flatMap((node, index) => {
    const at = start.node + index
    const from = at === start.node ? start.offset : 0
    const to = at === end.node ? end.offset : Number.POSITIVE_INFINITY
    if (to === 0) return []
    return node.text === undefined ? [node] : [{ ...node, text: node.text.slice(from, to) }]
  })
}
