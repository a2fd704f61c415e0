import { Deferred } from '#common/waiting/deferred.ts'
import { sleep } from '#common/waiting/sleep.ts'
import { noop } from '#office/model/values/functions.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { EnsureFlushOptions } from './flush-loop.ts'

/** The end of the next flush, the next drawn slice, or the next moment without a flush. */
export type TickMode = 'flush' | 'draw' | 'task'

interface TickMap {
  flush?: Deferred
  draw?: Deferred
  task?: Promise<void>
}

/**
 * Tells those who wait for a flush. A settled tick is forgotten at once: whoever asks from then on waits for
 * the next one.
 */
export class FlushTicks {
  readonly #view: EditorView
  /** the ticks that somebody waits for */
  readonly tickMap: TickMap = {}
  /** why no tick will come any more */
  #end: Error | undefined

  constructor(view: EditorView) {
    this.#view = view
  }

  /** The same promise for all who wait for the same thing. It fails when the flush does. */
  nextTick({ mode = 'flush' }: { readonly mode?: TickMode } = {}): Promise<void> {
    if (mode === 'task') return this.nextTaskTick()
    return mode === 'draw' ? this.nextDrawTick() : this.nextFlushTick()
  }

  nextFlushTick(): Promise<void> {
    return this.#share('flush', () => this.createFlushTick())
  }

  nextDrawTick(): Promise<void> {
    return this.#share('draw', () => this.createDrawTick())
  }

  nextTaskTick(): Promise<void> {
    const { tickMap } = this
    tickMap.task ??= this.createTaskTick().finally(() => {
      tickMap.task = undefined
    })
    return tickMap.task
  }

  #share(mode: 'flush' | 'draw', create: () => Deferred): Promise<void> {
    const pending = this.tickMap[mode]
    if (pending) return pending.promise
    const tick = create()
    // A failure is the business of those who wait, if anyone does.
    tick.promise.catch(noop)
    this.tickMap[mode] = tick
    if (this.#end) this.fail(this.#end)
    return tick.promise
  }

  createFlushTick(options?: EnsureFlushOptions): Deferred {
    this.#view.ensureFlush(options)
    return new Deferred()
  }

  /** A flush draws, so whoever waits for a drawn slice needs one, too. What ends the tick is another event. */
  createDrawTick(options?: EnsureFlushOptions): Deferred {
    return this.createFlushTick(options)
  }

  async createTaskTick(): Promise<void> {
    do {
      // A flush that failed is over too.
      if (!this.#view.isIdle()) await this.nextFlushTick().catch(noop)
      await sleep(0)
    } while (!this.#view.isIdle())
  }

  /**
   * `tick` is what `tickMap` had before listeners heard of the flush or slice. Where it had none, one that they have asked
   * for since stays open.
   */
  resolve(mode: 'flush' | 'draw', tick: Deferred | undefined): void {
    if (!tick) return
    this.tickMap[mode] = undefined
    tick.resolve()
  }

  fail(error: unknown): void {
    const { draw, flush } = this.tickMap
    this.tickMap.draw = undefined
    this.tickMap.flush = undefined
    draw?.reject(error)
    flush?.reject(error)
  }

  /** Who waits, now or later, is told so. */
  end(reason: Error): void {
    this.#end = reason
    this.fail(reason)
  }
}
