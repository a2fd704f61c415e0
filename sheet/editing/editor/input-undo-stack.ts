/** What an input held, the oldest first. One of the states is the current one. */
export class InputUndoStack<State> {
  readonly #limit: number
  #states: readonly State[] = []
  #index = -1

  constructor(limit: number) {
    this.#limit = limit
  }

  /** Drops the states that were undone. */
  add(state: State): void {
    this.#states = [...this.#states.slice(0, this.#index + 1), state].slice(-this.#limit)
    this.#index = this.#states.length - 1
  }

  /** Goes one state back, and gives it. Undefined, and no step, where there is none. */
  undo(): State | undefined {
    return this.#go(-1)
  }

  redo(): State | undefined {
    return this.#go(1)
  }

  clear(): void {
    this.#states = []
    this.#index = -1
  }

  #go(step: 1 | -1): State | undefined {
    const state = this.#states[this.#index + step]
    if (state !== undefined) this.#index += step
    return state
  }
}
