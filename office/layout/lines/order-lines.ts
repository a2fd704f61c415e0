import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** Marks the elements of a line so that the browser draws them in the right order. */
export type ElementOrder = (line: DocumentFragment) => void

type LineOrder = (
  paragraph: Node,
  lines: readonly LineResult[],
  direction: TextDirection,
  scripts: ScriptRules | undefined,
) => ElementOrder

const asTheyAre: ElementOrder = () => {}
let order: LineOrder = () => asTheyAre

/**
 * To be called before the lines get their elements, as it may cut texts. What knows the order is in `line-order.ts`,
 * which the page loads with the first text that doesn't run from left to right.
 */
export const orderLines: LineOrder = (...args) => order(...args)

export function useLineOrder(known: LineOrder): void {
  order = known
}
