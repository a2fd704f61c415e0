import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { BaseViewHandler } from './base-view-handler.ts'

/**
 * Has the viewer go on with another type's handler if a file, once it is read, turns out to belong there, such as a
 * workbook named .docx. Gives whether it does.
 */
export function handOverOtherType<Item extends BaseItem>(
  item: Item,
  handler: BaseViewHandler<Item>,
): boolean {
  const { itemType } = handler.constructor as typeof BaseViewHandler
  // Content that isn't what the name says is opened anew by its right ending, be it with the same handler.
  if (item.getType() === itemType && !item.found) return false
  handler.getView().eventBus.emit('typefound', item)
  return true
}
