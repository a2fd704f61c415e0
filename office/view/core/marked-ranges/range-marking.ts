import { FlushPhase } from '../flush/flush-loop.ts'
import type { EditorView } from '../view/editor-view.ts'
import { MarkedNode } from './marked-node.ts'
import type { MarkedObject } from './marked-object.ts'
import { MarkedRange, type MarkedRangeOptions } from './marked-range.ts'

/** Marks places of a view's document, as for matches of a search. */
export class RangeMarking {
  readonly #view: EditorView

  constructor(view: EditorView) {
    this.#view = view
  }

  markRange(from: number, to: number, options?: MarkedRangeOptions): MarkedRange {
    const range = new MarkedRange(from, to, options)
    this.markObject(range)
    return range
  }

  markNode(pos: number, options?: MarkedRangeOptions): MarkedNode {
    const node = new MarkedNode(pos, options)
    this.markObject(node)
    return node
  }

  markObject(object: MarkedObject): void {
    this.#afterDrawing(() => this.#view.ranges.addRange(object))
  }

  removeRange(object: MarkedObject): void {
    this.#afterDrawing(() => this.#view.ranges.removeRange(object))
  }

  /** The drawing walks the marked ranges, which must stay as they are meanwhile. */
  #afterDrawing(change: () => void): void {
    const isDrawing = this.#view.isFlushing(FlushPhase.drawing)
    if (isDrawing) this.#view.addEventListener('draw', change, { once: true })
    else change()
  }
}
