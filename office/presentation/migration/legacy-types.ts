/*
 * Works out how deep paragraphs stand in nested lists, so that old documents inherit from the
 * right level of a placeholder before their lists are flattened. The level goes down the tree as
 * the state `legacy_list_level`, from parent to child, and paragraphs answer with it in
 * `getInheritedLevel`.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeClass, NodeTypeClass } from '#office/model/schema/node-type.ts'
import { STATE_NONE, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { PairUpdate, StateMap } from '#office/model/state/state-map.ts'
import {
  LegacyBulletListType,
  LegacyListItemType,
  LegacyOrderedListType,
} from '#office/schema/migration/legacy/legacy-containers.ts'
import { LegacyParagraph, TextMark } from '#office/schema/migration/legacy/legacy-paragraph.ts'
import type { TypeClass } from '#office/schema/type-class.ts'
import { HolderTextBlockNode } from '../inheritance/holder-text-block.ts'
import type { PresentationParagraphType } from '../nodes/paragraphs.ts'

// Lists were nodes that held their items. How deep a paragraph stands in them tells which paragraph of the
// placeholder styles it.

/** What a list adds to the level of the node around it. Items and paragraphs add nothing. */
const nextLevel = 1
const sameLevel = 0

function LevelFromParent(Base: NodeTypeClass, step: number): NodeTypeClass {
  // A parent without a level gives 0, whatever the step. So the outermost list has 0, its item 0 +
  // 0 = 0, a list in that item 0 + 1 = 1, and a paragraph in there 1 as well.
  const takeLevel: PairUpdate = (node, parent) => {
    const outer = parent.getState<number>('legacy_list_level')
    const level = outer === undefined ? 0 : outer + step
    // An unchanged level must not count as an update, or the nodes below would be worked out again
    // for nothing.
    if (level === node.getState('legacy_list_level')) return STATE_NONE
    node.setState('legacy_list_level', level)
    return STATE_UPDATE
  }

  return class extends Base {
    override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
      map.register(map.FROM_PARENT, this.name, 'set_list_level', null, takeLevel)
    }
  }
}

export const SlideOrderedList = LevelFromParent(LegacyOrderedListType, nextLevel)
export const SlideBulletList = LevelFromParent(LegacyBulletListType, nextLevel)
export const SlideListItem = LevelFromParent(LegacyListItemType, sameLevel)

export function LegacySlideParagraph(Base: NodeTypeClass): NodeTypeClass {
  const Paragraph = LevelFromParent(LegacyParagraph(TextMark(Base)), sameLevel)
  return class extends (Paragraph as NodeTypeClass & TypeClass<PresentationParagraphType>) {
    /**
     * Counts from 0, and is 0 also while no level has been stored.
     */
    override getInheritedLevel(node: Node): number {
      return node.getState('legacy_list_level', 0)
    }
  }
}

class LegacyHolderTextBlockNode extends HolderTextBlockNode {
  /**
   * Paragraphs of a body may stand deep within `order_1` to `order_9`, so the children of the
   * block alone would not do.
   */
  override getHolderParagraphNodes(): readonly Node[] {
    return this.queryAllNode('holder_paragraph')
  }
}

export function LegacyHolderTextBlock(Base: NodeTypeClass): NodeTypeClass {
  return class extends Base {
    override get Node(): NodeClass {
      return LegacyHolderTextBlockNode
    }
  }
}
