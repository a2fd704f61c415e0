import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import { parseTrackingIds } from '#office/model/tracking/tracking-ids.ts'
import { TrackingMarkType } from '#office/model/tracking/tracking-mark-type.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { hasFlag } from '../../paragraph/textblock-class.ts'
import { addMarksNormalizer } from './add-normalizer.ts'

// Old documents had three types of marks for comments on text, and an attribute of blocks, `orlicomment`, for comments on
// the whole block.

class LegacyCommentMark extends TrackingMarkType {
  get isLegacyCommentMark(): boolean {
    return true
  }
}

class LegacySuggestionMark extends LegacyCommentMark {
  get isLegacySuggestionMark(): boolean {
    return true
  }
}

export class LegacyDiscussionMark extends LegacyCommentMark {
  get isLegacyDiscussionMark(): boolean {
    return true
  }
}

export class LegacyInsertionMark extends LegacySuggestionMark {
  get isLegacyInsertionMark(): boolean {
    return true
  }
}

export class LegacyDeletionMark extends LegacySuggestionMark {
  get isLegacyDeletionMark(): boolean {
    return true
  }
}

/** These marks were for text alone: where a stored paragraph has them in its own style, they are dropped. */
export function mixinStripLegacyCommentMarks(Base: NodeTypeClass): NodeTypeClass {
  if (!hasFlag(Base, 'isMarksBlock')) {
    throw new Error(`Unable to mixin non-MarksBlock ${Base.name}.`)
  }
  const stripped: readonly unknown[] = ['discussion', 'insertion', 'deletion']
  const normalizeMarks = AttrSpec.createMarksNormalizer(({ _ }) => !stripped.includes(_))

  return class extends Base {
    override get attrs(): AttrMap {
      return addMarksNormalizer(super.attrs, normalizeMarks)
    }
  }
}

const orlicomment = AttrSpec.createOptional({
  empty_value: emptyArray,
  copyable: 0,
  normalizer: value => {
    const ids = typeof value === 'string' ? parseTrackingIds(value) : value
    return Array.isArray(ids) && ids.length > 0 ? ids : null
  },
})

export function OrliCommentable(Base: NodeTypeClass): NodeTypeClass {
  return class extends Base {
    static getSelfPropertyName(): string {
      return 'OrliCommentable'
    }

    override get attrs(): AttrMap {
      // Where a paragraph is cut in two, only the second part keeps its comments.
      const spec = this.isTextblock ? orlicomment.copy({ backward: true }) : orlicomment
      return { ...super.attrs, orlicomment: spec }
    }
  }
}
