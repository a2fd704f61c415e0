/*
 * Moves one class, that of the active drawing, from element to element. A changed selection asks
 * for it through the flush scheduler, while a press on the text box of a copy asks directly; both
 * end in `updateActiveFloating`. This finds the drawn element of the node, places it and only then
 * hands it the class. `#element` remembers which one has the class, so that the next change can
 * take it away.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { FlushScheduler } from '#office/view/core/flush/flush-scheduler.ts'
import { activeFloatingClass, floatingClass } from './clone-drawing.ts'
import type { FloatingPlugin } from './floating-plugin.ts'

declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    /** raised by the editor's input */
    beforeMouseDown: (event: MouseEvent & { readonly enabled?: boolean }) => unknown
  }
}

interface Status {
  readonly basicSelection?: MultiSelection | null
}

/** For editors: shows the selected floating drawing itself over its copy, so that it can be changed. */
export class ActiveDrawing {
  readonly #floating: FloatingPlugin
  readonly #scheduler: FlushScheduler
  #element: HTMLElement | undefined

  constructor(floating: FloatingPlugin) {
    this.#floating = floating
    const view = floating.pm
    this.#scheduler = view.createFlushScheduler({
      actions: {
        updateActiveFloating: { handler: data => this.updateActiveFloating(data as Node | false) },
      },
    })
    // Either plugin may be missing from a view, and then its event is simply not listened to.
    if (view.getPlugin('status'))
      floating.bindEvent(view, 'statusChange', this.onStatusChange, this)
    if (view.getPlugin('input:editor')) {
      floating.bindEvent(view, 'beforeMouseDown', this.onBeforeMouseDown, this)
    }
  }

  onStatusChange({ basicSelection }: Status): void {
    // Whatever isn't a BreakGraph gives false, which takes the class from the former drawing at
    // the next flush.
    this.schedule((basicSelection?.is('BreakGraph') && basicSelection.$from().self) || false)
  }

  /** Shows the drawing at once, not with the next flush: it has to receive this press itself. */
  onBeforeMouseDown({ enabled, defaultPrevented, target }: MouseEvent & { enabled?: boolean }) {
    // Only an explicit false stops here: an event without `enabled` counts as allowed.
    if (enabled === false || defaultPrevented) return
    const textBox = (target as Element | null)?.closest('.orli-o-doc-pm-text-box')
    const copy = textBox?.closest(`.orli-o-doc-graph-container > .${floatingClass}`)
    // `cloneDrawing` copies this attribute from the original, so the id leads from the copy back
    // to the node.
    const id = copy?.getAttribute('orligraph')
    if (!id) return
    this.#floating.forEachFloatingNode(drawing => {
      if (drawing.getAttrValue('id') === id) this.updateActiveFloating(drawing)
    })
  }

  schedule(drawing: Node | false): void {
    this.#scheduler.schedule('updateActiveFloating', drawing)
  }

  updateActiveFloating(drawing: Node | false): void {
    const element = drawing ? this.#floating.draw.getDrawnDom(drawing) : undefined
    const isPlaced = element ? this.setupActiveFloatingDom(element as HTMLElement) : false
    // No drawing, one that isn't drawn and one without a known place all come out as undefined
    // here.
    this.setActiveFloatingDom(isPlaced ? (element as HTMLElement) : undefined)
  }

  /** Puts the drawing where its copy is. False where it has none. */
  setupActiveFloatingDom(element: HTMLElement): boolean {
    const id = element.getAttribute('orligraph')
    const info = id ? this.#floating.getFloatingClientGeometryInfo(id) : null
    if (!info) return false
    const { l, t } = info.getClientPaddingRect()
    element.style.left = `${l}px`
    element.style.top = `${t}px`
    return true
  }

  setActiveFloatingDom(element: HTMLElement | undefined): void {
    // The position has been renewed by now, even if the element is still the same.
    if (element === this.#element) return
    this.#element?.classList.remove(activeFloatingClass)
    element?.classList.add(activeFloatingClass)
    this.#element = element
  }
}
