import type { StopThreshold } from '#office/model/dom/render-pass-options.ts'

/**
 * Ends a slice when its time is up, counted from the end of the one before: what the page did in between
 * takes part of it. At least half is spent on drawing, though. On a slow phone one frame can take longer
 * than a slice, and a document would come one paragraph per frame.
 */
export class SliceTimer {
  readonly #milliseconds: number
  #start = 0
  #lastEnd: number | undefined

  constructor(milliseconds: number) {
    this.#milliseconds = milliseconds
  }

  begin(): void {
    this.#start = performance.now()
    this.#lastEnd ??= this.#start
  }

  readonly isOver = (): boolean => {
    const now = performance.now()
    const isDue = now - (this.#lastEnd ?? this.#start) >= this.#milliseconds
    if (!isDue || now - this.#start < this.#milliseconds / 2) return false
    this.#lastEnd = now
    return true
  }
}

/** Nothing for drawings that pause by something else than time. */
export function createSliceTimer(threshold?: StopThreshold | null): SliceTimer | undefined {
  if (!threshold || typeof threshold === 'function' || threshold.preset !== 'time') return undefined
  return new SliceTimer(threshold.value ?? 0)
}
