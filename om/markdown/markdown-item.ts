/*
 * Binds the Markdown item type to a text item, and requests the worker early.
 */
import { ItemType } from '#om/shell/types/item-type.ts'
import { startWorkerAhead } from './rendering/worker-requests.ts'
import { TextItem } from './text-item.ts'

export class MarkdownItem extends TextItem {
  static override readonly type = ItemType.MARKDOWN

  static prepare(): void {
    startWorkerAhead()
  }
}
