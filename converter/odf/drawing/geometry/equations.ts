/** What an outline's formulas may name beside each other: "width", "left", "pi", … */
export type Constants = ReadonlyMap<string, number>

/** Formulas that name others, and parentheses in them: all are followed by recursion. */
const deepest = 500
/** Numbers and signs of a formula: people's have some twenty. All of them may be what one function is called with. */
const mostTokens = 2000
const tokens =
  /\s*(\?[A-Za-z_]\w*|\$\d+|\d+(?:\.\d*)?(?:[eE][+-]?\d+)?|\.\d+|[A-Za-z][A-Za-z0-9]*|[-+*/(),])/y

const functions: ReadonlyMap<string, (...values: number[]) => number> = new Map([
  ['abs', Math.abs],
  ['sqrt', Math.sqrt],
  ['sin', Math.sin],
  ['cos', Math.cos],
  ['tan', Math.tan],
  ['atan', Math.atan],
  ['atan2', Math.atan2],
  ['min', Math.min],
  ['max', Math.max],
  ['if', (test = 0, met = 0, unmet = 0) => (test > 0 ? met : unmet)],
])

/** The named formulas of an outline, each worked out when it is first asked for. */
export class Equations {
  readonly #formulas: ReadonlyMap<string, string>
  readonly #modifiers: readonly number[]
  readonly #constants: Constants
  /** A formula that is being worked out counts as 0: it may name itself. */
  readonly #values = new Map<string, number>()
  readonly #nesting = { depth: 0 }

  constructor(
    formulas: ReadonlyMap<string, string>,
    /** what the person may change by dragging, named "$0", "$1", … */
    modifiers: readonly number[],
    constants: Constants,
  ) {
    this.#formulas = formulas
    this.#modifiers = modifiers
    this.#constants = constants
  }

  /** Of "?name", "$0", "width" or a plain number. */
  resolve(operand: string): number {
    if (operand.startsWith('$')) return this.#modifiers[Number(operand.slice(1))] ?? 0
    if (!operand.startsWith('?')) return this.#constants.get(operand) ?? (Number(operand) || 0)
    const name = operand.slice(1)
    const known = this.#values.get(name)
    if (known !== undefined) return known
    this.#values.set(name, 0)
    const formula = this.#formulas.get(name)
    const value = formula === undefined ? 0 : this.#evaluate(formula)
    this.#values.set(name, value)
    return value
  }

  #evaluate(formula: string): number {
    const resolve = (operand: string) => this.resolve(operand)
    const value = new FormulaReader(formula, resolve, this.#nesting).read()
    return Number.isFinite(value) ? value : 0
  }
}

/** Reads a formula from left to right: sums of products of operands. */
class FormulaReader {
  readonly #tokens: readonly string[]
  readonly #resolve: (operand: string) => number
  readonly #nesting: { depth: number }
  #at = 0

  constructor(
    formula: string,
    resolve: (operand: string) => number,
    /** shared with the formulas that wait for this one */
    nesting: { depth: number },
  ) {
    this.#tokens = split(formula)
    this.#resolve = resolve
    this.#nesting = nesting
  }

  read(): number {
    if (this.#nesting.depth >= deepest) return 0
    this.#nesting.depth += 1
    const value = this.#sum()
    this.#nesting.depth -= 1
    return value
  }

  #takes(token: string): boolean {
    if (this.#tokens[this.#at] !== token) return false
    this.#at += 1
    return true
  }

  #sum(): number {
    let value = this.#product()
    for (;;) {
      if (this.#takes('+')) value += this.#product()
      else if (this.#takes('-')) value -= this.#product()
      else return value
    }
  }

  #product(): number {
    let value = this.#operand()
    for (;;) {
      if (this.#takes('*')) value *= this.#operand()
      else if (this.#takes('/')) value /= this.#operand()
      else return value
    }
  }

  #operand(): number {
    let sign = 1
    while (this.#takes('-')) sign = -sign
    this.#takes('+')
    const token = this.#tokens[this.#at++]
    if (token === undefined || this.#nesting.depth >= deepest) return 0
    if (token === '(') return sign * this.#inner()[0]!
    if (this.#takes('(')) return sign * (functions.get(token)?.(...this.#inner()) ?? 0)
    return sign * this.#resolve(token)
  }

  /** What stands in parentheses. */
  #inner(): number[] {
    this.#nesting.depth += 1
    const values = [this.#sum()]
    while (this.#takes(',')) values.push(this.#sum())
    this.#takes(')')
    this.#nesting.depth -= 1
    return values
  }
}

function split(formula: string): string[] {
  const found: string[] = []
  tokens.lastIndex = 0
  while (found.length < mostTokens) {
    const token = tokens.exec(formula)?.[1]
    if (token === undefined) break
    found.push(token)
  }
  return found
}
