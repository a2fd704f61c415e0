/** Zoom steps, each of one percent, per px of wheel turn. */
const speed = 0.5
/** px of one event that count */
const deltaLimit = 20
/** ms of rest after which what is left of a turn is forgotten */
const restTime = 3000
/** Percent. Below it the same turn zooms half as far, or small pictures would vanish at once. */
const slowLevel = 80

/** Sums up the small turns of a touchpad to whole zoom steps. */
export class WheelZoomAccumulator {
  #travel = 0
  #lastTime = 0

  /** Gives the steps that are due: positive ones zoom out. `level` is in percent. */
  add(delta: number, level: number): number {
    const time = performance.now()
    if (time - this.#lastTime >= restTime) this.#travel = 0
    this.#lastTime = time
    this.#travel += Math.min(Math.max(delta || 0, -deltaLimit), deltaLimit)
    const rate = level < slowLevel ? speed / 2 : speed
    const steps = Math.round(this.#travel * rate)
    this.#travel -= steps / rate
    return steps
  }
}
