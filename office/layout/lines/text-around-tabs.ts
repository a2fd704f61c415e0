import { findEndingSpaces } from '#common/text/lines/ending-spaces.ts'
import { countSpaces } from '#common/text/measuring/text-spacing.ts'
import { getInlineResult } from './element-results.ts'
import { spaceOut } from './fit-letters.ts'

/** A line with tabs: all before the last one stands where its tab stop has it, so only what is behind it may stretch. */
interface TextAroundTabs {
  readonly before: readonly HTMLElement[]
  readonly behind: readonly HTMLElement[]
}

/** Undefined for a line without tabs. */
export function findTextAroundTabs(line: ParentNode): TextAroundTabs | undefined {
  const elements = [...line.children] as HTMLElement[]
  const last = elements.findLastIndex(isTab)
  if (last < 0) return undefined
  return {
    before: elements.slice(0, last).filter(element => !isTab(element)),
    behind: elements.slice(last + 1),
  }
}

/**
 * Keeps these texts as they are when the browser stretches their line. Only for lines from left to right: in others they
 * would lose their order.
 */
export function keepFromStretching(texts: readonly HTMLElement[]): void {
  for (const { style } of texts) {
    style.display = 'inline-block'
    style.whiteSpace = 'pre'
    style.textAlignLast = 'auto'
    style.textAlign = 'left'
    style.textIndent = '0'
  }
}

/** Shares `free` px out between the spaces of the texts. Those at their end hang over the line's. */
export function stretchSpaces(texts: readonly HTMLElement[], free: number): void {
  const text = texts.map(element => getInlineResult(element)?.text ?? '').join('')
  const spaces = countSpaces(text.slice(0, findEndingSpaces(text)))
  if (free > 0 && spaces > 0) widenSpaces(texts, free / spaces)
}

/** `by` is in px, and negative for spaces that are to be narrower. */
export function widenSpaces(texts: readonly HTMLElement[], by: number): void {
  for (const text of texts) spaceOut(text, 'word', by)
}

function isTab(element: Element): boolean {
  return getInlineResult(element)?.item.type === 'tab'
}
