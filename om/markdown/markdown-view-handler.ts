/*
 * Takes a Markdown item from loading to idle, adding the store's work to the base class's steps.
 * The loaded text is rendered through the store, which is emptied when the view goes idle.
 */
import { handOverOtherType } from '#om/framework/handlers/hand-over.ts'
import { PrintableViewHandler } from '#om/framework/handlers/printable-view-handler.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import type { MarkdownItem } from './markdown-item.ts'
import { useMarkdownStore } from './markdown-store.ts'
import type { TextData } from './text-item.ts'

export class MarkdownViewHandler extends PrintableViewHandler<MarkdownItem, TextData> {
  static override readonly itemType = ItemType.MARKDOWN

  override async loadPreview(id: number, item: MarkdownItem): Promise<TextData | null> {
    const preview = await super.loadPreview(id, item)
    // Another item may have become active during the wait. The id is checked first, so an outdated
    // item is never handed over.
    return this.isIdActive(id) && !handOverOtherType(item, this) ? preview : null
  }

  /** Rendered before it counts as shown: a text that the parser can't take fails like any other. */
  protected override async _switchStatePreview(
    id: number,
    item: MarkdownItem,
    preview: TextData,
  ): Promise<boolean> {
    // False when a later text or a cleanup came first; the base class's switch is then skipped.
    const rendered = await useMarkdownStore().updateContent(preview.text)
    return rendered && super._switchStatePreview(id, item, preview)
  }

  protected override _switchStateIdle(id: number, item: MarkdownItem): void {
    useMarkdownStore().cleanup()
    super._switchStateIdle(id, item)
  }
}
