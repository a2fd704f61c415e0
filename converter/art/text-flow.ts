import { option, type ShapeOptions } from './shape-options.ts'

/** by the way that the lines run, then by the way that the letters are turned */
const flows = [undefined, 'eaVert', 'vert270', 'vert', undefined, 'eaVert']
const turns = [undefined, 'vert', undefined, 'vert270']

/** Where the lines of a shape run, as `a:bodyPr` names it. */
export const textFlow = (options: ShapeOptions): string | undefined =>
  flows[options.number(option.textFlow) ?? 0] ?? turns[options.number(option.textTurn) ?? 0]
