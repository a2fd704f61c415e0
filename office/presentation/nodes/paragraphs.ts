import { tabStep } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import { listLevelOf } from '#office/model/schema/list-block-type.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { setRightAlignedListConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { DefaultParagraph } from '#office/schema/paragraph/default-paragraph.ts'
import { lineSpaceAttrs } from '#office/schema/paragraph/line-space-attrs.ts'
import { BasicParagraph } from '#office/schema/paragraph/paragraph.ts'
import { takeHolderType } from '../inheritance/holder.ts'
import { heirParagraph } from '../inheritance/paragraph.ts'
import { registerUpdates } from '../state/register-updates.ts'

/** px by which unwrapped lines may reach out of their box: some four slides. A multiple of `tabStep` keeps tab stops in place. */
const unwrappedReach = 130 * tabStep

export class PresentationParagraphType extends BasicParagraph {
  override get attrs(): AttrMap {
    return { ...super.attrs, ...lineSpaceAttrs }
  }

  get isPresentationParagraph(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_holder_type', null, takeHolderType)
    map.register(map.FROM_PARENT, this.name, 'set_unwrapped', null, takeWrapping)
    registerUpdates(map, this, heirParagraph)
  }

  /** An unwrapped line grows away from the side that it is aligned to. */
  override getTextRectInfo(node: Node): TextRectInfo {
    const rect = super.getTextRectInfo(node)
    if (!node.getState('unwrapped')) return rect
    const before = this.getReachBefore(node)
    const behind = this.getCssAttrs(node).textAlign === 'right' ? 0 : unwrappedReach
    return { left: rect.left - before, width: before + rect.width + behind }
  }

  /** px by which lines may begin left of the text's place */
  getReachBefore(node: Node): number {
    const { textAlign } = this.getCssAttrs(node)
    const growsLeft = textAlign === 'right' || textAlign === 'center'
    return growsLeft && node.getState('unwrapped') ? unwrappedReach : 0
  }

  /** The level of the placeholder whose looks the paragraph takes on. */
  getInheritedLevel(node: Node): number {
    return listLevelOf(node)
  }
}

setRightAlignedListConfigAttrs(PresentationParagraphType)

function takeWrapping(node: Node, textBlock: Node): void {
  node.setState('unwrapped', textBlock.getAttrValue('unwrapped'))
}

/** Of a placeholder on a master or layout: it says how text of its level looks. */
export class HolderParagraphType extends DefaultParagraph(PresentationParagraphType) {
  get isHolderParagraph(): boolean {
    return true
  }

  // For editors.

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
