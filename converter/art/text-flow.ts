import { option } from './option-numbers.ts'
import type { ShapeOptions } from './shape-options.ts'

/** By `textFlow`. Undefined for lines from side to side, which `textTurn` may turn. */
const flows = [undefined, 'eaVert', 'vert270', 'vert', undefined, 'eaVert']
/** By `textTurn`, which counts quarters of a turn */
const turns = [undefined, 'vert', undefined, 'vert270']

/** Where the lines of a shape run, as `a:bodyPr` names it. */
export const textFlow = (options: ShapeOptions): string | undefined =>
  flows[options.number(option.textFlow) ?? 0] ?? turns[options.number(option.textTurn) ?? 0]
