import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { BaseViewHandler } from './base-view-handler.ts'

/**
 * Whether a file that has been read belongs to another type than this handler's, such as a workbook
 * named .docx. The viewer then goes on with the right one.
 */
export function isHandedOver<Item extends BaseItem>(
  item: Item,
  handler: BaseViewHandler<Item>,
): boolean {
  const { itemType } = handler.constructor as typeof BaseViewHandler
  if (item.getType() === itemType && !item.found) return false
  handler.getView().eventBus.emit('typefound', item)
  return true
}
