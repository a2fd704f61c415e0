import type { JoiningRule } from './joining.ts'
import type { LastTab } from './last-tab.ts'
import { endsInSoftHyphen, type LineEndReason } from './line-results.ts'
import type { LineWrapContext } from './line-wrap-context.ts'
import type { TextFitter } from './text-fitter.ts'

/** Corrects the first and the last piece of a line once it is known that nothing stands beside them. */
export class LineEdges {
  readonly #fitter: TextFitter
  readonly #lastTab: LastTab

  constructor(fitter: TextFitter, lastTab: LastTab) {
    this.#fitter = fitter
    this.#lastTab = lastTab
  }

  /** Before a line ends: its last letter joins nothing any more, and its last tab gets its width. */
  finish(context: LineWrapContext, reason: LineEndReason): void {
    const last = context.getInlineCount() - 1
    const { displayTextResult: joined, text, displayStyle } = context.getInlineResult(last) ?? {}
    if (joined?.suffixedJoiner) {
      this.#measureAgain(context, last, { preceding: joined.hasPrecedingJoiner })
    }
    if (endsInSoftHyphen(text, reason)) {
      const hyphen = this.#fitter.measureHyphen(text!, displayStyle)
      context.squash(last, { width: context.getInlineWidth(last) + hyphen })
    }
    this.#lastTab.settle(context)
  }

  /** What was carried over has no neighbour before it any more, and a tab starts from another place. */
  start(context: LineWrapContext): void {
    const carried = context.getInlineResult(0)?.displayTextResult
    if (carried) this.#measureAgain(context, 0, { subsequent: carried.hasSubsequentJoiner })
    this.#lastTab.startAgain(context)
  }

  #measureAgain(context: LineWrapContext, index: number, joiningRule: JoiningRule): void {
    const inline = context.getInlineResult(index)
    if (inline?.item.type !== 'text') return
    const measured = this.#fitter.measureText(inline.text, {
      style: inline.displayStyle,
      joiningRule,
    })
    context.squash(index, {
      displayTextResult: measured.displayTextResult,
      displayStyle: measured.displayStyle,
      width: measured.metrics.width,
    })
  }
}
