/** One kind of work for the background. */
export abstract class TaskHandlerBase {
  readonly #listeners: (() => void)[] = []

  /** Calls whenever work has been added. */
  onAdd(listener: () => void): void {
    this.#listeners.push(listener)
  }

  fireAddEvent(): void {
    for (const listener of this.#listeners) listener()
  }

  abstract hasTask(): boolean

  /** A step is one unit of work. The steps may end after any of them, and begin anew later. */
  abstract runTask(): Iterator<unknown>
}
