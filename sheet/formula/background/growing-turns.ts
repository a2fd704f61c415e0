import { longestTurn, type WorkClock } from '../evaluate/work-clock.ts'

/** ms. Most screens show a picture every 16: no more than one comes late for it. */
export const shortTurn = 15
/** Whatever isn't done by then never will be. */
const mostTurns = 100

/**
 * Tries again what wasn't done in time, each time with twice as much of it, up to the longest turn: formulas always
 * begin anew.
 */
export class GrowingTurns<Key> {
  readonly #clock: WorkClock
  readonly #counts = new Map<Key, number>()

  constructor(clock: WorkClock) {
    this.#clock = clock
  }

  run(key: Key, work: () => void): void {
    const count = this.#counts.get(key) ?? 0
    this.#counts.set(key, count + 1)
    this.#clock.runTurn(Math.min(shortTurn * 2 ** count, longestTurn), work)
  }

  isHopeless(key: Key): boolean {
    return (this.#counts.get(key) ?? 0) >= mostTurns
  }

  forget(key: Key): void {
    this.#counts.delete(key)
  }
}
