import type { CopyMark } from '../../grid/clipboard/copy-mark.ts'
import { CopyPastePlugin } from '../../grid/clipboard/copy-paste-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import { whenDone } from '../grid/when-done.ts'
import { findCopiedSource } from './copied-source.ts'
import { moveCutCells, moveDraggedCells } from './move-cells.ts'
import type { PastedCells } from './pasted-cells.ts'
import { planPaste } from './plan-paste.ts'
import { type PastedContent, type PasteKind, readClipboard, readDropped } from './read-clipboard.ts'
import type { PastedImage } from './read-image.ts'
import { writeSource } from './write-source.ts'

/** Adds to the viewer's copying: pastes cells, pictures and charts, and moves cells that were cut or are dragged. */
export class PastePlugin extends CopyPastePlugin {
  /** The last paste key asked for values alone. */
  #pastesValues = false
  /** Sheet and corner of the selection that `interactive` copied, or painted last */
  #painted = ''

  override initHook(): void {
    super.initHook()
    const grid = this.hot
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('paste', event => this.#takePaste(event), { signal })
    grid.addHook('beforeHotDestroy', () => listening.abort())
    grid.addHook('beforeKeyDown', (_, { key, ctrlKey, metaKey, shiftKey }) => {
      if (ctrlKey || metaKey) this.#pastesValues = shiftKey && key.toLowerCase() === 'v'
    })
    grid.addHook('afterSelectionEnd', (_, range) => void this.#paint(range))
    grid.addHook('onMoveSelection', (_, source, target) => void this.#move(source, target))
    grid.addHook('onRootDragOver', (_, event) => {
      if (!this.#isEditable()) return
      event.preventDefault()
      event.stopPropagation()
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'copy'
    })
    grid.addHook('onRootDrop', (_, event) => {
      event.preventDefault()
      if (event.dataTransfer && this.#isEditable()) {
        void this.onPaste(readDropped(event.dataTransfer))
      }
    })
  }

  /** For apps that have received a paste themselves. */
  async handleDataTransfer(transfer: DataTransfer, kind: PasteKind = 'all'): Promise<void> {
    if (!this.#isEditable()) return
    const bridge = this.hot.getUIBridge()
    const content = readClipboard(transfer, kind, family => bridge.validateFontFamily(family))
    await this.onPaste(content, kind)
  }

  /** Of all that a clipboard offers, pastes what suits the kind. */
  async onPaste(content: PastedContent, kind: PasteKind = 'all'): Promise<void> {
    if (!this.#isEditable()) return
    const { image, file, cells, text, mark } = content
    try {
      if (kind === 'all' || kind === 'transpose') {
        const objectId = this.hot.getUIBridge().getObjectId()
        if (file) this.triggerPasteImage({ file })
        else if (image?.chart && image.chart.objectId === objectId) {
          await this.triggerPasteChart(image)
        } else if (image) this.triggerPasteImage(image)
        else if (cells ?? text) await this.triggerPaste(cells ?? text, kind, mark)
      } else {
        const chosen = kind === 'format' ? cells : findValues(content)
        if (chosen) await this.triggerPaste(chosen, kind, mark)
      }
    } finally {
      this.hot.focusInputField()
    }
  }

  /** Pastes cells of the clipboard. Without `given`, it is the copied range that is pasted. */
  async triggerPaste(
    given?: PastedCells | null,
    kind: PasteKind = 'all',
    mark?: CopyMark,
  ): Promise<void> {
    const sheet = this.getSheet()
    const selected = this.hot.getSelectedRange()
    if (!sheet || !selected || !this.#isEditable()) return
    const range = SheetRange.fromRange(selected).normalize()
    const clipboard = { cells: given, mark }
    const plan = planPaste(this.hot, clipboard, this.copied, { sheet, range }, kind)
    if (!plan) return
    const area =
      'moved' in plan
        ? await moveCutCells(this.hot, sheet, plan.moved, range)
        : await writeSource(this.hot, sheet, plan.source, plan.target, kind)
    if (area) this.#finish(area)
  }

  /** Whether there is a copied range that `triggerPaste` would take, and people see it. */
  isInternalSelected(): boolean {
    return this.copied !== null && !this.hot.selections.copy.isEmpty()
  }

  /** The picture of a chart of this file becomes a chart again, where there is a place for it. */
  async triggerPasteChart(image: PastedImage): Promise<void> {
    const { chart, width, height, type } = image
    const sheet = this.getSheet()
    const drawings = this.hot.getPlugin('orliDrawingController')
    const place = drawings?.getInsertPosition()
    if (!chart || !sheet || !place) {
      this.triggerPasteImage(image)
      return
    }
    // The engine's own copies always say these.
    if (!width || !height || type === undefined) return
    const position = drawings!.createDrawingPosition({ ...place, width, height }, type)
    const edit = this.hot
      .getAction()
      ?.insertChart?.(sheet.sheetId, createId(), { ...position }, chart.chartObj)
    await whenDone(this.hot, edit)
  }

  /**
   * The host stores pictures. It may open a window for that, and comes last, as the end of a paste takes the
   * focus back to the grid.
   */
  triggerPasteImage(image: PastedImage | { readonly file: File }): void {
    setTimeout(() => this.hot.getUIBridge().insertImage(image))
  }

  /** Gives the look of the selected cells to what is selected next. */
  interactive(interactiveMode: 'once' | 'repeat'): void {
    const range = this.hot.getSelectedRange()
    const sheet = this.getSheet()
    if (!range || !sheet || !this.#isEditable()) return
    const selected = SheetRange.fromRange(range).normalize()
    this.#painted = cornerOf(selected, sheet)
    this.setCopied({ sheetId: sheet.sheetId, range: selected, interactiveMode })
  }

  #isEditable(): boolean {
    return !this.hot.isReadonly() && this.getWorkbook()?.isHistoryMode() === false
  }

  /** An open input has taken what is pasted into its text before it comes here. */
  #takePaste(event: ClipboardEvent): void {
    if (!event.clipboardData || !this.hasKeys()) return
    event.preventDefault()
    const kind = this.#pastesValues ? 'value' : 'all'
    this.#pastesValues = false
    void this.handleDataTransfer(event.clipboardData, kind)
  }

  #finish(area: SheetRange): void {
    const { copied } = this
    const isRepeated = copied?.interactiveMode === 'repeat'
    if (copied) this.setCopied({ ...copied, isCut: false, isPasted: !isRepeated })
    this.hot.selectRanges([area.toArray()])
    this.hot.render()
  }

  async #paint(selected: SheetRange): Promise<void> {
    const { copied } = this
    const sheet = this.getSheet()
    if (!copied?.interactiveMode || !sheet || this.#painted === cornerOf(selected, sheet)) return
    this.#painted = cornerOf(selected, sheet)
    const source = findCopiedSource(this.hot, copied, null, 'format')
    const target = SheetRange.fromRange(selected).normalize()
    // Before the look is written, which may take a while: what is selected meanwhile doesn't get it, too.
    if (copied.interactiveMode === 'once') this.reset()
    const area = source && (await writeSource(this.hot, sheet, source, target, 'format'))
    if (area) this.#finish(area)
  }

  /** A selection was dragged by its edge. */
  async #move(source: SheetRange, dropped: SheetRange): Promise<void> {
    const sheet = this.getSheet()
    if (!sheet || !this.#isEditable()) return
    const target = await moveDraggedCells(this.hot, sheet, source, dropped)
    if (!target) return
    this.hot.selectRanges([target.toArray()])
    this.hot.render()
  }
}

/** Cells that were copied here have values apart from what they show. For all others the plain text is as good. */
const findValues = ({ mark, cells, text }: PastedContent) => (mark && cells) ?? text

const cornerOf = (range: SheetRange, { sheetId }: Sheet) => {
  const { row, col } = range.getTopLeftCorner()
  return `${sheetId} ${row} ${col}`
}
