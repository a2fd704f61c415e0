/** An abort signal whose tasks may also sleep. Raises "wake" and "sleep". */
export interface HibernationSignal extends AbortSignal {
  readonly sleeping: boolean
}

/** Puts tasks to sleep and wakes them. Starts asleep. */
export class HibernationController {
  readonly #controller = new AbortController()
  #sleeping = true
  readonly signal: HibernationSignal

  constructor() {
    const isSleeping = () => this.#sleeping
    this.signal = Object.defineProperty(this.#controller.signal, 'sleeping', {
      get: isSleeping,
    }) as HibernationSignal
  }

  wake(): void {
    this.#turn(false)
  }

  sleep(): void {
    this.#turn(true)
  }

  #turn(sleeping: boolean): void {
    if (this.signal.aborted || this.#sleeping === sleeping) return
    this.#sleeping = sleeping
    this.signal.dispatchEvent(new Event(sleeping ? 'sleep' : 'wake'))
  }

  abort(reason?: unknown): void {
    this.#controller.abort(reason)
  }
}
