import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { StoredList } from '#office/schema/lists/list-store.ts'
import { formerLineHeight } from '#office/schema/migration/legacy/old-lengths.ts'
import { AddSettingsMigrationStep } from '#office/schema/migration/steps/add-settings-step.ts'
import { FlattenListStep } from '#office/schema/migration/steps/flatten-list-step.ts'
import { LegacyListStore } from '#office/schema/migration/steps/legacy-list-store.ts'
import { PrependBasicBlockStep } from '#office/schema/migration/steps/prepend-basic-block-step.ts'
import {
  RefineTextblockStep,
  type TextblockRefinement,
} from '#office/schema/migration/steps/refine-textblock-step.ts'
import { holderListId } from '../holder-list.ts'

// The steps of documents, where presentations need them a little different.

const textContainers: readonly string[] = ['text_block', 'note', 'table_cell']

export class PresentationPrependBasicBlockStep extends PrependBasicBlockStep {
  protected override shouldStartWithBasicBlock({ name }: Node): boolean {
    return textContainers.includes(name)
  }
}

PresentationPrependBasicBlockStep.register('presentationPrependBasicBlock')

/** Placeholders keep the line height that they inherit. */
export class PresentationRefineTextblockStep extends RefineTextblockStep {
  protected override collectActions(doc: RootNode): readonly TextblockRefinement[] {
    return super
      .collectActions(doc)
      .map(action =>
        action.node.is('HolderParagraph') && action.attrs?.lineHeight === formerLineHeight
          ? { ...action, attrs: { ...action.attrs, lineHeight: null } }
          : action,
      )
  }
}

PresentationRefineTextblockStep.register('presentationRefineTextblock')

/** The lists that held the levels of a body placeholder were called "order_1" to "order_9". */
class PresentationLegacyListStore extends LegacyListStore {
  protected override createList(
    node: Node,
    level: number,
    parent: StoredList<Node> | null,
  ): StoredList<Node> {
    const list = super.createList(node, level, parent)
    if (!/order_[1-9]/.test(node.name)) return list
    return { ...list, id: holderListId, attrs: { ...list.attrs, listId: holderListId } }
  }
}

export class PresentationFlattenListStep extends FlattenListStep {
  protected override createListParser(): PresentationLegacyListStore {
    return new PresentationLegacyListStore()
  }
}

PresentationFlattenListStep.register('presentationFlattenList')

/** Does the same as for other documents, but JSON names the steps of each kind of document for themselves. */
export class PresentationAddSettingsMigrationStep extends AddSettingsMigrationStep {}

PresentationAddSettingsMigrationStep.register('presentationAddSettingsMigration')
