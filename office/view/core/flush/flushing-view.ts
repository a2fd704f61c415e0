import { Deferred } from '#common/deferred.ts'
import { sleep } from '#common/sleep.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { RENDER_NONE } from '#office/model/state/ranks.ts'
import { noop } from '#office/model/values/functions.ts'
import { EventView } from '../view/event-view.ts'
import type { RedrawnNodes } from '../view/view-events.ts'
import { DIRTY_NODE, type DirtyNodes, markNode, markRange } from './dirty-nodes.ts'
import { FlushScheduler, type FlushSchedulerConfig } from './flush-scheduler.ts'
import { createScheduleTimer, type ScheduleTimer } from './schedule-timer.ts'
import type { ViewHelper } from './view-helper.ts'
import { ViewOperation } from './view-operation.ts'
import { Watcher, type WatcherOptions } from './watcher.ts'

/** What a flush is doing, in this order. It goes on drawing while the next slice waits for its frame. */
export const FlushPhase = { none: 0, announcing: 1, drawing: 2, focusing: 3, reporting: 4 } as const
export type FlushPhase = (typeof FlushPhase)[keyof typeof FlushPhase]

/** The end of the next flush, the next drawn slice, or the next moment without a flush. */
export type TickMode = 'flush' | 'draw' | 'task'

interface TickMap {
  flush?: Deferred
  draw?: Deferred
  task?: Promise<void>
}

/** Shows the state of an editor, as a toolbar does. */
export interface StatusComponent {
  /** nothing was drawn when the map is absent */
  update(redrawn: RedrawnNodes | undefined): void
}

export interface EnsureFlushOptions {
  /** asks for another flush even when the current one will still reach its end */
  readonly skipCurrentFlush?: boolean
  /** ends a pause */
  readonly wakeUp?: boolean
}

/**
 * Changes of a view are never drawn at once. They join one pending operation, which says what the next
 * flush has to do. Flushes run one per frame; a long drawing takes several frames.
 */
export abstract class FlushingView extends EventView {
  abstract readonly root: Document

  operation: ViewOperation | undefined
  scheduleTimer!: ScheduleTimer
  /** of the frame or timer that will run the next step */
  flushScheduled: number | undefined
  flushGenerator: Generator<void, void> | undefined
  /** a flush call is on the stack */
  flushRunning = false
  flushingPhase: FlushPhase = FlushPhase.none
  readonly tickMap: TickMap = {}
  dirtyNodes: DirtyNodes = new Map()
  readonly helpers = new Set<ViewHelper>()
  status: StatusComponent | undefined
  /** the current flush call draws everything that is left, not just one slice */
  #isDrawingAtOnce = false
  #isEnded = false

  protected abstract doFocus(): void
  protected abstract hasFocus(): boolean
  protected abstract doScroll(target: number | MultiSelection, options?: object): void

  // Operations

  getOperation(): ViewOperation | undefined {
    return this.operation
  }

  hasOperation(): boolean {
    return this.operation !== undefined
  }

  ensureOperation(): ViewOperation {
    return this.operation ?? this.startOperation()
  }

  startOperation(): ViewOperation {
    // Not of the view itself, which gives no selection away while it has none.
    const state = new EditorStateBase(this.doc, this.commentStore, this.currentSelection)
    const operation = new ViewOperation(state)
    this.operation = operation
    this.requestFlush()
    return operation
  }

  endOperation(): ViewOperation | undefined {
    const { operation } = this
    this.operation = undefined
    return operation
  }

  /** What is drawn is the current document, as far as its root goes. */
  isViewSync(): boolean {
    return !this.operation || this.operation.doc === this.doc
  }

  // Asking for flushes

  requestFlush(): void {
    if (this.#isEnded) return
    this.flushScheduled ??= this.scheduleTimer.request(() => this.flushProgressive())
  }

  cancelFlush(): void {
    if (this.flushScheduled === undefined) return
    this.scheduleTimer.cancel(this.flushScheduled)
    this.flushScheduled = undefined
  }

  /** Nothing is drawn until a flush is asked for again; what happens meanwhile is collected. */
  pauseFlush(): void {
    this.ensureOperation()
    this.cancelFlush()
  }

  resumeFlush(): void {
    this.ensureOperation()
    this.requestFlush()
  }

  ensureFlush({ skipCurrentFlush, wakeUp }: EnsureFlushOptions = {}): void {
    if (!skipCurrentFlush && this.isFlushing(FlushPhase.reporting, -1)) return
    if (wakeUp) this.resumeFlush()
    else this.ensureOperation()
  }

  /** Whether a flush is under way; with a phase, in that one, or by the sign past it or before it. */
  isFlushing(phase?: FlushPhase, comparison = 0): boolean {
    const current = this.flushingPhase
    if (current === FlushPhase.none) return false
    if (phase === undefined) return true
    if (comparison === 0) return current === phase
    return comparison > 0 ? current > phase : current < phase
  }

  isIdle(): boolean {
    return !this.isFlushing()
  }

  assertIdle(): void {
    if (!this.isIdle()) throw new Error('')
  }

  /** Moves to the timer that suits the visibility of the page. */
  readonly updateScheduleTimer = (): void => {
    const isScheduled = this.flushScheduled !== undefined
    this.cancelFlush()
    this.scheduleTimer = createScheduleTimer(this.root)
    if (isScheduled) this.requestFlush()
  }

  // Flushing

  /** A whole flush at once; a drawing in slices that is under way is finished. */
  flush(): void {
    this.#runFlush(true)
  }

  /** One step: one slice of a drawing in slices, else a whole flush. */
  flushProgressive(): void {
    this.#runFlush(false)
  }

  #runFlush(atOnce: boolean): void {
    if (this.flushRunning || this.#isEnded) return
    this.flushRunning = true
    this.#isDrawingAtOnce = atOnce
    this.cancelFlush()
    try {
      while (!this.ensureFlushGenerator().next().done && atOnce && !this.#isEnded);
    } catch (error) {
      this.#abandonFlush(error)
      throw error
    } finally {
      this.flushRunning = false
      if (this.flushGenerator || this.operation) this.requestFlush()
    }
  }

  /** Whoever waits hears of the failure, and the next flush starts afresh. */
  #abandonFlush(error: unknown): void {
    // Nobody knows how far the drawing came, and the operation that asked for it is gone.
    if (this.isFlushing(FlushPhase.focusing, -1)) this.dirtyNodes.set(this.doc, DIRTY_NODE)
    this.flushGenerator = undefined
    this.flushingPhase = FlushPhase.none
    this.#failTicks(error)
  }

  ensureFlushGenerator(): Generator<void, void> {
    this.flushGenerator ??= this.createFlushGenerator()
    return this.flushGenerator
  }

  *createFlushGenerator(): Generator<void, void> {
    const operation = this.endOperation()
    if (operation) yield* this.#flushOperation(operation)
    this.flushGenerator = undefined
  }

  *#flushOperation(operation: ViewOperation): Generator<void, void> {
    this.flushingPhase = FlushPhase.announcing
    this.dispatchEvent('flushing')
    if (this.#isEnded) return

    this.flushingPhase = FlushPhase.drawing
    const redrawn = this.#needsDrawing(operation) ? new Map<Node, number>() : undefined
    if (redrawn) {
      this.dispatchEvent('startDraw', this.doc, operation.doc)
      if (!operation.progressiveFlush) this.#isDrawingAtOnce = true
      for (const _slice of this.draw(operation.doc, redrawn)) {
        if (this.#isEnded) return
        if (!this.#isDrawingAtOnce) yield
      }
      if (this.#isEnded) return
      this.dispatchEvent('draw', this.doc, operation.doc, redrawn)
    }

    this.flushingPhase = FlushPhase.focusing
    const { selectionChanged } = operation
    if (operation.focus || (selectionChanged && this.hasFocus())) this.doFocus()
    if (operation.updateStatus || selectionChanged) this.status?.update(redrawn)

    this.flushingPhase = FlushPhase.reporting
    // A tick that is asked for only now is that of the next flush.
    const { draw, flush } = this.tickMap
    this.dispatchEvent('flush')
    if (selectionChanged) this.#reportSelection(operation.multiSelection)
    this.#resolveTick('draw', draw)
    this.#resolveTick('flush', flush)

    this.dispatchEvent('afterFlush')
    const { scrollIntoView } = operation
    const target = scrollIntoView === true ? this.currentSelection : scrollIntoView
    if (target !== false && target !== null) this.doScroll(target, operation.scrollOptions)
    this.flushingPhase = FlushPhase.none
  }

  #needsDrawing({ doc }: ViewOperation): boolean {
    return doc !== this.doc || this.dirtyNodes.size > 0 || this.doc.getRenderRank() !== RENDER_NONE
  }

  #reportSelection(old: MultiSelection | null): void {
    const selection = this.currentSelection
    const isSame = selection && old ? selection.eqChangedLoose(old) : selection === old
    if (!isSame) this.dispatchEvent('flushSelectionLoose', selection, old)
    this.dispatchEvent('flushSelection', selection, old)
  }

  /** Draws by the plugin "draw", one slice per step. */
  *draw(oldDoc: RootNode, redrawn: RedrawnNodes): Generator<void, void> {
    const plugin = this.getPlugin('draw')
    if (!plugin) return
    const dirty = this.dirtyNodes
    this.dirtyNodes = new Map()
    const slices = plugin.draw(this.doc, oldDoc, { dirty, redrawn })
    let first = true
    while (!slices.next().done) {
      if (!this.#isDrawingAtOnce) {
        this.#reportProgress(oldDoc, first, false)
        first = false
      }
      yield
    }
    this.#reportProgress(oldDoc, first, true)
  }

  #reportProgress(oldDoc: RootNode, first: boolean, last: boolean): void {
    const { draw } = this.tickMap
    this.dispatchEvent('drawProgressive', this.doc, oldDoc, { first, last })
    this.#resolveTick('draw', draw)
  }

  // Ticks

  /** The same promise for all who wait for the same thing. It fails when the flush does. */
  nextTick({ mode = 'flush' }: { readonly mode?: TickMode } = {}): Promise<void> {
    if (mode === 'task') return this.nextTaskTick()
    return mode === 'draw' ? this.nextDrawTick() : this.nextFlushTick()
  }

  nextFlushTick(): Promise<void> {
    return this.#shareTick('flush', () => this.createFlushTick())
  }

  nextDrawTick(): Promise<void> {
    return this.#shareTick('draw', () => this.createDrawTick())
  }

  nextTaskTick(): Promise<void> {
    const { tickMap } = this
    tickMap.task ??= this.createTaskTick().finally(() => {
      tickMap.task = undefined
    })
    return tickMap.task
  }

  #shareTick(mode: 'flush' | 'draw', create: () => Deferred): Promise<void> {
    const pending = this.tickMap[mode]
    if (pending) return pending.promise
    const tick = create()
    // A failure is the business of those who wait, if anyone does.
    tick.promise.catch(noop)
    this.tickMap[mode] = tick
    if (this.#isEnded) this.#failTicks(destroyedError())
    return tick.promise
  }

  // Settled ticks are forgotten at once: whoever asks from then on waits for the next one.

  #resolveTick(mode: 'flush' | 'draw', tick: Deferred | undefined): void {
    if (!tick) return
    this.tickMap[mode] = undefined
    tick.resolve()
  }

  #failTicks(error: unknown): void {
    const { draw, flush } = this.tickMap
    this.tickMap.draw = undefined
    this.tickMap.flush = undefined
    draw?.reject(error)
    flush?.reject(error)
  }

  createFlushTick(options?: EnsureFlushOptions): Deferred {
    this.ensureFlush(options)
    return new Deferred()
  }

  createDrawTick(options?: EnsureFlushOptions): Deferred {
    return this.createFlushTick(options)
  }

  async createTaskTick(): Promise<void> {
    do {
      // A flush that failed is over too.
      if (!this.isIdle()) await this.nextFlushTick().catch(noop)
      await sleep(0)
    } while (!this.isIdle())
  }

  // What has to be drawn although the document didn't change there

  markRangeDirty(from: number, to: number): void {
    this.ensureOperation()
    markRange(this.dirtyNodes, this.doc.resolve(from), this.doc.resolve(to))
  }

  markNodeDirty(pos: number): void {
    if (!markNode(this.dirtyNodes, this.doc.resolve(pos))) {
      throw new RangeError('given position is not a node.')
    }
    this.ensureOperation()
  }

  markAllDirty(): void {
    this.ensureOperation()
    this.dirtyNodes.set(this.doc, DIRTY_NODE)
  }

  // Helpers

  addHelper<Helper extends ViewHelper>(helper: Helper): Helper {
    this.helpers.add(helper)
    return helper
  }

  destroyHelper(helper: ViewHelper): void {
    helper.destroy()
    this.helpers.delete(helper)
  }

  destroyHelpers(): void {
    for (const helper of [...this.helpers]) helper.destroy()
    this.helpers.clear()
  }

  createFlushScheduler(config: FlushSchedulerConfig): FlushScheduler {
    return this.addHelper(new FlushScheduler(this, config))
  }

  createWatcher<Value>(
    value: Value,
    callback: (value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): Watcher<Value> {
    return this.addHelper(new Watcher(this, value, callback, options))
  }

  /** Drops a drawing that is under way. From now on nothing is drawn, and who waits is told so. */
  protected endFlushing(): void {
    this.#isEnded = true
    // A sequence that is running ends by itself.
    if (!this.flushRunning) this.flushGenerator?.return()
    this.flushGenerator = undefined
    this.flushingPhase = FlushPhase.none
    this.#failTicks(destroyedError())
  }
}

function destroyedError(): Error {
  return new Error('The view was destroyed.')
}
