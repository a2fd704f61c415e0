import { isDisplayed } from '#office/model/dom/visibility.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { FlushScheduler } from '../core/flush/flush-scheduler.ts'
import { EditorPlugin, type PluginSubscriptions } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { HibernationController } from '../core/task-queue/hibernation-controller.ts'
import { HibernationTaskQueue } from '../core/task-queue/hibernation-task-queue.ts'
import type { DomPosPlugin, InlineOverlay, InlineOverlayOptions } from './dompos/dom-pos-plugin.ts'
import type { InlineRange } from './dompos/inline-ranges.ts'
import type { PageRange } from './page-range.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly line: LinePlugin
  }
}

declare module '../core/view/view-events.ts' {
  interface ViewListeners {
    /** lines got new overlays */
    lineDomUpdate: (lines: readonly Element[]) => void
    /** raised by editors: other pages came on the screen */
    pageViewChange: (view: PageRange, old: PageRange) => void
    slideViewChange: () => void
  }
}

export interface OverlayOptions extends InlineOverlayOptions {
  /** for queues that mind it, which that of this plugin doesn't */
  readonly priority?: number
  readonly signal?: AbortSignal
  /** gets the overlays of each line as they come; if it gives false, the view doesn't dispatch `lineDomUpdate` */
  readonly onProgress?: (overlays: readonly InlineOverlay[]) => unknown
}

export interface OverlayRequest extends InlineRange {
  /** the element's version when the request was made */
  readonly lineDomVersion: number
  readonly options: OverlayOptions
}

/** A line, several, or all that anyone asked about. */
export type LineData = Element | ReadonlySet<Element> | true

export interface LinePluginOptions {
  /** lines whose overlays are worked out in one flush; 5 when absent */
  readonly lineTaskConcurrency?: number
}

/** Works out where parts of the text are on the screen, for lines that show, and a few lines at a time. */
export class LinePlugin extends EditorPlugin<LinePluginOptions> {
  static override readonly pluginName: string = 'line'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  static override get pluginSubscriptions(): PluginSubscriptions {
    return { lineDomUpdate: new Subscription() }
  }

  readonly draw = this.pm.getPlugin('draw')!
  readonly queue = new HibernationTaskQueue({ mode: 'manual-sync' })
  /** each controls the requests for one line */
  readonly hibernationDomMap = new Map<Element, HibernationController>()
  readonly lineTaskConcurrency = Math.max(1, this.options.lineTaskConcurrency || 5)
  readonly scheduler = this.createScheduler()

  get domPos(): DomPosPlugin {
    return this.pm.getPlugin('dompos')!
  }

  createScheduler(): FlushScheduler {
    const merger = (added: LineData, pending?: LineData) => this.mergeChangedLines(added, pending)
    return this.pm.createFlushScheduler({
      actions: {
        handleLineDisplay: { merger, handler: data => this.handleLineDisplay(data as LineData) },
        handleLineUpdate: { merger, handler: data => this.handleLineUpdate(data as LineData) },
      },
    })
  }

  mergeChangedLines(added: LineData, pending?: LineData): ReadonlySet<Element> | true {
    if (added === true || pending === true) return true
    // What is pending grows in place: thousands of lines may join it one by one.
    const lines = pending instanceof Set ? pending : new Set<Element>(pending && toSet(pending))
    for (const line of toSet(added)) lines.add(line)
    return lines
  }

  ensureLineSet(data: LineData): ReadonlySet<Element> {
    return data === true ? new Set(this.hibernationDomMap.keys()) : toSet(data)
  }

  scheduleHandleLineDisplay(data: LineData): void {
    this.scheduler.schedule('handleLineDisplay', data)
  }

  scheduleHandleLineUpdate(data: LineData): void {
    this.scheduler.schedule('handleLineUpdate', data)
  }

  // Requests

  async requestDrawingInlineOverlays(
    node: Node,
    from: number,
    to: number,
    given: OverlayOptions = {},
  ): Promise<readonly InlineOverlay[]> {
    if (!this.draw.getDrawnDom(node)) return []
    const options = { startBias: 1, endBias: -1, ...given }
    const ranges = this.domPos.findInlineRanges(node, from, to, options) ?? []
    const overlays = await Promise.all(
      ranges.map(range => this.requestDrawingInlineOverlaysByRange(range, options)),
    )
    return overlays.flatMap(found => found ?? [])
  }

  /** Nothing when the line changes or goes before it is seen. */
  async requestDrawingInlineOverlaysByRange(
    range: InlineRange,
    options: OverlayOptions = {},
  ): Promise<readonly InlineOverlay[] | undefined> {
    const { lineDom } = range
    const request = this.#followLine(lineDom, options.signal)
    const result = this.queue.enqueue(
      async (arg: OverlayRequest) => this.computeInlineOverlays(arg),
      {
        arg: { ...range, lineDomVersion: new PmElement(lineDom).getVersion(), options },
        priority: options.priority,
        signal: request.signal,
      },
    )
    this.scheduleHandleLineDisplay(lineDom)
    // A failure says that the line is out of date, or that nobody wants it any more.
    const overlays = await result.catch(() => undefined)
    // Its listeners would stay with the caller's signal, which may outlast many requests.
    request.abort()
    const wantsUpdate = overlays?.length && options.onProgress
    if (wantsUpdate && (options.onProgress(overlays) ?? true)) {
      this.scheduleHandleLineUpdate(lineDom)
    }
    return overlays
  }

  /** A controller that sleeps, wakes and ends with the line's, and ends with the caller's signal. */
  #followLine(line: Element, signal?: AbortSignal): HibernationController {
    const request = new HibernationController()
    const lineSignal = this.ensureHibernationController(line).signal
    const options = { signal: request.signal }
    lineSignal.addEventListener('abort', () => request.abort(lineSignal.reason), options)
    lineSignal.addEventListener('wake', () => request.wake(), options)
    lineSignal.addEventListener('sleep', () => request.sleep(), options)
    signal?.addEventListener('abort', () => request.abort(signal.reason), options)
    if (signal?.aborted) request.abort(signal.reason)
    return request
  }

  ensureHibernationController(line: Element): HibernationController {
    const existing = this.hibernationDomMap.get(line)
    if (existing) return existing
    const controller = new HibernationController()
    controller.signal.addEventListener('abort', () => this.hibernationDomMap.delete(line))
    this.hibernationDomMap.set(line, controller)
    return controller
  }

  computeInlineOverlays(request: OverlayRequest): readonly InlineOverlay[] {
    const { lineDom, lineDomVersion, startOffset, endOffset, options } = request
    if (new PmElement(lineDom).getVersion() !== lineDomVersion) {
      throw new Error('Line dom is out-of-date.')
    }
    const overlays = this.domPos.computeInlineOverlays(lineDom, startOffset, endOffset, options)
    if (!overlays) throw new Error('No available inline overlays.')
    return overlays
  }

  // Flushes

  handleLineDisplay(data: LineData): void {
    const { displayed, rest } = this.findDisplayedLineInfo(data)
    for (const controller of displayed) controller.wake()
    this.queue.consume()
    // After this flush: the next one then takes them.
    if (rest.size > 0) queueMicrotask(() => this.scheduleHandleLineDisplay(rest))
  }

  /**
   * Takes as many displayed lines as one flush may have, and gives their controllers. `rest` are the lines that weren't
   * looked at. Lines that don't show go on waiting, and those that are gone end their requests.
   */
  findDisplayedLineInfo(data: LineData): {
    readonly displayed: readonly HibernationController[]
    readonly rest: ReadonlySet<Element>
  } {
    const rest = new Set(this.ensureLineSet(data))
    const displayed: HibernationController[] = []
    for (const line of rest) {
      if (displayed.length >= this.lineTaskConcurrency) break
      rest.delete(line)
      const controller = this.hibernationDomMap.get(line)
      if (!controller) continue
      if (!line.isConnected) {
        // Whoever waits for it would wait for ever.
        controller.abort('The line is gone.')
      } else if (isDisplayed(line)) {
        // Awake for good: a later request for the line gets a controller of its own.
        this.hibernationDomMap.delete(line)
        displayed.push(controller)
      }
    }
    return { displayed, rest }
  }

  handleLineUpdate(data: LineData): void {
    this.pm.dispatchEvent('lineDomUpdate', [...this.ensureLineSet(data)])
  }

  appendLineDecoration(line: Element, decoration: Element): void {
    line.append(decoration)
  }
}

function toSet(data: Element | ReadonlySet<Element>): ReadonlySet<Element> {
  return data instanceof Set ? data : new Set([data as Element])
}
