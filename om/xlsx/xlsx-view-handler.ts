import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { handOverOtherType } from '#om/framework/handlers/hand-over.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ComponentStore } from '#om/framework/stores/type-stores.ts'
import type { OfficeItem } from '#om/office/office-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { getBrowserLocale } from './browser-locale.ts'
import type { OMXlsxContent } from './om-xlsx-content.ts'
import type { SheetPreview } from './sheet-content-view.ts'
import { SheetViewHandler } from './sheet-view-handler.ts'
import { useXlsxPasswordStore, xlsxStores } from './stores.ts'

export class XlsxViewHandler extends SheetViewHandler {
  static override readonly itemType = ItemType.XLSX

  readonly #password = new PasswordValidator(useXlsxPasswordStore)

  override getComponentStore(): ComponentStore<OMXlsxContent> {
    return xlsxStores.useComponentStore()
  }

  override async loadPreview(id: number, item: OfficeItem): Promise<SheetPreview | null> {
    const fonts = provideFittedFonts()
    this.#prepareEngine(fonts).catch(() => {
      // Showing the sheet loads the engine again, and reports a failure.
    })
    // The file's name often shows its script before its cells do. Reading the cells asks for the rules again, and
    // reports a failure.
    new ScriptLoader().loadFor(item.getFileName()).catch(() => {})
    const isOpen = await this.#password.validatePassword(item)
    if (!isOpen || !this.isIdActive(id)) return null
    // The workbook will need it, and the first call takes long. Once the worker has begun to read, the page has time.
    setTimeout(getBrowserLocale)
    const [top] = await Promise.all([item.loadTop(), fonts])
    const whole = item.handlePreview()
    if (top) return { blob: top, whole }
    const blob = await whole
    return this.isIdActive(id) && !handOverOtherType(item, this) && blob ? { blob } : null
  }

  /**
   * Loads the engine and has it measure its fonts while the worker still reads the file. That waits for `fonts`: any that
   * came later would undo what was measured.
   */
  async #prepareEngine(fonts: Promise<void>): Promise<void> {
    const [engine] = await Promise.all([import('#sheet/grid/engine/sheet-engine.ts'), fonts])
    engine.prepareMeasuring()
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
  }
}
