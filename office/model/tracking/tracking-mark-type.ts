/*
 * Keeps the ids of comments on text as the value of one mark, which can gain and lose single ids.
 * Merging, splitting and intersecting pass the ids of two marks through the list helpers, and get
 * the same list back when nothing changes. That identity decides whether the given mark is
 * returned or a new one made. The DOM form is a span with the ids in an attribute.
 */
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap } from '../attrs/attr-values.ts'
import { AnnotationMarkType } from '../marks/annotation-mark-type.ts'
import type { Mark } from '../marks/mark.ts'
import type { MarkMatcher } from '../marks/mark-type.ts'
import type { RenderSpec } from '../rendering/render-spec.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import { emptyArray } from '../values/empty.ts'
import { leavesTrackings } from './leaves-trackings.ts'
import {
  addTrackingIds,
  commonTrackingIds,
  formatTrackingIds,
  parseTrackingIds,
  removeTrackingIds,
  sameTrackingIds,
  type TrackingIds,
} from './tracking-ids.ts'

const trackingAttrs: AttrMap = {
  id: new AttrSpec({
    default: emptyArray,
    empty_value: emptyArray,
    normalizer: value => (Array.isArray(value) ? value : emptyArray),
  }),
}

const idsOf = (mark: Mark): TrackingIds => mark.getValue<TrackingIds>()

/** Ties text to the comments that speak of it: the mark holds their ids. */
export class TrackingMarkType extends AnnotationMarkType {
  static getSelfPropertyName(): string {
    return 'Tracking'
  }

  override get valueKey(): string {
    return 'id'
  }

  override get attrs(): AttrMap {
    return trackingAttrs
  }

  override get settable(): boolean {
    return false
  }

  override get inclusiveBefore(): boolean {
    return false
  }

  override get checker() {
    // Order doesn't count here: [b, a] and [a, b] are one value.
    return { id: sameTrackingIds }
  }

  override get supportMerge(): boolean {
    return true
  }

  override merge(present: Mark, added: Mark): Mark {
    const ids = addTrackingIds(idsOf(present), idsOf(added))
    // With [a, b] present, adding [b] keeps the present mark, while adding [b, c] makes one with
    // [a, b, c].
    return ids === idsOf(present) ? present : this.create({ id: ids })
  }

  override split(present: Mark, removed: Mark): Mark | null {
    return this.#reduce(present, removeTrackingIds(idsOf(present), idsOf(removed)))
  }

  override intersect(a: Mark, b: Mark): Mark | null {
    return this.#reduce(a, commonTrackingIds(idsOf(a), idsOf(b)))
  }

  #reduce(mark: Mark, ids: TrackingIds): Mark | null {
    if (ids === idsOf(mark)) return mark
    // A mark without ids isn't made: [a] less [a] gives null, [a, b] less [a] a mark with [b].
    return ids.length > 0 ? this.create({ id: ids }) : null
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element, object]>>> {
    return {
      'span[data-orli-comment]': dom => {
        const ids = parseTrackingIds(dom.getAttribute('data-orli-comment'))
        // Without a single id the result is false, not a mark with an empty list.
        return ids.length > 0 && { id: ids }
      },
    }
  }

  override toDOM(mark: Mark, options: RenderOptions): RenderSpec {
    const ids = leavesTrackings(options) ? undefined : formatTrackingIds(idsOf(mark))
    return ['span', { 'data-orli-comment': ids }]
  }
}
