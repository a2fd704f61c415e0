import { EvaluationLateError, EvaluationTimeError } from './evaluation-errors.ts'

/** ms. What a frame shows is drawn with what is ready by then. */
const frameTime = 50

/** ms. A formula can't be interrupted and taken up again, so this is how long the page may stand still. */
export const longestTurn = 500

/** ms. People wait for the first one anyway, and would see the colours of rules come after it. */
const firstFrameTime = longestTurn

/** ms, a little less than the longest turn: some of it goes to what lies around the formula. */
const nearlyWholeTurn = 0.9 * longestTurn

/** ms that one formula may take where somebody waits for its value. */
const longestEvaluation = 1000

/** Steps between two looks at the clock, of which one costs as much as some dozen steps. */
const mostSteps = 1000

/** ms between two looks, from which on each of the next steps is looked at: they are slow. */
const slowSteps = 1

/** Something whose time is counted, such as the evaluation of a formula */
interface Timed {
  /** ms */
  time: number
}

/**
 * Made only once: in a hostile sheet every cell may be late, and the stack trace of an error costs more than most
 * formulas. Not made before it is needed: for an error that is made while a script loads, browsers parse the whole
 * script again.
 */
let tooLate: EvaluationLateError | undefined

/**
 * The time that the formulas of a workbook take. Without a turn nobody is late: whoever asks gets the
 * value.
 */
export class WorkClock {
  /** ms of the present turn. Only what formulas take counts, not what is done between them. */
  #left = Number.POSITIVE_INFINITY
  /** When the present turn is over, by `performance.now()`. */
  #end = Number.POSITIVE_INFINITY
  #isDrawing = false
  #hasDrawn = false
  /** ms that the rules of the present frame took, with all that they do around their formulas. */
  #ruleTime = 0
  /** When the clock was last looked at. 0 while it isn't known what the time since then went to. */
  #lastLook = 0
  /** Steps from one look to the next. They may take anything from nanoseconds to milliseconds. */
  #interval = 1
  #stepsLeft = 0

  /** A frame is drawn: what isn't ready in time is left to the background. */
  get isDrawing(): boolean {
    return this.#isDrawing
  }

  /** Formulas that aren't ready in time may go on later. */
  get hasTurn(): boolean {
    return this.#left !== Number.POSITIVE_INFINITY
  }

  /** All formulas and rules that are asked for meanwhile share the time of one frame. */
  drawFrame(draw: () => void): void {
    this.#isDrawing = true
    this.#ruleTime = 0
    try {
      this.runTurn(this.#hasDrawn ? frameTime : firstFrameTime, draw)
    } finally {
      this.#hasDrawn = true
      this.#isDrawing = false
    }
  }

  /** What a rule says of one cell. In a frame there is a time for that, too: thousands may lie over each other. */
  runRule<Result>(rule: () => Result): Result {
    if (!this.#isDrawing) return rule()
    if (this.#ruleTime > longestTurn) this.putOff()
    const start = performance.now()
    try {
      return rule()
    } finally {
      this.#ruleTime += performance.now() - start
    }
  }

  /** Has the formulas that are evaluated meanwhile end with an `EvaluationLateError` after so many ms. */
  runTurn<Result>(time: number, work: () => Result): Result {
    this.#left = time
    try {
      return work()
    } finally {
      this.#left = Number.POSITIVE_INFINITY
      this.#end = Number.POSITIVE_INFINITY
    }
  }

  /** A formula begins for which no other one waits. */
  start(): void {
    this.#interval = 1
    this.#stepsLeft = mostSteps
    this.#lastLook = 0
    if (!this.hasTurn) return
    this.#lastLook = performance.now()
    this.#end = this.#lastLook + this.#left
  }

  stop(): void {
    if (this.hasTurn) this.#left = this.#end - performance.now()
  }

  /** Looks again after 1, 2, 4 … steps: those that come may be slower than those before. */
  watch(): void {
    this.#interval = 1
    this.#stepsLeft = 0
  }

  /** Called before a formula begins: when the turn is over, that is put off. */
  check(): void {
    if (this.#left <= 0) this.putOff()
  }

  /** Leaves the formula under way, and all that wait for it, to the background. */
  putOff(): never {
    tooLate ??= new EvaluationLateError('The formula takes more time than there is now')
    throw tooLate
  }

  /** Cheap enough to be told of every element of an array. */
  pass(steps: number, timed: Timed): void {
    this.#stepsLeft -= steps
    if (this.#stepsLeft < 0) this.#look(timed)
  }

  #look(timed: Timed): void {
    const now = performance.now()
    const passed = this.#lastLook === 0 ? 0 : now - this.#lastLook
    this.#lastLook = now
    this.#interval = passed > slowSteps ? 1 : Math.min(2 * this.#interval, mostSteps)
    this.#stepsLeft = this.#interval

    // All of it counts for the formula that is under way: others that ended since were short.
    timed.time += passed
    const isLate = now > this.#end
    if (timed.time > (isLate ? nearlyWholeTurn : longestEvaluation)) {
      throw new EvaluationTimeError('The formula takes too long')
    }
    if (isLate) this.putOff()
  }
}
