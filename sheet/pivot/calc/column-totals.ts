import type { PivotValue } from '../pivot-json.ts'
import type { Joining, Slices } from './slices.ts'

/** How the numbers of a slice are joined into one */
interface Gathering extends Joining {
  /** What a number counts for. `origin` is that of the column. */
  readonly weigh: (number: number, origin: number) => number
}

const add = (a: number, b: number) => a + b
const itself = (number: number) => number

const gatherings = {
  numberCount: { neutral: 0, weigh: () => 1, join: add },
  sum: { neutral: 0, weigh: itself, join: add },
  squares: { neutral: 0, weigh: (number, origin) => (number - origin) ** 2, join: add },
  product: { neutral: 1, weigh: itself, join: (a, b) => a * b },
  max: { neutral: Number.NEGATIVE_INFINITY, weigh: itself, join: Math.max },
  min: { neutral: Number.POSITIVE_INFINITY, weigh: itself, join: Math.min },
} as const satisfies Record<string, Gathering>

type Part = keyof typeof gatherings

/** What the values of one column come to in each slice. Only what is asked for is worked out, once. */
export class ColumnTotals {
  /** Some number of the column. Squares of large numbers would lose the digits that tell these apart. */
  readonly origin: number
  readonly #slices: Slices
  readonly #items: readonly PivotValue[]
  /** Formulas over fields have no column, and so no values. */
  readonly #column: Uint32Array | undefined
  readonly #parts: Partial<Record<Part | 'count', Float64Array>> = {}

  constructor(slices: Slices, items: readonly PivotValue[], column: Uint32Array | undefined) {
    const first = items.find(({ value }) => typeof value === 'number')
    this.origin = Number(first?.value ?? 0)
    this.#slices = slices
    this.#items = items
    this.#column = column
  }

  /** Of all values, whatever they are, but the missing ones */
  get count(): Float64Array {
    this.#parts.count ??= this.#gather({ neutral: 0, join: add }, ({ type }) =>
      Number(type !== 'missing'),
    )
    return this.#parts.count
  }

  get numberCount(): Float64Array {
    return this.#read('numberCount')
  }

  get sum(): Float64Array {
    return this.#read('sum')
  }

  /** Of the distances from the origin */
  get squares(): Float64Array {
    return this.#read('squares')
  }

  get product(): Float64Array {
    return this.#read('product')
  }

  get max(): Float64Array {
    return this.#read('max')
  }

  get min(): Float64Array {
    return this.#read('min')
  }

  #read(part: Part): Float64Array {
    const { neutral, weigh, join }: Gathering = gatherings[part]
    this.#parts[part] ??= this.#gather({ neutral, join }, ({ value }) =>
      typeof value === 'number' ? weigh(value, this.origin) : neutral,
    )
    return this.#parts[part]
  }

  #gather(joining: Joining, weigh: (item: PivotValue) => number): Float64Array {
    const items = this.#items
    const weights = new Float64Array(items.length)
    for (let place = 0; place < items.length; place++) weights[place] = weigh(items[place]!)
    return this.#slices.gather(this.#column, weights, joining)
  }
}
