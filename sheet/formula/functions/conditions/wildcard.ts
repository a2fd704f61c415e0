import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'

export type TextTest = (text: string) => boolean

const anyRun = -1
const anyOne = -2

/**
 * Tests whole texts against a pattern: "*" is any run of characters, "?" any one but a line end, and "~"
 * before them makes them plain. Letter case doesn't matter.
 */
export function createWildcard(pattern: string, { budget, language }: EvalContext): TextTest {
  const parts = readPattern(pattern.toLowerCase(), language.escapable)
  return text => matches(parts, text.toLowerCase(), budget)
}

/** Whether a pattern may match other texts than itself. */
export function hasWildcard(text: string, { language }: EvalContext): boolean {
  if (text.includes('*') || text.includes('?')) return true
  return text.includes('~~') && language.escapable.includes('~')
}

/**
 * Searches a text from `start` on for the first part that fits a pattern, and gives the place where that begins, or -1.
 * Letter case matters. Unlike in conditions, "?" may also be a line end.
 */
export function findWildcard(
  pattern: string,
  text: string,
  start: number,
  { budget, language }: EvalContext,
): number {
  const [first = [], ...others] = splitAtRuns(readPattern(pattern, language.escapable))
  const found = findParts(first, text, start, budget)
  // No later place need be tried for the first part: it would only leave less text for the others.
  let end = found + first.length
  for (const parts of found === -1 ? [] : others) {
    const at = findParts(parts, text, end, budget)
    if (at === -1) return -1
    end = at + parts.length
  }
  return found
}

function splitAtRuns(parts: readonly number[]): readonly (readonly number[])[] {
  const pieces: number[][] = [[]]
  for (const part of parts) {
    if (part === anyRun) pieces.push([])
    else pieces.at(-1)!.push(part)
  }
  return pieces
}

function findParts(
  parts: readonly number[],
  text: string,
  start: number,
  budget: WorkBudget,
): number {
  for (let at = start; at + parts.length <= text.length; at++) {
    let count = 0
    while (
      count < parts.length &&
      (parts[count] === anyOne || parts[count] === text.charCodeAt(at + count))
    ) {
      count++
    }
    if (count === parts.length) return at
    budget.spend(count + 1)
  }
  return -1
}

/** Character codes, `anyRun` and `anyOne`. */
function readPattern(pattern: string, escapable: string): number[] {
  const parts: number[] = []
  for (let at = 0; at < pattern.length; at++) {
    if (pattern[at] === '*') parts.push(anyRun)
    else if (pattern[at] === '?') parts.push(anyOne)
    else {
      const next = pattern[at + 1]
      if (pattern[at] === '~' && next !== undefined && escapable.includes(next)) at++
      parts.push(pattern.charCodeAt(at))
    }
  }
  return parts
}

/** Only the last run ever needs to grow, so that no pattern takes more than parts x characters. */
function matches(parts: readonly number[], text: string, budget: WorkBudget): boolean {
  let at = 0
  let part = 0
  let runPart = -1
  let runEnd = 0
  while (at < text.length) {
    const wanted = parts[part]
    if (wanted === anyRun) {
      runPart = ++part
      runEnd = at
    } else if (
      wanted === text.charCodeAt(at) ||
      (wanted === anyOne && !isLineEnd(text.charCodeAt(at)))
    ) {
      at++
      part++
    } else if (runPart === -1) {
      return false
    } else {
      // These characters are read again.
      budget.spend(at - runEnd)
      part = runPart
      at = ++runEnd
    }
  }
  while (parts[part] === anyRun) part++
  return part === parts.length
}

function isLineEnd(code: number): boolean {
  return code === 0x0a || code === 0x0d || code === 0x2028 || code === 0x2029
}
