import { EvaluationLimitError } from './evaluation-errors.ts'
import type { WorkClock } from './work-clock.ts'

/** A little more than it takes to read nine whole columns, empty cells included */
const maxSteps = 50_000_000

/** bytes, roughly. Values that the formula no longer needs count, too. */
const maxMemory = 400_000_000
/** bytes of a row beside its values, and of each value in it */
const rowSize = 32
const valueSize = 8

/** What one evaluation may do. */
export class WorkBudget {
  /** ms that it took by itself, as far as the clock was looked at */
  time = 0
  readonly #clock: WorkClock
  #stepsLeft = maxSteps
  #memoryLeft = maxMemory

  constructor(clock: WorkClock) {
    this.#clock = clock
  }

  /** A step is about as much as adding two numbers. */
  spend(steps: number): void {
    this.#stepsLeft -= steps
    // Written so that NaN ends it too.
    if (!(this.#stepsLeft >= 0)) {
      throw new EvaluationLimitError('The formula takes too many steps')
    }
    this.#clock.pass(steps, this)
  }

  /** As `spend`, for steps whose number is bounded already and whose time nobody can tell. */
  pass(steps = 1): void {
    this.#clock.pass(steps, this)
  }

  /** A loop begins whose steps may be slow. */
  watch(): void {
    this.#clock.watch()
  }

  /** Counts a text or an array that a function made. */
  keep(value: unknown): void {
    if (typeof value === 'string') this.#memoryLeft -= value.length
    else if (Array.isArray(value)) this.#memoryLeft -= measureArray(value)
    else return
    if (this.#memoryLeft < 0) throw new EvaluationLimitError('The formula takes too much memory')
  }
}

function measureArray(rows: readonly unknown[]): number {
  const width = Array.isArray(rows[0]) ? rows[0].length : 1
  return rows.length * (rowSize + width * valueSize)
}
