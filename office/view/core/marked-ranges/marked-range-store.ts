import type { Mappable } from '#office/model/maps/mappable.ts'
import type { EditorView } from '../view/editor-view.ts'
import { ActiveRangeTracker } from './active-range-tracker.ts'
import type { MarkedObject } from './marked-object.ts'
import { markPlaceDirty } from './marked-range.ts'
import { RangeSorter } from './range-sorter.ts'

/** The marked objects of a view. */
export class MarkedRangeStore {
  readonly pm: EditorView
  /** in the order in which they were added */
  ranges: MarkedObject[] = []
  readonly sorter = new RangeSorter()

  constructor(view: EditorView) {
    this.pm = view
  }

  addRange(range: MarkedObject): void {
    this.ranges.push(range)
    for (const point of range.getRangeSorterObjs()) this.sorter.insert(point)
    range.markDirty(this.pm)
  }

  removeRange(range: MarkedObject): void {
    if (!this.ranges.includes(range)) return
    this.ranges = this.ranges.filter(other => other !== range)
    this.#takeOut(range)
    range.markDirty(this.pm)
    range.remove()
  }

  removeAll(): void {
    const { ranges } = this
    this.ranges = []
    this.sorter.sorted.length = 0
    for (const range of ranges) {
      range.markDirty(this.pm)
      range.remove()
    }
  }

  /** Moves all objects along with a change of the document. */
  transform(mapping: Mappable): void {
    const gone = new Set<MarkedObject>()
    for (const range of this.ranges) {
      // By a listener of `onModified`
      if (range.removed) continue
      const { from } = range
      const to = range.getPos('close')
      if (range.map(mapping)) continue
      gone.add(range)
      // The range's text was deleted, but its elements may stand beside text that is still there. Both the positions and
      // the view's document are those from before the change.
      if (range.hasElement) markPlaceDirty(this.pm, from, to)
    }
    if (gone.size > 0) {
      this.ranges = this.ranges.filter(range => !gone.has(range))
      this.sorter.removeAll(gone)
    }
    this.sorter.resort()
    // Last, as whoever is told may mark or remove others.
    for (const range of gone) range.remove()
  }

  #takeOut(range: MarkedObject): void {
    for (const { at } of range.getRangeSorterObjs()) this.sorter.remove(at, range)
  }

  activeRangeTracker(): ActiveRangeTracker {
    return new ActiveRangeTracker(this.sorter.sorted)
  }
}
