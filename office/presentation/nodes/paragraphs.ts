import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { setRightAlignedListConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { DefaultParagraph } from '#office/schema/paragraph/default-paragraph.ts'
import { BasicParagraph } from '#office/schema/paragraph/paragraph.ts'
import { takeHolderType } from '../inheritance/holder.ts'
import { inheritingParagraph } from '../inheritance/paragraph.ts'
import { registerUpdates } from '../state/register-updates.ts'

export class PresentationParagraphType extends BasicParagraph {
  get isPresentationParagraph(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_holder_type', null, takeHolderType)
    registerUpdates(map, this, inheritingParagraph)
  }

  /** The level of the placeholder whose looks the paragraph takes on. */
  getInheritedLevel(node: Node): number {
    return node.getAttrValue<number>('listLevel') ?? 0
  }
}

setRightAlignedListConfigAttrs(PresentationParagraphType)

/** Of a placeholder on a master or layout: it says how text of its level looks. */
export class HolderParagraphType extends DefaultParagraph(PresentationParagraphType) {
  get isHolderParagraph(): boolean {
    return true
  }

  override get textDraggable(): boolean {
    return false
  }

  get forceSelection(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, placeholderText: AttrSpec.optional }
  }
}
