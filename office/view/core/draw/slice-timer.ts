import type { StopThreshold } from '#office/model/rendering/render-pass-options.ts'

/** ms, two frames, for a slice while somebody scrolls, and would notice late ones. Any other input ends a slice after that time, too. */
const scrollingTime = 32

/** ms, one frame, for a slice while nothing is shown yet: it should end soon after the view is full. */
const firstTime = 16

/** Not in every browser */
interface InputScheduling {
  readonly scheduling?: {
    isInputPending?(options: { readonly includeContinuous: boolean }): boolean
  }
}

function isInputPending(): boolean {
  const { scheduling } = navigator as InputScheduling
  return scheduling?.isInputPending?.({ includeContinuous: true }) === true
}

export interface SliceTimerOptions {
  /** ms up to which each slice may take twice as long as the one before: every frame costs time, too */
  readonly longest?: number | undefined
  readonly isScrolling?: () => boolean
  readonly isFirstView?: () => boolean
  readonly hasInput?: () => boolean
}

/**
 * Says when a slice has to end. Its time counts from the end of the slice before, so that it includes what the page
 * did in between. At least half of it is spent on drawing, though: on a slow phone one frame can take longer than a
 * slice, and a document would come one paragraph per frame.
 */
export class SliceTimer {
  readonly #milliseconds: number
  readonly #longest: number
  readonly #isScrolling: () => boolean
  readonly #isFirstView: () => boolean
  readonly #hasInput: () => boolean
  /** ms for the next slice, unless somebody scrolls */
  #time: number
  #start = 0
  #deadline = 0
  /** when the last block was done */
  #lastBlock = 0
  #lastEnd: number | undefined

  constructor(
    milliseconds: number,
    {
      longest = 0,
      isScrolling = () => false,
      isFirstView = () => false,
      hasInput = isInputPending,
    }: SliceTimerOptions = {},
  ) {
    this.#milliseconds = milliseconds
    this.#longest = Math.max(longest, milliseconds)
    this.#time = milliseconds
    this.#isScrolling = isScrolling
    this.#isFirstView = isFirstView
    this.#hasInput = hasInput
  }

  /** `start` is earlier than now where the slice began with other work than drawing blocks. */
  begin(start = performance.now()): void {
    if (this.#isFirstView()) this.#time = Math.min(firstTime, this.#milliseconds)
    else if (this.#isScrolling()) this.#time = Math.min(scrollingTime, this.#milliseconds)
    this.#deadline = Math.max((this.#lastEnd ?? start) + this.#time, start + this.#time / 2)
    this.#time = Math.min(2 * this.#time, this.#longest)
    this.#start = start
    this.#lastBlock = performance.now()
  }

  /** To be asked after each block. The next one is taken to need as long as this one did. */
  readonly isOver = (): boolean => {
    const now = performance.now()
    const blockTime = now - this.#lastBlock
    this.#lastBlock = now
    const isInTime = now + blockTime <= this.#deadline
    if (isInTime && (now < this.#start + scrollingTime || !this.#hasInput())) return false
    // Somebody does something, so the next slice is a short one again.
    if (isInTime) this.#time = this.#milliseconds
    this.#lastEnd = now
    return true
  }
}

/** Nothing for drawings that pause by something else than time. */
export function createSliceTimer(
  threshold: StopThreshold | null | undefined,
  options: SliceTimerOptions,
): SliceTimer | undefined {
  if (!threshold || typeof threshold === 'function' || threshold.preset !== 'time') return undefined
  return new SliceTimer(threshold.value ?? 0, { longest: threshold.longest, ...options })
}
