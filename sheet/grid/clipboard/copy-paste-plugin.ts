import { debounce } from 'es-toolkit'
import { SlowCopy } from '#common/copying/slow-copy.ts'
import type { Axis } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { unionRanges } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isMac } from '../../shared/platform.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { disableViewEvent } from '../input/view-event.ts'
import { type CopyMark, markType } from './copy-mark.ts'
import { type BegunCopy, type CopiedContent, SelectionExport } from './selection-export.ts'

export interface CopiedRange {
  readonly sheetId: string
  readonly range: SheetRange
  /** A paste moves it. */
  readonly isCut?: boolean
  /** Once it is pasted, nothing marks it any more. */
  readonly isPasted?: boolean
  /** What is selected next gets its look: once, or each time until somebody ends it. */
  readonly interactiveMode?: 'once' | 'repeat'
}

/** ms of rest after a selection before its drawings are got ready: people copy no sooner */
const preparingDelay = 150

/** Gives what is selected to the clipboard: cells with their drawings, or one drawing. */
export class CopyPastePlugin extends GridPlugin {
  static override readonly pluginName = 'orliCopyPaste'

  #copied: CopiedRange | null = null
  readonly #slow = new SlowCopy<CopiedContent>()
  readonly #export = new SelectionExport(this.hot)

  override initHook(): void {
    const grid = this.hot
    const listening = new AbortController()
    const { signal } = listening
    // Without a selected text, browsers send these events to the page's body, not to what has the focus.
    for (const name of ['copy', 'cut'] as const) {
      document.addEventListener(name, event => this.#onCopy(event), { signal })
      // Safari offers to copy only where a page says that there is something.
      const offer = (event: Event) =>
        (this.#slow.isFinished() || this.#canCopy()) && event.preventDefault()
      document.addEventListener(`before${name}`, offer, { signal })
    }
    const prepare = debounce(() => this.#prepareDrawings(), preparingDelay, { signal })
    grid.addHook('beforeHotDestroy', () => {
      listening.abort()
      this.#slow.cancel()
    })
    grid.addHook('afterSelectionEnd', prepare)
    grid.addHook('beforeKeyDown', (_, event) => this.#onKeyDown(event))
    grid.addHook('afterShowSheet', () => this.#showMarquee())
    grid.addHook('afterCreateRow', (_, id, at, count) => this.#follow('row', id, at, count))
    grid.addHook('afterCreateCol', (_, id, at, count) => this.#follow('col', id, at, count))
    grid.addHook('afterRemoveRow', (_, id, at, count) => this.#follow('row', id, at, -count))
    grid.addHook('afterRemoveCol', (_, id, at, count) => this.#follow('col', id, at, -count))
  }

  /** The selected ranges where they are one rectangle together, else the last one. */
  getCopyableRange(): SheetRange | null {
    const selected = this.hot.getMultiSelectedRange().map(range => range.toArray())
    const joined = unionRanges(selected)
    const range = joined.length === 1 ? joined[0] : selected.at(-1)
    return range ? SheetRange.fromArray(range) : null
  }

  get copied(): CopiedRange | null {
    return this.#copied
  }

  /** Whether what is selected next gets the look of what was copied. */
  isInteractiveMode(): boolean {
    return this.#copied?.interactiveMode !== undefined
  }

  setCopied(copied: CopiedRange | null): void {
    this.#remember(copied)
    this.#showMarquee()
    this.hot.fastRender()
  }

  /** Forgets what was copied. */
  reset(): void {
    const wasInteractive = this.isInteractiveMode()
    this.#remember(null)
    this.hot.fastRender()
    this.hot.getUIBridge().onResetCopy(wasInteractive)
  }

  #canCopy(): boolean {
    return this.hasKeys() && this.hot.getUIBridge().isCopyable() && this.getSheet() !== null
  }

  /** Where nothing has the focus but what the grid lies in, keys are meant for the grid. */
  hasKeys(): boolean {
    if (this.hot.hasFocus()) return true
    const { rootElement } = this.hot
    const isAround = document.activeElement?.contains(rootElement) ?? true
    const selection = document.getSelection()
    return (
      isAround && (selection?.isCollapsed !== false || rootElement.contains(selection.anchorNode))
    )
  }

  #onCopy(event: ClipboardEvent): void {
    // Whatever is copied now, also elsewhere on the page, is newer than what still runs.
    this.#slow.cancel()
    if (event.defaultPrevented || !event.clipboardData) return
    const isCutting = event.type === 'cut' && !this.hot.isReadonly()
    const content = this.#slow.take() ?? (this.#canCopy() ? this.#tryExport(isCutting) : null)
    if (!content) return
    if (!('text' in content)) {
      // The browser must hear now whether markup will come. Where only pictures are waited for, it mostly does; other slow
      // copies may have too many cells for it.
      const hasMarkup = content instanceof Promise && !this.hot.getUIBridge().untilWhole()
      void this.#slow.finish(content, hasMarkup)
      return
    }
    event.preventDefault()
    writeClipboard(event.clipboardData, content, this.hot.getUIBridge().getObjectId())
    this.#finishCopy(content)
  }

  #finishCopy({ sheet, range, isCut }: CopiedContent): void {
    this.#remember(range ? { sheetId: sheet.sheetId, range, isCut } : null)
    if (isCut && !range) this.hot.getPlugin('orliDrawingController')?.removeActiveDrawing()
    // By convention, in history mode the mark shows only when somebody comes back to the sheet.
    if (!this.getWorkbook()!.isHistoryMode()) this.#showMarquee()
    this.hot.fastRender()
  }

  #prepareDrawings(): void {
    const sheet = this.getSheet()
    const range = sheet && this.getCopyableRange()
    if (range && this.hot.getUIBridge().isCopyable()) this.#export.prepare(sheet, range)
  }

  /** What can't be copied leaves the clipboard as it was. */
  #tryExport(isCut: boolean): BegunCopy | null {
    try {
      return this.#export.begin(this.getSheet()!, this.getCopyableRange(), isCut)
    } catch (error) {
      console.warn('The copy failed.', error)
      return null
    }
  }

  #onKeyDown(event: KeyboardEvent): void {
    // The browser would empty the clipboard.
    if (isCopyKey(event) && !this.hot.getUIBridge().isCopyable()) event.preventDefault()
    // In an open input Escape drops what was typed, and the copy stays.
    if (event.key !== 'Escape' || !this.#copied || this.hot.editors.isEditing()) return
    // This Escape ends the copy. Only the next one closes the viewer.
    this.reset()
    event.preventDefault()
    event.stopPropagation()
    disableViewEvent(event)
  }

  #remember(copied: CopiedRange | null): void {
    this.#copied = copied
    this.hot.selections.copy.clear()
  }

  /** Around what was copied. The next render draws it. */
  #showMarquee(): void {
    const { copy } = this.hot.selections
    copy.clear()
    if (!this.#copied || this.#copied.isPasted || this.#copied.sheetId !== this.hot.sheetId) return
    const { from, to } = this.#copied.range
    copy.cellRange = new HighlightRange(from.row, from.col, to.row, to.col)
  }

  /**
   * What was copied moves with its lines. With other lines in it, it is no longer what was copied. `growth`
   * is negative where lines were removed.
   */
  #follow(axis: Axis, sheetId: string, index: number, growth: number): void {
    const copied = this.#copied
    if (copied?.sheetId !== sheetId || index > copied.range.to[axis]) return
    if (index + Math.max(-growth, 0) > copied.range.from[axis]) {
      this.reset()
      return
    }
    copied.range.shift(axis, growth)
    if (!this.hot.selections.copy.isEmpty()) this.#showMarquee()
  }
}

/** `fileId` tells a later paste whether the cells are those of its own file. */
function writeClipboard(
  clipboard: DataTransfer,
  { text, html, sheet, range }: CopiedContent,
  fileId: string | undefined,
): void {
  const mark: CopyMark = { range: range?.toArray(), id: fileId, tid: sheet.id }
  clipboard.setData('text/plain', text)
  if (html) clipboard.setData('text/html', html)
  clipboard.setData(markType, JSON.stringify(mark))
}

function isCopyKey({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
  const isCommand = metaKey || (ctrlKey && !isMac)
  if (isCommand && /^[cx]$/i.test(key)) return true
  return !isMac && ((isCommand && key === 'Insert') || (shiftKey && key === 'Delete'))
}
