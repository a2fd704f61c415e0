import type { Node } from '#office/model/nodes/node.ts'
import { bulletFormatName, defaultListText } from '../../lists/formats/list-formats.ts'
import type { ListLevelJson } from '../../lists/level-attrs.ts'
import { ListStore } from '../../lists/list-store.ts'

const bullets = ['●', '○', '■']

/** Follows a walk over a document whose lists were nodes that held their items. */
export class LegacyListStore extends ListStore<Node> {
  protected override getNodeType(node: Node): string {
    if (node.is('isLegacyList')) return 'list'
    if (node.is('ContentEditable')) return 'container'
    // Outside of any container, as around floating drawings, there are no wrappers: the base would open a container for
    // one, which then stays open.
    if (!this.getContainer() || node.is('isLegacyListType')) return ''
    // Nor are nodes without content wrappers, such as a line between paragraphs: the walk doesn't leave them, so they would
    // stay open.
    const isWrapper = node.is('EditableType') && !node.isInline && !node.isTextblock && !node.isLeaf
    return isWrapper ? 'wrapper' : ''
  }

  protected override getListType(node: Node): 'ol' | 'ul' {
    return node.is('isLegacyOrderedList') ? 'ol' : 'ul'
  }

  protected override createListConfig(node: Node, level: number): ListLevelJson {
    if (this.getListType(node) === 'ul') {
      const format = bulletFormatName(bullets[level] ?? bullets.at(-1)!)
      return { format, text: defaultListText(format, level) }
    }
    const format = 'decimal'
    const { order } = node.attrs
    return {
      format,
      text: defaultListText(format, level),
      ...(order != null && { start: Number(order) }),
    }
  }
}
