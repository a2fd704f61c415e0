import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ListContainerRecord, ListStore, StoredList } from '../../lists/list-store.ts'
import { baseIndent } from '../../paragraph/indents.ts'
import { LegacyListStore } from './legacy-list-store.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

interface ListAction {
  readonly pos: number
  readonly attrs: AttrValues
  /** whose lists the attributes hold, once the walk is over */
  readonly container?: ListContainerRecord<Node>
}

/** Tells paragraphs which list they are in, and the containers of text what its lists look like. */
export class FlattenListStep extends MigrationStep {
  /** A store, in spite of its name: it reads which lists the walk is in. Presentations have their own. */
  protected createListParser(): ListStore<Node> {
    return new LegacyListStore()
  }

  override applyMigration(doc: RootNode): RootNode {
    const actions = this.#collectActions(doc)
    return this.performReplacement(doc, actions, (current, { pos, attrs, container }) =>
      container && !container.has_list
        ? null
        : replaceNodeAt(current, pos, node => node.copyWithAttrs(attrs)),
    )
  }

  #collectActions(doc: RootNode): readonly ListAction[] {
    const store = this.createListParser()
    const actions: ListAction[] = []
    doc.descendants(
      (node, pos, index, parent, leaving) => {
        if (leaving) {
          store.remove(node)
          return
        }
        const list = store.getList()
        const isInItem = list && (parent as Node).is('isLegacyListItem')
        const attrs = isInItem ? readItemAttrs(node, index, list) : null
        if (attrs) actions.push({ pos, attrs })

        store.add(node)
        const container = store.getContainer()
        if (container && node.is('isListContainer')) {
          actions.push({ pos, attrs: container.attrs, container })
        }
      },
      { skipInlineContent: true, enableLeaving: true },
    )
    return actions
  }
}

/** The first paragraph of an item gets its marker; what follows lines up with it. */
function readItemAttrs(node: Node, index: number, list: StoredList<Node>): AttrValues | null {
  if (index === 0 && node.is('isListBlock')) {
    const marks = node.textMarksRawJSON
    return { ...list.attrs, ...(marks.length > 0 && { listMarks: marks }) }
  }
  if (!node.is('isIndentBlock')) return null
  const indent = baseIndent * (list.level + 1)
  return {
    indentFirst: node.getAttrValue<number>('indentFirst')! + indent,
    indentLeft: node.getAttrValue<number>('indentLeft')! + indent,
  }
}

FlattenListStep.register('flattenList')
