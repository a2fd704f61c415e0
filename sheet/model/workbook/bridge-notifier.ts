/*
 * Turns changes of the workbook into events for the grid's channel and calls on the user
 * interface's bridge. Redraws go through `onFlushUI`, which sends the grid at most one event a
 * call. Changes of layout, filters and drawings are dropped unless their sheet is the current one,
 * which is asked of the channel at each check and not stored here.
 */
import type { CommentChanges } from '#office/model/comments/comment-store.ts'
import { FLUSH_TYPE } from './flush-type.ts'
import type { Message } from './message.ts'
import { Notifier, type PluginChange, type SheetChange } from './notifier.ts'
import type { UIBridge } from './ui-bridge.ts'

export type BridgeEvent = 'flush:viewport' | 'flush:search' | 'flush:current' | 'flush:formulas'

/** The channel that the grid listens to. */
export interface DataBridgeChannel {
  notify(event: BridgeEvent): void
  getWorkbook(): { getCurrentSheet(): { readonly sheetId: string } | null }
}

const { VIEWPORT, SEARCH, IMAGE, CHART } = FLUSH_TYPE

/**
 * Keys outside this set, such as `results`, don't redraw the viewport.
 */
const layoutChanges = new Set<SheetChange>(['rows', 'cols', 'rowCount', 'colCount', 'global'])

/** Tells the grid and the user interface of what they show. Of other sheets they only hear what may reach the shown one. */
export class BridgeNotifier extends Notifier {
  readonly #dataBridge: DataBridgeChannel
  readonly #uiBridge: UIBridge

  constructor(dataBridge: DataBridgeChannel, uiBridge: UIBridge) {
    super()
    this.#dataBridge = dataBridge
    this.#uiBridge = uiBridge
  }

  /** Drawing the viewport anew covers the search results in it. */
  override onFlushUI(mask: number): void {
    // A mask of VIEWPORT | SEARCH sends `flush:viewport` alone.
    if (mask & VIEWPORT) this.#dataBridge.notify('flush:viewport')
    else if (mask & SEARCH) this.#dataBridge.notify('flush:search')
    // The bridge gets the whole mask, with bits such as IMAGE and CHART that send the grid no
    // event.
    this.#uiBridge.onFlushUI(mask)
  }

  override notifyDataChange(mask: number): void {
    this.onFlushUI(mask)
  }

  override onCurrentSheetChange(sheetId: string): void {
    this.#dataBridge.notify('flush:current')
    this.#uiBridge.onCurrentChanged(sheetId)
  }

  override onCommentChanged(changes: CommentChanges): void {
    this.#uiBridge.onCommentChanged(changes)
  }

  override onFilterViewUpdated(sheetId: string): void {
    this.#uiBridge.onFilterViewUpdated(sheetId)
  }

  override onExternalRequest(linkId: string): void {
    this.#uiBridge.onExternalRequest(linkId)
  }

  override onAlterGrid(sheetId: string): void {
    if (this.#isCurrent(sheetId)) this.onFlushUI(VIEWPORT)
  }

  override onSheetChanges(sheetId: string, keys: readonly SheetChange[]): void {
    // Results that fill more cells than before may be shown by any sheet.
    if (keys.includes('formulaDimensions')) this.#dataBridge.notify('flush:formulas')
    if (keys.includes('results') && this.#isCurrent(sheetId)) {
      this.#dataBridge.notify('flush:formulas')
    }
    if (this.#isCurrent(sheetId) && keys.some(key => layoutChanges.has(key))) {
      this.onFlushUI(VIEWPORT)
    }
  }

  override onSheetPluginChanges(sheetId: string, keys: readonly PluginChange[]): void {
    if (!this.#isCurrent(sheetId)) return
    // Gathers the bits first, so that several keys cause one flush: `filter` with `drawing` gives
    // VIEWPORT | IMAGE | CHART. Other keys leave 0, and nothing is flushed.
    let mask = 0
    if (keys.includes('filter')) {
      this.#uiBridge.onFilterViewUpdated(sheetId)
      mask |= VIEWPORT
    }
    if (keys.includes('drawing')) mask |= IMAGE | CHART
    if (mask) this.onFlushUI(mask)
  }

  override onRtlDataAdded(): void {
    this.#uiBridge.onRtlSettingAdded()
  }

  override onRenderHeightChange(sheetId: string): void {
    // As `rows` is among `layoutChanges`, this redraws the viewport, but only for the current
    // sheet.
    this.onSheetChanges(sheetId, ['rows'])
  }

  override onAlert(message: Message): unknown {
    return this.#uiBridge.onAlert(message)
  }

  #isCurrent(sheetId: string): boolean {
    // Without a current sheet this compares undefined with the id, so no sheet counts as shown.
    return this.#dataBridge.getWorkbook().getCurrentSheet()?.sheetId === sheetId
  }
}
