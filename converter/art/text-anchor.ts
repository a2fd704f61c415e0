import { option } from './option-numbers.ts'
import type { ShapeOptions } from './shape-options.ts'

interface AnchoredText {
  /** where the text stands from top to bottom, as `a:bodyPr` names it */
  readonly down: 't' | 'ctr' | 'b'
  /** It stands in the middle from left to right as a whole, however its lines are aligned. */
  readonly isCentred: boolean
}

const lined = (down: AnchoredText['down']): AnchoredText => ({ down, isCentred: false })
const centred = (down: AnchoredText['down']): AnchoredText => ({ down, isCentred: true })

/** By number. The last four begin or end with the baseline of a line, not with the line. */
const anchors: readonly AnchoredText[] = [
  ...[lined('t'), lined('ctr'), lined('b')],
  ...[centred('t'), centred('ctr'), centred('b')],
  ...[lined('t'), lined('b'), centred('t'), centred('b')],
]

/** Where the text of a shape stands in it. */
export const textAnchor = (options: ShapeOptions): AnchoredText =>
  anchors[options.number(option.textAnchor) ?? 0] ?? anchors[0]!
