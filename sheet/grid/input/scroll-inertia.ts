/** px per ms, as the finger moves */
interface TouchSpeed {
  readonly x: number
  readonly y: number
}

/** px per ms below which nothing moves on */
const leastSpeed = 0.01
/**
 * px scrolled in the first 10 ms for each px per ms. That is three times as fast as the finger was, on purpose: sheets are
 * long, and the speed is gone after some 200 ms.
 */
const reach = 30
/** What is left of the speed after 10 ms. */
const decay = 0.8

/** Scrolls on when a finger leaves the sheet in motion. */
export class ScrollInertia {
  readonly #scroll: (dx: number, dy: number) => void
  /** Null where nothing moves. */
  #speed: TouchSpeed | null = null
  #frame: number | undefined

  constructor(scroll: (dx: number, dy: number) => void) {
    this.#scroll = scroll
  }

  /** Of the finger, at its latest move */
  setSpeed(x: number, y: number): void {
    this.#speed = { x, y }
  }

  /** The finger has left, `rest` ms after its last move. */
  start(rest: number): void {
    if (!this.#speed) return
    this.#speed = decaySpeed(this.#speed, rest)
    if (this.#speed) this.#continue(performance.now())
  }

  stop(): void {
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame)
    this.#frame = undefined
    this.#speed = null
  }

  #continue(since: number): void {
    this.#frame = requestAnimationFrame(now => {
      if (!this.#speed) return
      // The first frame may have begun before the finger left.
      const elapsed = Math.max(0, now - since)
      // How far the sheet goes while it slows down. Negative, as it scrolls up when the finger goes down.
      const distance = (-reach * (1 - decay ** (elapsed / 10))) / (1 - decay)
      this.#scroll(this.#speed.x * distance, this.#speed.y * distance)
      this.#speed = decaySpeed(this.#speed, elapsed)
      if (this.#speed) this.#continue(now)
    })
  }
}

function decaySpeed({ x, y }: TouchSpeed, ms: number): TouchSpeed | null {
  const rest = decay ** (ms / 10)
  const isMoving = Math.max(Math.abs(x), Math.abs(y)) * rest >= leastSpeed
  return isMoving ? { x: x * rest, y: y * rest } : null
}
