import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { ItemEngine } from '../depend/item-engine.ts'
import type { WorkClock } from '../evaluate/work-clock.ts'
import { FormulaDimensioner } from './formula-dimensioner.ts'
import { FormulaRecalculator } from './formula-recalculator.ts'
import { RenderCacheCalculator } from './render-cache-calculator.ts'
import { RuleRecalculator } from './rule-recalculator.ts'
import type { TaskHandlerBase } from './task-handler.ts'

/** ms. As much as a turn of the event loop may take without holding up input and drawing. */
const sliceTime = 4

/** ms between two notices while more results are to come: each of them has the sheet drawn anew. */
const noticeInterval = 100

/** How much longer than a drawing the work between two of them takes at least. */
const workPerDrawing = 3

/** Works out what nobody waits for, one short slice in each turn of the event loop. */
export class AsyncCalculator {
  readonly #engine: ItemEngine
  readonly #clock: WorkClock
  readonly #recalculator: FormulaRecalculator
  readonly #ruleRecalculator: RuleRecalculator
  readonly #dimensioner: FormulaDimensioner
  /** The first one that has work does it. */
  readonly #handlers: readonly TaskHandlerBase[]
  /** Sheets with results that nobody was told of yet */
  readonly #changedSheets = new Set<Sheet>()
  /** ms, by `performance.now()`. Until then nobody is told of results while more are to come. */
  #nextNotice = 0
  #isStarted = false
  #pending: Promise<void> | undefined

  constructor(workbook: Workbook, engine: ItemEngine, withRenderCalculator: boolean) {
    this.#engine = engine
    this.#clock = engine.context.clock
    const onResult = (sheet: Sheet) => this.#changedSheets.add(sheet)
    this.#recalculator = new FormulaRecalculator(this.#clock, onResult)
    this.#ruleRecalculator = new RuleRecalculator(this.#clock, onResult)
    this.#dimensioner = new FormulaDimensioner(workbook)
    this.#handlers = [
      this.#recalculator,
      this.#ruleRecalculator,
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

  getRuleRecalculator(): RuleRecalculator {
    return this.#ruleRecalculator
  }

  /**
   * Draws what is ready soon. Formulas and rules that aren't go on in the background, if that runs, and
   * the sheet then tells of their results.
   */
  drawFrame(draw: () => void): void {
    if (!this.#isStarted) {
      draw()
      return
    }
    this.#ruleRecalculator.startFrame()
    const start = performance.now()
    this.#clock.drawFrame(draw)
    const end = performance.now()
    this.#nextNotice = end + Math.max(noticeInterval, workPerDrawing * (end - start))
  }

  /** Fails with an `EvaluationLateError` where the rules of a frame have had their time. */
  runRule<Result>(rule: () => Result): Result {
    return this.#clock.runRule(rule)
  }

  /** As `drawFrame`, again and again until nothing is left to the background: paper shows no later results. */
  async drawFinal(draw: () => void, signal: AbortSignal): Promise<void> {
    for (;;) {
      this.drawFrame(draw)
      if (signal.aborted || !this.#isStarted || !this.needCalculate()) return
      await this.runTask()
    }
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
    return this.#engine.hasFunctions() && this.#handlers.some(handler => handler.hasTask())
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
    this.#tellResults()
  }

  #tellResults(): void {
    const now = performance.now()
    const isMoreToCome = this.#recalculator.hasTask() || this.#ruleRecalculator.hasTask()
    if (isMoreToCome && now < this.#nextNotice) return
    this.#nextNotice = now + noticeInterval
    for (const sheet of this.#changedSheets) sheet.notifySheetChanges(['results'])
    this.#changedSheets.clear()
  }
}
