import { waitForPaint } from '#common/waiting/event-loop.ts'
import { sleep } from '#common/waiting/sleep.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { DrawProgress, RedrawnNodes } from '../view/view-events.ts'
import { dirtyNode } from './dirty-nodes.ts'
import type { FlushTicks } from './flush-ticks.ts'
import type { ViewOperation } from './view-operation.ts'

/** What a flush is doing, in this order. The phase stays `drawing` while the next slice waits for its frame. */
export const FlushPhase = { none: 0, announcing: 1, drawing: 2, focusing: 3, reporting: 4 } as const
export type FlushPhase = (typeof FlushPhase)[keyof typeof FlushPhase]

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

/** ms that drawing the first view may take */
const longestStart = 80
/** ms that drawing waits for pictures in view */
const longestLoading = 100

/**
 * Brings the page up to date with the view, by the pending operation (`PendingChanges`). Flushes run one per frame; a long
 * drawing takes several frames.
 */
export class FlushLoop {
  readonly #view: EditorView
  readonly #ticks: FlushTicks
  flushGenerator: Generator<void, void> | undefined
  /** a flush call is on the stack */
  flushRunning = false
  flushingPhase: FlushPhase = FlushPhase.none
  /** Nobody has seen anything yet: slices end as soon as there may be enough. */
  isFirstView = false
  /** the current flush call draws everything that is left, not just one slice */
  #isDrawingAtOnce = false
  #isEnded = false

  constructor(view: EditorView, ticks: FlushTicks) {
    this.#view = view
    this.#ticks = ticks
  }

  /** Nothing is drawn until a flush is asked for again; what happens meanwhile is collected. */
  pauseFlush(): void {
    this.#view.ensureOperation()
    this.#view.cancelFlush()
  }

  resumeFlush(): void {
    this.#view.ensureOperation()
    this.#view.requestFlush()
  }

  ensureFlush({ skipCurrentFlush, wakeUp }: EnsureFlushOptions = {}): void {
    if (!skipCurrentFlush && this.isFlushing(FlushPhase.reporting, -1)) return
    if (wakeUp) this.resumeFlush()
    else this.#view.ensureOperation()
  }

  /**
   * Whether a flush is under way. With a phase: whether it is in that phase, or past it (comparison above 0), or before
   * it (below 0).
   */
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

  /** For whoever changes the view. Apps are promised an error without a message. */
  assertIdle(): void {
    if (!this.isIdle()) throw new Error('')
  }

  /** A whole flush at once; a drawing in slices that is under way is finished. */
  flush(): void {
    this.#runFlush(true)
  }

  /** One step: one slice of a drawing in slices, else a whole flush. */
  flushProgressive(): void {
    this.#runFlush(false)
  }

  /**
   * Draws at once what is in view, as far as there is time for it, and has the browser show it with its pictures:
   * further slices would hold up those frames.
   */
  flushView(isFull: () => boolean): void {
    const end = performance.now() + longestStart
    this.isFirstView = true
    try {
      do this.flushProgressive()
      while (this.flushGenerator && !isFull() && performance.now() < end)
    } finally {
      this.isFirstView = false
    }
    if (this.flushGenerator) void this.#goOnAfterPaint(isFull())
  }

  async #goOnAfterPaint(isFull: boolean): Promise<void> {
    this.#view.cancelFlush()
    await waitForPaint()
    // Slides ask for their pictures only once they have been painted.
    const drawn = this.#view.getPlugin('image_loader')?.untilLoaded()
    const next = isFull ? null : this.#view.getPlugin('image')?.loadAhead()
    if (drawn || next) await Promise.race([Promise.all([drawn, next]), sleep(longestLoading)])
    if (drawn) await waitForPaint()
    if (this.flushGenerator) this.#view.requestFlush()
  }

  #runFlush(atOnce: boolean): void {
    if (this.flushRunning || this.#isEnded) return
    this.flushRunning = true
    this.#isDrawingAtOnce = atOnce
    this.#view.cancelFlush()
    try {
      while (!this.ensureFlushGenerator().next().done && atOnce && !this.#isEnded);
    } catch (error) {
      this.#abandonFlush(error)
      throw error
    } finally {
      this.flushRunning = false
      if (this.flushGenerator || this.#view.operation) this.#view.requestFlush()
    }
  }

  /** Whoever waits hears of the failure, and the next flush starts afresh. */
  #abandonFlush(error: unknown): void {
    // Nobody knows how far the drawing came, and the operation that asked for it is gone.
    const { doc, dirtyNodes } = this.#view
    if (this.isFlushing(FlushPhase.focusing, -1)) dirtyNodes.set(doc, dirtyNode)
    this.flushGenerator = undefined
    this.flushingPhase = FlushPhase.none
    this.#ticks.fail(error)
  }

  ensureFlushGenerator(): Generator<void, void> {
    this.flushGenerator ??= this.createFlushGenerator()
    return this.flushGenerator
  }

  *createFlushGenerator(): Generator<void, void> {
    const operation = this.#view.endOperation()
    if (operation) yield* this.#flushOperation(operation)
    this.flushGenerator = undefined
  }

  /** Any of the listeners may destroy the view. */
  *#flushOperation(operation: ViewOperation): Generator<void, void> {
    this.flushingPhase = FlushPhase.announcing
    this.#view.dispatchEvent('flushing')
    if (this.#isEnded) return

    this.flushingPhase = FlushPhase.drawing
    const redrawn = yield* this.#drawOperation(operation)
    if (this.#isEnded) return

    this.flushingPhase = FlushPhase.focusing
    const { selectionChanged } = operation
    if (operation.focus || (selectionChanged && this.#view.hasFocus())) this.#view.doFocus()
    if (operation.updateStatus || selectionChanged) this.#view.status?.update(redrawn)

    this.flushingPhase = FlushPhase.reporting
    // Taken before the event: a tick that a listener asks for is that of the next flush.
    const { draw, flush } = this.#ticks.tickMap
    this.#view.dispatchEvent('flush')
    if (this.#isEnded) return
    if (selectionChanged) this.#reportSelection(operation.multiSelection)
    this.#ticks.resolve('draw', draw)
    this.#ticks.resolve('flush', flush)

    this.#view.dispatchEvent('afterFlush')
    if (this.#isEnded) return
    const { scrollIntoView } = operation
    const target = scrollIntoView === true ? this.#view.currentSelection : scrollIntoView
    if (target !== false && target !== null) this.#view.doScroll(target, operation.scrollOptions)
    this.flushingPhase = FlushPhase.none
  }

  /** Gives what was drawn anew; undefined when the page was up to date. */
  *#drawOperation(operation: ViewOperation): Generator<void, RedrawnNodes | undefined> {
    const { doc } = operation
    if (!this.#view.changes.needsDrawing(doc)) return undefined
    const redrawn: RedrawnNodes = new Map()
    this.#view.dispatchEvent('startDraw', this.#view.doc, doc)
    if (!operation.progressiveFlush) this.#isDrawingAtOnce = true
    for (const _slice of this.draw(doc, redrawn)) {
      if (this.#isEnded) return undefined
      if (!this.#isDrawingAtOnce) yield
    }
    if (!this.#isEnded) this.#view.dispatchEvent('draw', this.#view.doc, doc, redrawn)
    return redrawn
  }

  #reportSelection(old: MultiSelection | null): void {
    const selection = this.#view.currentSelection
    const isSame = selection && old ? selection.eqChangedLoose(old) : selection === old
    if (!isSame) this.#view.dispatchEvent('flushSelectionLoose', selection, old)
    this.#view.dispatchEvent('flushSelection', selection, old)
  }

  /** Draws by the plugin "draw", one slice per step. */
  *draw(oldDoc: RootNode, redrawn: RedrawnNodes): Generator<void, void> {
    const showSteps = this.#view.pending.hideSteps()
    try {
      yield* this.#drawSlices(oldDoc, redrawn)
    } finally {
      showSteps()
    }
  }

  *#drawSlices(oldDoc: RootNode, redrawn: RedrawnNodes): Generator<void, void> {
    const plugin = this.#view.getPlugin('draw')
    if (!plugin) return
    const dirty = this.#view.changes.takeDirtyNodes()
    const isDrawnAtOnce = this.#isDrawingAtOnce
    const slices = plugin.draw(this.#view.doc, oldDoc, { dirty, redrawn, isDrawnAtOnce })
    let first = true
    while (!slices.next().done) {
      if (!this.#isDrawingAtOnce) {
        yield* this.#finishSlice(oldDoc, { first, last: false })
        first = false
      }
      yield
    }
    yield* this.#finishSlice(oldDoc, { first, last: true })
  }

  /** What was drawn goes on its pages, which may take several steps. */
  *#finishSlice(oldDoc: RootNode, progress: DrawProgress): Generator<void, void> {
    const { draw } = this.#ticks.tickMap
    const canPause = () => !this.#isDrawingAtOnce
    yield* this.#view.getPlugin('paginator')?.fillPages(progress, canPause) ?? []
    this.#view.dispatchEvent('drawProgressive', this.#view.doc, oldDoc, progress)
    this.#ticks.resolve('draw', draw)
  }

  /** Drops a drawing that is under way. From now on nothing is drawn, and who waits is told so. */
  end(): void {
    this.#isEnded = true
    this.#view.flushRequest.end()
    // A generator can't be ended while it runs. It ends by itself where it next looks at `#isEnded`.
    if (!this.flushRunning) this.flushGenerator?.return()
    this.flushGenerator = undefined
    this.flushingPhase = FlushPhase.none
    this.#ticks.end(new Error('The view was destroyed.'))
  }
}
