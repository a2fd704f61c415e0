import { useItemStore } from '../stores/item.ts'
import { ItemType } from '../types/item-type.ts'

/** The extension that picks the icon of the shown item. */
export function shownExtension(): string {
  const item = useItemStore()
  return item.type === ItemType.FOLDER ? 'dir' : (item.fileExt ?? '')
}
