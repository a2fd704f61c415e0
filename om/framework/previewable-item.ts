import { BaseItem } from '#om/shell/items/base-item.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { FailureReason } from '#om/shell/types/failure.ts'

/** A file that its type can show, if its ending and its size allow it. */
export class PreviewableItem extends BaseItem {
  /** Lower-case endings. An empty list admits every file. */
  static readonly previewableExtensions: readonly string[] = []

  /** Bytes; a file must be smaller. */
  static readonly previewableSize: number = Number.POSITIVE_INFINITY

  /** Whether an item of this type would show such a file. */
  static canPreview(extension: string, size: number): boolean {
    return this.admitsExtension(extension) && this.admitsSize(size)
  }

  private static admitsExtension(extension: string): boolean {
    const extensions =
      useConfigStore().getPreviewableExtensions(this.type) ?? this.previewableExtensions
    return extensions.length === 0 || extensions.includes(extension)
  }

  private static admitsSize(size: number): boolean {
    return size < (useConfigStore().getPreviewableSize(this.type) ?? this.previewableSize)
  }

  override getFailureReason(): FailureReason | null {
    if (!this.isExtensionPreviewable()) return FailureReason.TYPE_NOT_SUPPORT
    if (!this.isSizePreviewable()) return FailureReason.LARGE_FILE
    return super.getFailureReason()
  }

  isExtensionPreviewable(): boolean {
    return this.#itemClass.admitsExtension(this.getFileExt())
  }

  isSizePreviewable(): boolean {
    return this.#itemClass.admitsSize(this.getFileSize())
  }

  get #itemClass(): typeof PreviewableItem {
    return this.constructor as typeof PreviewableItem
  }
}

/** The common base of all files that are shown on pages. So far they share nothing that others don't have. */
export class PaperItem extends PreviewableItem {}
