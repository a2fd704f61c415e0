import type { NodeJson, SlideAttrsJson, TabStopJson } from '../../document-json.ts'
import { textWidth } from '../../fonts/line-starts.ts'
import { engineText, lengthOf, markerRoom, roomFor } from './count-lines.ts'

/** px that fonts may differ by in one line */
const slack = 2

/** Of a line. Dots without a number behind them that run on for longer are there to be written on. */
const mostOver = 0.5

/** Of a line. So few of them are left out where they would have a line of their own. */
const fewDots = 0.05

/**
 * Where people write the dots of a table of contents by hand, they fill the line in one font and are too many in
 * another. The line keeps as many as it has room for, so that none wraps.
 * @param width px of the whole text
 */
export function fitLeader(
  content: readonly NodeJson[],
  attrs: SlideAttrsJson<'paragraph'>,
  width: number,
): NodeJson[] {
  const all = [...content]
  const text = content.map(lettersOf).join('')
  const leader = findLeader(text)
  if (!leader || text.includes('\n') || !Number.isFinite(width)) return all
  const paragraph: NodeJson = { type: 'paragraph', attrs }
  let excess = endOfLine(content, paragraph) + slack + lengthOf(paragraph, 'indentRight') - width
  const leadsToNumber = /\d/.test(text.slice(leader.to))
  if (!leadsToNumber && excess > mostOver * width) excess = overhang(content, paragraph, width)
  if (excess <= 0) return all
  let nodeStart = text.length
  const fitted = content.toReversed().map((node): NodeJson => {
    const letters = lettersOf(node)
    nodeStart -= letters.length
    const from = Math.max(0, leader.from - nodeStart)
    const to = Math.min(letters.length, leader.to - nodeStart)
    // Damaged files have thousands of them.
    const widths = new Map<string, number>()
    let end = to
    for (; excess > 0 && end > from; end--) {
      const dot = letters[end - 1]!
      const width = widths.get(dot) ?? textWidth({ ...node, text: dot }, engineText)
      widths.set(dot, width)
      excess -= width
    }
    return end < to ? { ...node, text: letters.slice(0, end) + letters.slice(to) } : node
  })
  // Without any dots it is still too long: its author saw it in several lines, too.
  if (excess > 0) return all
  return fitted.toReversed().filter(({ type, text }) => type !== 'text' || text)
}

/** px by which the dots at the end, with the word that they touch, are longer than the lines that they fill */
function overhang(content: readonly NodeJson[], paragraph: NodeJson, width: number): number {
  const room = roomFor(paragraph, width)
  let end = slack
  for (const node of content.toReversed()) {
    // Spaces at the end of a line take no room.
    const letters = end === slack ? lettersOf(node).trimEnd() : lettersOf(node)
    const word = letters.split(/\s/).at(-1)!
    end += textWidth({ ...node, text: word }, engineText)
    if (word.length < letters.length) break
  }
  const over = end % room
  return end > room && over < fewDots * room ? over : 0
}

const lettersOf = ({ type, text = '' }: NodeJson): string => {
  if (type === 'text') return text
  return type === 'hard_break' ? '\n' : '\t'
}

const leastDots = 5

/** The dots that a text ends with, or that lead to the number at its end. */
function findLeader(text: string): { readonly from: number; readonly to: number } | undefined {
  let to = text.length
  while (to > 0 && /[\s\d]/.test(text[to - 1]!)) to--
  let from = to
  while (from > 0 && /[.…‥· ]/.test(text[from - 1]!)) from--
  return to - from < leastDots ? undefined : { from, to }
}

/** px from the text's side to where the paragraph's only line ends */
function endOfLine(content: readonly NodeJson[], paragraph: NodeJson): number {
  const { listId, tabStops = [] } = (paragraph.attrs ?? {}) as SlideAttrsJson<'paragraph'>
  const listed = markerRoom * (lengthOf(paragraph, 'listLevel') + 1)
  let end = listId ? lengthOf(paragraph, 'indentLeft') + listed : lengthOf(paragraph, 'indentFirst')
  let stop: TabStopJson | undefined
  let behind = 0
  for (const node of content) {
    if (node.type !== 'tab') {
      behind += textWidth(node, engineText)
      continue
    }
    end = endBehind(stop, end, behind)
    behind = 0
    stop = (tabStops as readonly TabStopJson[]).find(({ pos }) => pos > end)
  }
  // The engine has the last text end at a stop only as far as the line has room.
  return stop?.type === 'left' ? endBehind(stop, end, behind) : end + behind
}

/** px to where a text ends that follows a tab, which itself begins at `start` */
function endBehind(stop: TabStopJson | undefined, start: number, width: number): number {
  const share = stop?.type === 'right' ? 1 : stop?.type === 'center' ? 0.5 : 0
  return Math.max(start, (stop?.pos ?? 0) - share * width) + width
}
