import { cellPadding } from '../engine-measures.ts'
import { tolerance } from './line-box-metrics.ts'
import type { InlineTag, LineWrapContext } from './line-wrap-context.ts'
import type { TabHandler, TabStop } from './tab-handler.ts'

/** By which the context knows the tab, also where it goes to the next line. */
const tagId = 'tab'

/** px by which a stop may miss the line's end, where its author put both in one place */
const stopRounding = 1

/** The last tab of a line. Where its stop is at the right or in the center, its width waits for the text after it. */
export class LastTab {
  readonly #tabs: TabHandler

  constructor(tabs: TabHandler) {
    this.#tabs = tabs
  }

  /** The tab has just been added to the line. */
  begin(context: LineWrapContext): void {
    context.tag(tagId)
  }

  /** Whether the line begins with it. */
  isFirst(context: LineWrapContext): boolean {
    return this.#find(context)?.inlineIndex === 0
  }

  findStop(context: LineWrapContext): TabStop | undefined {
    const tag = this.#find(context)
    return tag && context.getInlineResult(tag.inlineIndex)?.displayTabStop
  }

  /** On another line it begins at another place. */
  startAgain(context: LineWrapContext): void {
    const tag = this.#find(context)
    if (!tag) return
    const x = context.getMargin()[0] + context.getFilledWidthTo(tag.inlineIndex)
    const stop = this.#tabs.findNextTabStop(x)
    const width = this.#tabs.computeTabInitialWidth(x, stop)
    context.squash(tag.inlineIndex, { width, displayTabStop: stop })
  }

  /** The text after it is known: widens it by what that leaves free. */
  settle(context: LineWrapContext): void {
    const tag = this.#find(context)
    if (!tag) return
    const index = tag.inlineIndex
    const [startMargin, endMargin] = context.getMargin()
    const x = startMargin + context.getFilledWidthTo(index)
    const textWidth = context.getFilledWidth() - context.getFilledWidthTo(index + 1)
    const reachesOut = context.getInlineResult(index)?.displayTabStop?.reachesOut
    const room = reachesOut
      ? Number.POSITIVE_INFINITY
      : context.getRemainingWidth() + Math.max(endMargin, 0)
    const extra = Math.min(this.#tabs.computeTabExtraWidth(x, textWidth), room)
    if (extra > 0) context.squash(index, { width: context.getInlineWidth(index) + extra })
    context.deleteTag(tagId)
  }

  #find(context: LineWrapContext): InlineTag | undefined {
    return context.getTag(tagId)
  }
}

/**
 * px beyond the line's end that the text after a tab may take. Where a stop at the right isn't before that end, text reaches up to it
 * through the margin there, and in tables through the padding of its cell.
 */
export function roomBeyond(context: LineWrapContext, stop: TabStop | undefined): number {
  if (stop?.type !== 'right') return 0
  const [startMargin, endMargin] = context.getMargin()
  const lineEnd = startMargin + context.getFilledWidth() + context.getRemainingWidth()
  const isBeyond = stop.pos > lineEnd + tolerance
  const isAtEnd = endMargin > 0 && stop.pos > lineEnd - stopRounding
  return isBeyond || isAtEnd ? Math.max(0, endMargin) + cellPadding : 0
}
