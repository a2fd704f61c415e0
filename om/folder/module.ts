import { BaseViewHandler } from '#om/framework/handlers/base-view-handler.ts'
import { BaseItem } from '#om/shell/items/base-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

/** A folder has no preview: the fallback panel shows its icon, without any action of its own. */
export class Item extends BaseItem {
  static override readonly type = ItemType.FOLDER
}

export class ViewHandler extends BaseViewHandler {
  static override readonly itemType = ItemType.FOLDER

  static override getVisibleActions(): readonly string[] {
    return []
  }
}
