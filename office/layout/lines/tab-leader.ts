import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { measureTextMetrics } from '../../text/measuring/text-metrics.ts'
import { fitLetters } from './fit-letters.ts'

const leaders: ReadonlyMap<string | undefined, string> = new Map([
  ['dot', '.'],
  ['hyphen', '-'],
  ['underscore', '_'],
  ['heavy', '_'],
  ['middleDot', '\u00b7'],
])

/** px by which a tab's text reaches over its start at least, so that underlines of neighbouring tabs have no gap */
const reach = 1

/** the share of its width that is blank before a dot: so much of the first one may be cut off */
const freeBefore = 0.3

/** The width comes from the file, and tiny letters could fill it. */
const mostCharacters = 10_000

export interface TabFilling {
  readonly text: string
  /** px of it that lie before the tab's start */
  readonly over: number
}

/** Makes the tab in the element as wide as it was placed, and fills it. */
export function drawTab(
  element: Element,
  { metrics, displayStyle, displayTabStop }: InlineResult,
  lineWidth: number,
  direction: TextDirection,
): void {
  const tab = element.querySelector<HTMLElement>('.orli-o-doc-pm-tab')
  if (!tab) return
  // At the start of a line, a tab may lead to a stop beyond the line's end.
  const room = displayTabStop?.reachesOut ? Number.POSITIVE_INFINITY : lineWidth
  const width = Math.min(metrics.width, Math.max(room, 0))
  tab.style.width = `${width}px`
  const leader = leaders.get(displayTabStop?.leader)
  const widthOf = (text: string) => measureTextMetrics(text, displayStyle).width
  const { text, over } = fillTab(width, leader, direction, widthOf)
  if (!text) return
  // The text reaches over both ends and is clipped there, at whole pixels: so underlines of neighbouring tabs meet.
  tab.textContent = `${text} `
  fitLetters(tab, text, displayStyle)
  tab.style.textIndent = `${-over}px`
  tab.style.overflowX = 'clip'
  // Arabic fonts have narrower dots for text that runs left than those that were measured.
  if (direction === 'rtl' && text.trim()) tab.style.direction = 'ltr'
}

/**
 * Fills a tab with as many leaders as fit, up to the text behind it: so they stand below each other in lines with the same
 * stop. Spaces fill the rest before them. Underscores leave no rest, and the first one is cut off instead.
 */
export function fillTab(
  width: number,
  leader: string | undefined,
  direction: TextDirection,
  widthOf: (text: string) => number,
): TabFilling {
  if (!(width > 0)) return { text: '', over: 0 }
  const leaderWidth = leader ? widthOf(leader) : 0
  const spaceWidth = widthOf(' ')
  const wanted = leaderWidth > 0 ? width / leaderWidth : 0
  const leaderCount = limit(leader === '_' ? Math.ceil(wanted) : Math.floor(wanted + freeBefore))
  const rest = width - leaderCount * leaderWidth
  const spaceCount = spaceWidth > 0 ? limit(Math.ceil((rest + reach) / spaceWidth)) : 0
  const text = (leader ?? '').repeat(leaderCount)
  const spaces = ' '.repeat(spaceCount)
  // The text behind the tab stands at its left there.
  if (direction === 'rtl') return { text: text + spaces, over: reach }
  return { text: spaces + text, over: spaceCount * spaceWidth - rest }
}

const limit = (count: number) => Math.min(Math.max(count, 0), mostCharacters)
