import { provideFittedFonts } from '#common/fitted-fonts.ts'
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
    const fonts = provideFittedFonts()
    const isOpen = await this.#password.validatePassword(item)
    if (!isOpen || !this.isIdActive(id)) return null
    const [blob] = await Promise.all([item.handlePreview() as Promise<Blob | null>, fonts])
    return blob
  }

  protected override _switchStateIdle(id: number, item: XlsxItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
  }
}
