import { PaperViewHandler } from '#om/framework/handlers/paper-view-handler.ts'
import type { KeyBindings } from '#om/framework/input/key-map.ts'
import type { OfficeItem } from '#om/office/office-item.ts'
import { ViewerAction } from '#om/shell/types/viewer-action.ts'
import type { SheetContentView, SheetInitData, SheetPreview } from './sheet-content-view.ts'
import { useMissingPartsStore } from './stores.ts'

/** Hands workbooks to the view that holds the spreadsheet engine. */
export abstract class SheetViewHandler extends PaperViewHandler<
  OfficeItem,
  SheetPreview,
  SheetContentView
> {
  getSheetView(): SheetContentView | null {
    return this.getItemView()
  }

  override getInitDataConfig(item: OfficeItem, preview: SheetPreview): SheetInitData {
    return { ...preview, imageURLHandler: item.imageURLHandler, copyable: item.isCopyable() }
  }

  /** Sheets are printed whatever is set for printing, so the key is never left to the browser. */
  override createHotkeyMapping(): KeyBindings {
    return { ...super.createHotkeyMapping(), 'Mod-P': () => void this.print() }
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.getSheetView()?.destroy()
    useMissingPartsStore().tryAgain = null
    super._switchStateIdle(id, item)
  }

  /** The spinner stays until the first sheet stands. Where none does, the item has failed. */
  protected override async _switchStatePreview(
    id: number,
    item: OfficeItem,
    preview: SheetPreview,
  ): Promise<boolean> {
    const view = await this.ensureItemView()
    view.initData(this.getInitDataConfig(item, preview))
    let isShown: Promise<boolean> | undefined
    const missingParts = useMissingPartsStore()
    // Handed over again, the item is read and shown from the start.
    const tryAgain = () => this.getView().eventBus.emit('typefound', item)
    await view.fullRender(
      () => {
        isShown = super._switchStatePreview(id, item, preview)
      },
      isMissingSome => {
        missingParts.tryAgain = isMissingSome ? tryAgain : null
      },
    )
    return isShown ?? false
  }

  override async print(): Promise<boolean> {
    const view = this.getSheetView()
    if (!view || view.getInstanceKey() === null) return false
    return this.reserveItemAction(ViewerAction.PRINT, (_, item) =>
      this.printIFrame(frame => view.print(frame, item.getFileName())),
    )
  }
}
