import type { StopThreshold } from '#office/model/rendering/render-pass-options.ts'

/** ms, while somebody scrolls and would see that frames come late */
const scrollingTime = 32

/**
 * Ends a slice before its time is up, counted from the end of the one before: what the page did in between
 * takes part of it. At least half is spent on drawing, though. On a slow phone one frame can take longer
 * than a slice, and a document would come one paragraph per frame.
 */
export class SliceTimer {
  readonly #milliseconds: number
  readonly #isScrolling: () => boolean
  #deadline = 0
  /** when the last block was done */
  #lastBlock = 0
  #lastEnd: number | undefined

  constructor(milliseconds: number, isScrolling = () => false) {
    this.#milliseconds = milliseconds
    this.#isScrolling = isScrolling
  }

  /** A slice may have begun with something else than blocks. */
  begin(start = performance.now()): void {
    const time = this.#isScrolling()
      ? Math.min(scrollingTime, this.#milliseconds)
      : this.#milliseconds
    this.#deadline = Math.max((this.#lastEnd ?? start) + time, start + time / 2)
    this.#lastBlock = performance.now()
  }

  /** To be asked after each block. The next one is taken to need as long as this one did. */
  readonly isOver = (): boolean => {
    const now = performance.now()
    const blockTime = now - this.#lastBlock
    this.#lastBlock = now
    if (now + blockTime <= this.#deadline) return false
    this.#lastEnd = now
    return true
  }
}

/** Nothing for drawings that pause by something else than time. */
export function createSliceTimer(
  threshold: StopThreshold | null | undefined,
  isScrolling: () => boolean,
): SliceTimer | undefined {
  if (!threshold || typeof threshold === 'function' || threshold.preset !== 'time') return undefined
  return new SliceTimer(threshold.value ?? 0, isScrolling)
}
