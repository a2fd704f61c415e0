import type { BaseViewHandler } from '#om/framework/handlers/base-view-handler.ts'
import type { OfficeItem } from './office-item.ts'

/**
 * Whether a file that has been read belongs to another type than this handler's, such as a workbook
 * named .docx. The viewer then goes on with the right one.
 */
export function isHandedOver(item: OfficeItem, handler: BaseViewHandler<OfficeItem>): boolean {
  const { itemType } = handler.constructor as typeof BaseViewHandler
  if (item.getType() === itemType) return false
  handler.getView().eventBus.emit('typefound', item)
  return true
}
