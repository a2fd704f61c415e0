import * as errors from '../../../syntax/error-values.ts'
import { boolean, integer, number, omittable, optional, single } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'

const count = optional(single(integer))
const bound = optional(single(number))

export const generatingFunctions: FunctionFamily = {
  SEQUENCE: defineFunction({
    args: [omittable(single(integer)), count, bound, bound],
    size: 'evaluate',
    call(rows = 1, columns = 1, start = 1, step = 1) {
      if (rows < 1 || columns < 1 || !fitsArray(rows, columns)) return errors.num
      return createRows(this, rows, columns, at => at * step + start)
    },
  }),

  RAND: defineFunction({ args: [], call: () => createRandomSource(1)() }),
  RANDBETWEEN: defineFunction({
    args: [number, number],
    isRandom: true,
    // Drawn from the plain source, which is faster than that of RAND. It may give 0 but never 1, so `1 - random` is above 0
    // and rounded up to 1 at least.
    call: (bottom, top) => bottom + Math.ceil((top - bottom + 1) * (1 - Math.random())) - 1,
  }),
  RANDARRAY: defineFunction({
    args: [count, count, bound, bound, optional(single(boolean))],
    size: 'evaluate',
    call(rows = 1, columns = 1, min = 0, max = 1, isWhole = false) {
      if (rows < 1 || columns < 1 || min > max || !fitsArray(rows, columns)) return errors.value
      if (isWhole && !(Number.isInteger(min) && Number.isInteger(max))) return errors.value
      const draw = createRandomSource(rows * columns)
      return createRows(this, rows, columns, () =>
        isWhole ? Math.floor(draw() * (max - min + 1) + min) : draw() * (max - min) + min,
      )
    },
  }),
}

function createRows(
  { budget }: EvalContext,
  height: number,
  width: number,
  getValue: (at: number) => number,
): number[][] {
  const rows: number[][] = []
  for (let row = 0; row < height; row++) {
    budget.pass(width)
    // Lists that grow keep room for more, which a million rows would pay for.
    const values = new Array<number>(width)
    for (let col = 0; col < width; col++) values[col] = getValue(row * width + col)
    rows.push(values)
  }
  return rows
}

/** Draws numbers from 0 on and below 1 that nobody can foresee. */
function createRandomSource(count: number): () => number {
  // The platform fills at most 64 KB at once.
  const drawn = new Uint32Array(Math.min(count, 16_384))
  let next = drawn.length
  return () => {
    if (next === drawn.length) {
      crypto.getRandomValues(drawn)
      next = 0
    }
    return drawn[next++]! / 2 ** 32
  }
}
