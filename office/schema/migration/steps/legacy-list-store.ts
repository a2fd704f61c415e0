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
    // Outside of text, as around floating drawings, a wrapper would open a container that nothing closes.
    if (!this.getContainer() || node.is('isLegacyListType')) return ''
    // Nor does anything close one for what has no content, as a line between paragraphs.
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
