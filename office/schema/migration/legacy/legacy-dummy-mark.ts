import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { MarkType } from '#office/model/marks/mark-type.ts'

const dummyAttrs: AttrMap = { value: AttrSpec.create({ default: 0, empty_value: 0 }) }

/** A mark that later versions dropped without anything in its place. */
export class LegacyDummyMarkType extends MarkType {
  get isLegacyDummyMark(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return dummyAttrs
  }
}
