import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { EditableType } from '#office/model/schema/editable-type.ts'

/** Only held blocks together. What it said of them is now said by the blocks themselves. */
export class LegacyDummyContainerType extends EditableType {
  get isLegacyDummyContainer(): boolean {
    return true
  }
}

export class LegacyListType extends LegacyDummyContainerType {
  get isLegacyList(): boolean {
    return true
  }

  /** Items of lists have this flag, too. */
  get isLegacyListType(): boolean {
    return true
  }
}

const orderedListAttrs: AttrMap = {
  /** the number of the first item */
  order: AttrSpec.createOptional({
    empty_value: 1,
    normalizer: value => {
      const order = Number.parseInt(String(value), 10)
      return Number.isNaN(order) || order === 1 ? null : order
    },
  }),
}

export class LegacyOrderedListType extends LegacyListType {
  get isLegacyOrderedList(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return orderedListAttrs
  }
}

export class LegacyBulletListType extends LegacyListType {
  get isLegacyBulletList(): boolean {
    return true
  }
}

export class LegacyListItemType extends LegacyDummyContainerType {
  get isLegacyListItem(): boolean {
    return true
  }

  get isLegacyListType(): boolean {
    return true
  }
}
