import { sum } from 'es-toolkit'
import type { MarkJson, NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { textWidth } from './text-width.ts'

/**
 * A share of a line. Dots that are longer than a line by more than this, with no number behind them, are several lines to write
 * on, as in a form.
 */
const mostOver = 0.5

/** A share of a line. Where the last of those lines would be shorter, its dots ran over by accident, and are left out. */
const fewDots = 0.05

/** A share of a dot's width. Less room than this surely doesn't take another dot, however widths are rounded. */
const nearly = 0.9

/** px; a line with less room left ends at a tab stop, and says nothing of how many dots fit */
const leastSpare = 0.1

/** How many dots each is as wide as, in most fonts */
const dotsIn: Readonly<Record<string, number>> = { '…': 3.6, '‥': 2 }

/**
 * Where people write the dots of a table of contents by hand, they fill the line in one font and are too many in
 * another. The line keeps as many as it has room for, so that none wraps.
 * @param width px of the whole text
 */
export function fitLeader(
  content: NodeJson[],
  attrs: SlideAttrsJson<'paragraph'>,
  width: number,
): NodeJson[] {
  const text = content.map(lettersOf).join('')
  const leader = findLeader(text)
  if (!leader || text.includes('\n') || !Number.isFinite(width)) return content
  const linesOf = (some: NodeJson[]) =>
    layOutText([{ type: 'paragraph', attrs, content: some }], width).lines
  const lines = linesOf(content)
  if (lines.length === 1) return content
  const { indentFirst = 0, indentRight = 0 } = attrs
  const room = width - Number(indentFirst) - Number(indentRight)
  const hasNumber = /\d/.test(text.slice(leader.to))
  const widths = lines.map(line => line.width)
  const goal = findGoal(widths, hasNumber, { width, room })
  if (!goal) return content
  const { mostLines, isOneLine, surplus } = goal
  const withDots = (count: number) => withoutLetters(content, leader.from + count, leader.to)
  const dotWidth = textWidth('.', marksAt(content, leader.from))
  const tryDots = (count: number): Attempt => {
    const shown = linesOf(withDots(count))
    // how many dots the first letter that is left out is as wide as
    const next = dotsIn[text[leader.from + count]!] ?? 1
    const spare = room - shown.at(-1)!.width
    const isFull = isOneLine && spare > leastSpare && spare < nearly * next * dotWidth
    return { fits: shown.length <= mostLines, isFull }
  }
  const dots = leader.to - leader.from
  const guess = countLeft(text.slice(leader.from, leader.to), surplus / dotWidth)
  const enough = findLast(dots, guess, tryDots)
  // Without any dots it is still too long: its author saw it in several lines, too.
  return enough === undefined ? content : withDots(enough)
}

interface Goal {
  readonly mostLines: number
  /** The text was a single line for its author. */
  readonly isOneLine: boolean
  /** px by which the dots are too many */
  readonly surplus: number
}

/**
 * What is to become of a text whose lines have these widths. Undefined for lines to write on, which stay as they are. Both
 * lengths are in px: of the whole text, and of its first line between the indents.
 */
function findGoal(
  widths: readonly number[],
  hasNumber: boolean,
  { width, room }: { readonly width: number; readonly room: number },
): Goal | undefined {
  const whole = sum(widths)
  if (hasNumber || whole < (1 + mostOver) * width) {
    return { mostLines: 1, isOneLine: true, surplus: whole - room }
  }
  const rest = widths.at(-1)!
  if (rest > fewDots * width) return undefined
  return { mostLines: widths.length - 1, isOneLine: false, surplus: rest }
}

interface Attempt {
  readonly fits: boolean
  /** whether one more dot surely doesn't fit */
  readonly isFull: boolean
}

/** How many letters of a leader are left once its end is cut by `surplus`, a width in dots. */
function countLeft(leader: string, surplus: number): number {
  let count = leader.length
  for (let tooLong = surplus; tooLong > 0 && count > 0; count--) {
    tooLong -= dotsIn[leader[count - 1]!] ?? 1
  }
  return count
}

/**
 * The last number below `end` that fits, as all before it do. It is looked for around `guess`, further away each
 * time.
 */
function findLast(
  end: number,
  guess: number,
  attempt: (count: number) => Attempt,
): number | undefined {
  let [enough, tooMany] = [-1, end]
  let next = guess
  for (let step = 1; tooMany - enough > 1; step *= 2) {
    const tried = Math.min(Math.max(next, enough + 1), tooMany - 1)
    const { fits, isFull } = attempt(tried)
    if (fits && isFull) return tried
    if (fits) enough = tried
    else tooMany = tried
    const isBetween = enough >= 0 && tooMany < end
    if (isBetween) next = (enough + tooMany) >> 1
    else next = enough === tried ? tried + step : tried - step
  }
  return enough < 0 ? undefined : enough
}

/** `from` and `to` count the letters of all nodes. */
function withoutLetters(content: readonly NodeJson[], from: number, to: number): NodeJson[] {
  let start = 0
  return content.flatMap(node => {
    const letters = lettersOf(node)
    const own = [from - start, to - start].map(at => Math.min(letters.length, Math.max(0, at)))
    start += letters.length
    if (own[0] === own[1]) return [node]
    const text = letters.slice(0, own[0]) + letters.slice(own[1])
    return text ? [{ ...node, text }] : []
  })
}

/** The looks of the letter at this place among those of all nodes */
function marksAt(content: readonly NodeJson[], place: number): readonly MarkJson[] {
  let end = 0
  for (const node of content) {
    end += lettersOf(node).length
    if (end > place) return node.marks ?? []
  }
  return []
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
