import type { Mappable } from '#office/model/maps/mappable.ts'
import type { EditorView } from '../view/editor-view.ts'
import {
  MarkedObject,
  type MarkedObjectOptions,
  type SortPoint,
  type SortPointType,
} from './marked-object.ts'

export interface MarkedRangeOptions extends MarkedObjectOptions {
  /** given to the text that the range covers */
  readonly className?: string
  readonly elementBefore?: Element
  readonly elementAfter?: Element
  /** text inserted at that end joins the range */
  readonly inclusiveLeft?: boolean
  readonly inclusiveRight?: boolean
  /** false keeps a range of which all text is gone */
  readonly removeWhenEmpty?: boolean
  /** told where the range was before a change that touched it; may remove the range */
  readonly onModified?: (from: number, to: number) => void
}

export class MarkedRange extends MarkedObject {
  readonly isMarkedRange = true
  to: number
  declare readonly options: MarkedRangeOptions

  constructor(from: number, to: number, options?: MarkedRangeOptions) {
    super(from, options)
    this.to = to
  }

  getPos(type: SortPointType): number {
    return type === 'open' ? this.from : this.to
  }

  getRangeSorterObjs(): SortPoint[] {
    return [
      { type: 'open', at: this.from, range: this },
      { type: 'close', at: this.to, range: this },
    ]
  }

  override get hasElement(): boolean {
    return Boolean(this.options.elementBefore ?? this.options.elementAfter)
  }

  override markDirty(view: EditorView): void {
    if (this.options.className || this.hasElement) markPlaceDirty(view, this.from, this.to)
  }

  map(mapping: Mappable): boolean {
    const { inclusiveLeft, inclusiveRight, removeWhenEmpty, onModified } = this.options
    if (onModified && mapping.intersect(this.from, this.to)) onModified(this.from, this.to)
    // By whoever was just told: there is nothing left to move.
    if (this.removed) return true
    this.from = mapping.map(this.from, inclusiveLeft ? -1 : 1)
    this.to = mapping.map(this.to, inclusiveRight ? 1 : -1)
    if (removeWhenEmpty !== false) return this.from < this.to
    this.to = Math.max(this.from, this.to)
    return true
  }
}

/** Has a range drawn anew. An empty one has its element before the node that begins there: that node is drawn. */
export function markPlaceDirty(view: EditorView, from: number, to: number): void {
  if (from === to && view.doc.resolve(from).self) view.markNodeDirty(from)
  else view.markRangeDirty(from, to)
}
