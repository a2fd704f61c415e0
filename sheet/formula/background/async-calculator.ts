import type { Workbook } from '../../model/workbook/workbook.ts'
import { yieldToEventLoop } from '../../shared/event-loop.ts'
import { FormulaDimensioner } from './formula-dimensioner.ts'
import { FormulaRecalculator } from './formula-recalculator.ts'
import { RenderCacheCalculator } from './render-cache-calculator.ts'
import type { TaskHandlerBase } from './task-handler.ts'

/** ms. As much as a turn of the event loop may take without holding up input and drawing. */
const sliceTime = 4

/** Works out what nobody waits for, one short slice in each turn of the event loop. */
export class AsyncCalculator {
  readonly #recalculator = new FormulaRecalculator()
  readonly #dimensioner: FormulaDimensioner
  /** The first one that has work does it. */
  readonly #handlers: readonly TaskHandlerBase[]
  #isStarted = false
  #pending: Promise<void> | undefined

  constructor(workbook: Workbook, withRenderCalculator: boolean) {
    this.#dimensioner = new FormulaDimensioner(workbook)
    this.#handlers = [
      this.#recalculator,
      ...(withRenderCalculator ? [new RenderCacheCalculator(workbook)] : []),
      this.#dimensioner,
    ]
    for (const handler of this.#handlers) handler.onAdd(() => this.runTask())
  }

  getFormulaDimensioner(): FormulaDimensioner {
    return this.#dimensioner
  }

  getFormulaRecalculator(): FormulaRecalculator {
    return this.#recalculator
  }

  /** Ends when there is no work left. */
  start(): Promise<void> | undefined {
    this.#isStarted = true
    return this.runTask()
  }

  stop(): void {
    this.#isStarted = false
  }

  needCalculate(): boolean {
    return this.#handlers.some(handler => handler.hasTask())
  }

  runTask(): Promise<void> | undefined {
    if (this.#pending || !this.#isStarted || !this.needCalculate()) return this.#pending
    this.#pending = this.#runSlices()
    return this.#pending
  }

  async #runSlices(): Promise<void> {
    try {
      do {
        await yieldToEventLoop()
        if (this.#isStarted) this.calculate()
      } while (this.#isStarted && this.needCalculate())
    } finally {
      this.#pending = undefined
    }
  }

  /** One slice. A step is never cut short, however long it takes. */
  calculate(): void {
    this.#dimensioner.updateCalculated()
    const handler = this.#handlers.find(one => one.hasTask())
    if (!handler) return
    const end = performance.now() + sliceTime
    const steps = handler.runTask()
    while (!steps.next().done && performance.now() <= end) {
      // Each step does its work by being asked for.
    }
  }
}
