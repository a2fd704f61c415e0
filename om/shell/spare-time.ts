/** Safari has no idle callbacks. */
const whenIdle = window.requestIdleCallback ?? setTimeout

/** While the page waits for its first file, it can get ready. What is begun then gives way at once when a file comes. */
export class SpareTime {
  readonly #end = new AbortController()

  /** Fulfilled when a file comes. */
  readonly over = new Promise<void>(resolve => {
    this.#end.signal.addEventListener('abort', () => resolve())
  })

  get isOver(): boolean {
    return this.#end.signal.aborted
  }

  end(): void {
    this.#end.abort()
  }

  /** Waits until the page has nothing else to do, and tells whether there is still no file. */
  async rest(): Promise<boolean> {
    await new Promise<unknown>(resolve => whenIdle(resolve))
    return !this.isOver
  }
}
