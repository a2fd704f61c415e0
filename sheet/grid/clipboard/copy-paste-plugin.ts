import { findUsedEnd } from '../../model/cells/used-cells.ts'
import { HighlightRange } from '../../model/range/highlight-range.ts'
import { unionRanges } from '../../model/range/range-sets.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import { findPlatform, isMac } from '../../shared/platform.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { disableViewEvent } from '../input/view-event.ts'
import { ClipboardTableExport } from './clipboard-table-export.ts'

/** Tells the engine's own copies from others. Other programs don't see it. */
const markType = 'application/x-vnd.orlith.office.spreadsheet'

/** Gives the selected cells to the clipboard. Nothing is cut or pasted: the grid only shows. */
export class CopyPastePlugin extends GridPlugin {
  static override readonly pluginName = 'orliCopyPaste'

  #copied: { readonly sheetId: string; readonly range: SheetRange } | null = null

  override initHook(): void {
    const { hot } = this
    const listening = new AbortController()
    const { signal } = listening
    // Without a selected text, browsers send these events to the page's body, not to what has the focus.
    for (const name of ['copy', 'cut'] as const) {
      document.addEventListener(name, event => this.#onCopy(event), { signal })
      // Safari offers to copy only where a page says that there is something.
      document.addEventListener(
        `before${name}`,
        event => this.#canCopy() && event.preventDefault(),
        {
          signal,
        },
      )
    }
    hot.addHook('beforeHotDestroy', () => listening.abort())
    hot.addHook('beforeKeyDown', (_, event) => this.#onKeyDown(event))
    hot.addHook('afterShowSheet', (_, sheetId) => this.#showMarquee(sheetId))
  }

  /** The selected ranges where they are one rectangle together, else the last one. */
  getCopyableRange(): SheetRange | null {
    const selected = this.hot.getMultiSelectedRange().map(range => range.toArray())
    const joined = unionRanges(selected)
    const range = joined.length === 1 ? joined[0] : selected.at(-1)
    return range ? this.#cutToUsed(SheetRange.fromArray(range)) : null
  }

  /** Forgets what was copied. */
  reset(): void {
    this.#copied = null
    this.hot.selections.copy.clear()
    this.hot.fastRender()
  }

  #canCopy(): boolean {
    return this.hot.hasFocus() && this.hot.getUIBridge().isCopyable() && this.getSheet() !== null
  }

  #onCopy(event: ClipboardEvent): void {
    const range = this.getCopyableRange()
    if (event.defaultPrevented || !event.clipboardData || !range || !this.#canCopy()) return
    event.preventDefault()
    const sheet = this.getSheet()!
    const uiBridge = this.hot.getUIBridge()
    const { text, html } = new ClipboardTableExport(sheet, range, {
      newline: findPlatform(navigator) === 'windows' ? '\r\n' : '\n',
      baseUrl: uiBridge.getBaseAppURL(),
    }).output()
    const mark = { range: range.toArray(), id: uiBridge.getObjectId(), tid: sheet.id }
    event.clipboardData.setData('text/plain', text)
    if (html) event.clipboardData.setData('text/html', html)
    event.clipboardData.setData(markType, JSON.stringify(mark))
    this.reset()
    this.#copied = { sheetId: sheet.sheetId, range }
  }

  #onKeyDown(event: KeyboardEvent): void {
    // The browser would empty the clipboard.
    if (isCopyKey(event) && !this.hot.getUIBridge().isCopyable()) event.preventDefault()
    if (event.key !== 'Escape' || !this.#copied) return
    const isShown = !this.hot.selections.copy.isEmpty()
    this.reset()
    if (!isShown) return
    event.preventDefault()
    event.stopPropagation()
    disableViewEvent(event)
  }

  /** Around what was copied. It comes with the next look at the sheet, as the copy itself changes nothing. */
  #showMarquee(sheetId: string): void {
    const { copy } = this.hot.selections
    copy.clear()
    if (this.#copied?.sheetId !== sheetId) return
    const { from, to } = this.#copied.range
    copy.cellRange = new HighlightRange(from.row, from.col, to.row, to.col)
  }

  /** Whole rows and columns end where the sheet has nothing more to show. */
  #cutToUsed(range: SheetRange): SheetRange {
    const sheet = this.getSheet()!
    const { from, to } = range
    const hasAllRows = range.getHeight() === sheet.countRows()
    const hasAllCols = range.getWidth() === sheet.countCols()
    if (!hasAllRows && !hasAllCols) return range
    const end = findUsedEnd(sheet)
    if (hasAllRows) to.row = Math.max(Math.min(to.row, end.row), from.row)
    if (hasAllCols) to.col = Math.max(Math.min(to.col, end.col), from.col)
    return range
  }
}

function isCopyKey({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
  const isCommand = metaKey || (ctrlKey && !isMac)
  if (isCommand && /^[cx]$/i.test(key)) return true
  return !isMac && ((isCommand && key === 'Insert') || (shiftKey && key === 'Delete'))
}
