import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ComponentStore } from '#om/framework/stores/type-stores.ts'
import type { XlsxItem } from '#om/office/xlsx-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import type { OMXlsxContent } from './om-xlsx-content.ts'
import { SheetViewHandler } from './sheet-view-handler.ts'
import { useXlsxPasswordStore, xlsxStores } from './stores.ts'

export class XlsxViewHandler extends SheetViewHandler {
  static override readonly itemType = ItemType.XLSX

  readonly #password = new PasswordValidator(useXlsxPasswordStore)

  override getComponentStore(): ComponentStore<OMXlsxContent> {
    return xlsxStores.useComponentStore()
  }

  override async loadPreview(id: number, item: XlsxItem): Promise<Blob | null> {
    // The engine is on its way while the file is read.
    void import('#sheet/grid/engine/sheet-engine.ts')
    const isOpen = await this.#password.validatePassword(item)
    return isOpen && this.isIdActive(id) ? ((await item.handlePreview()) as Blob | null) : null
  }

  protected override _switchStateIdle(id: number, item: XlsxItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
  }
}
