import { ItemType } from '#om/shell/types/item-type.ts'
import { TextItem } from './text-item.ts'
// Starts the parser, which gets ready while the file is on its way.
import './rendering/worker-requests.ts'

export class MarkdownItem extends TextItem {
  static override readonly type = ItemType.MARKDOWN
}
