import { PaperViewHandler } from '#om/framework/handlers/paper-view-handler.ts'
import type { XlsxItem } from '#om/office/xlsx-item.ts'
import type { SheetContentView, SheetInitData, SheetPreview } from './sheet-content-view.ts'

/** Hands workbooks to the view that holds the spreadsheet engine. */
export abstract class SheetViewHandler extends PaperViewHandler<
  XlsxItem,
  SheetPreview,
  SheetContentView
> {
  getSheetView(): SheetContentView | null {
    return this.getItemView()
  }

  override getInitDataConfig(item: XlsxItem, preview: SheetPreview): SheetInitData {
    return { ...preview, imageURLHandler: item.imageURLHandler, copyable: item.isCopyable() }
  }

  protected override _switchStateIdle(id: number, item: XlsxItem): void {
    this.getSheetView()?.destroy()
    super._switchStateIdle(id, item)
  }

  /** The spinner stays until the first sheet stands. Where none does, the item has failed. */
  protected override async _switchStatePreview(
    id: number,
    item: XlsxItem,
    preview: SheetPreview,
  ): Promise<boolean> {
    const view = await this.ensureItemView()
    view.initData(this.getInitDataConfig(item, preview))
    let isShown: Promise<boolean> | undefined
    await view.fullRender(() => {
      isShown = super._switchStatePreview(id, item, preview)
    })
    return isShown ?? false
  }

  protected override _onResize(): void {
    this.getSheetView()?.updateSize()
  }

  override async print(): Promise<boolean> {
    const view = this.getSheetView()
    if (!view || view.getInstanceKey() === null) return false
    const title = this.getActiveItem()?.getFileName() ?? ''
    return this.printIFrame(frame => view.print(frame, title))
  }
}
