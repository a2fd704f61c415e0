import { BaseItem } from '#om/shell/items/base-item.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { FailureReason } from '#om/shell/types/failure.ts'

/** A file that its type can show, if its ending and its size allow it. */
export class PreviewableItem extends BaseItem {
  /** Lower-case endings. An empty list admits every file. */
  static readonly previewableExtensions: readonly string[] = []

  /** Bytes; a file must be smaller. */
  static readonly previewableSize: number = Number.POSITIVE_INFINITY

  override getFailureReason(): FailureReason | null {
    if (!this.isExtensionPreviewable()) return FailureReason.TYPE_NOT_SUPPORT
    if (!this.isSizePreviewable()) return FailureReason.LARGE_FILE
    return super.getFailureReason()
  }

  isExtensionPreviewable(): boolean {
    const { type, previewableExtensions } = this.itemClass
    const extensions = useConfigStore().getPreviewableExtensions(type) ?? previewableExtensions
    return extensions.length === 0 || extensions.includes(this.getFileExt())
  }

  isSizePreviewable(): boolean {
    const { type, previewableSize } = this.itemClass
    return this.getFileSize() < (useConfigStore().getPreviewableSize(type) ?? previewableSize)
  }

  private get itemClass(): typeof PreviewableItem {
    return this.constructor as typeof PreviewableItem
  }
}

/** A file shown on paper. */
export class PaperItem extends PreviewableItem {}
