import { BaseItem } from '#om/shell/items/base-item.ts'
import { FailureReason } from '#om/shell/types/failure.ts'

export { BaseViewHandler as ViewHandler } from '#om/framework/handlers/base-view-handler.ts'

/** A file that the viewer can't show, whatever its type. The fallback panel says so. */
export class Item extends BaseItem {
  override getFailureReason(): FailureReason {
    return FailureReason.TYPE_NOT_SUPPORT
  }
}
