/** Calls a function after a delay. At most one call is pending; a new one takes its place. */
export class DelayTimer<Args extends unknown[] = unknown[]> {
  fn: ((...args: Args) => void) | undefined
  args: Args | undefined
  timer: ReturnType<typeof setTimeout> | undefined
  /** ms of the page's monotonic clock; set while a call is pending */
  dueTime: number | undefined

  constructor(fn?: (...args: Args) => void, args?: Args) {
    this.fn = fn
    this.args = args
  }

  isDelaying(): boolean {
    return this.timer !== undefined
  }

  getRemainingTime(): number {
    return Math.max(0, Math.round((this.dueTime ?? 0) - performance.now()))
  }

  /** False when there was nothing to cancel. */
  cancel(): boolean {
    if (this.timer === undefined) return false
    clearTimeout(this.timer)
    this.timer = undefined
    this.dueTime = undefined
    return true
  }

  /** Makes the pending call now. Bound, so that it can be handed over as a callback. */
  readonly flush = (): void => {
    if (!this.cancel()) return
    const { fn, args } = this
    fn?.(...((args ?? []) as Args))
  }

  delay(ms: number, fn?: (...args: Args) => void, args?: Args): void {
    this.cancel()
    if (fn) this.fn = fn
    if (args) this.args = args
    this.timer = setTimeout(this.flush, ms)
    this.dueTime = performance.now() + ms
  }

  /** `delay`, unless a call is pending already. */
  maybeDelay(ms: number, fn?: (...args: Args) => void, args?: Args): void {
    if (!this.isDelaying()) this.delay(ms, fn, args)
  }
}
