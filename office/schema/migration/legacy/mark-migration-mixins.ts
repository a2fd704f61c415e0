import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkTypeClass } from '#office/model/marks/mark-type.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import { createListMapNormalizer } from '../../lists/list-map.ts'
import { addMarksNormalizer, addNormalizer } from './add-normalizer.ts'

/** Gives the attributes that a mark of today has; the very same when they are so already. */
export type MarkAttrsChange = (attrs: AttrValues) => AttrValues

/** Mixins by which a schema brings old marks into today's form as it reads them, wherever they are. */
export function createMarkMigrationMixins(changes: Readonly<Record<string, MarkAttrsChange>>) {
  const normalizeMarks = AttrSpec.createMarksNormalizer(mark => {
    const change = own(changes, String(mark._))
    return change ? change(mark) : mark
  })
  const normalizeListMap = createListMapNormalizer(normalizeMarks)

  return {
    /** marks on text */
    mixinMark: (Base: MarkTypeClass): MarkTypeClass =>
      class extends Base {
        override create(attrs?: AttrValues | null): Mark {
          const change = own(changes, this.name)
          return super.create(change ? change(attrs ?? {}) : attrs)
        }
      },

    /** those of whole blocks */
    mixinMarksBlock: (Base: NodeTypeClass): NodeTypeClass =>
      class extends Base {
        override get attrs(): AttrMap {
          return addMarksNormalizer(super.attrs, normalizeMarks)
        }
      },

    /** those of lists */
    mixinListContainer: (Base: NodeTypeClass): NodeTypeClass =>
      class extends Base {
        override get attrs(): AttrMap {
          return addNormalizer(super.attrs, ['listMap'], normalizeListMap)
        }
      },
  }
}
