import { shallowRef } from 'vue'
import type { Coord } from '../../range/coord.ts'
import type { DrawingGridPlugin } from '../drawings/drawing-grid-plugin.ts'
import type { GridInstance } from '../grid-instance.ts'
import type { GridOptions, HighlightLook } from '../grid-options.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { HighlightBlock, HighlightCellBlocks } from './highlight-blocks.ts'
import {
  type DrawingHighlight,
  type HighlightItem,
  type RawHighlight,
  readHighlight,
} from './highlight-items.ts'

/** Marks what the host names: cells, drawings and, on their tabs, whole sheets. */
export class HighlightPlugin extends GridPlugin {
  static override readonly pluginName = 'orliHighlight'

  readonly config: NonNullable<GridOptions['highlight']>
  readonly cellHighlightHandler: HighlightCellBlocks
  readonly imageHighlightHandler: HighlightBlock
  /** Observable, for the tabs; the items never change. */
  readonly highlights = shallowRef<readonly HighlightItem[]>([])
  /** Whether the cells or the drawing of the first item have still to come: a workbook is read in steps. */
  #isAwaited = false

  constructor(grid: GridInstance, options: GridOptions) {
    super(grid, options)
    this.config = options.highlight ?? {}
    const { default: cells, media = cells } = this.config
    const lookOf = (look: HighlightLook | undefined) => ({
      className: look?.class,
      color: look?.color,
      topMost: true,
    })
    this.cellHighlightHandler = new HighlightCellBlocks(grid, lookOf(cells))
    this.imageHighlightHandler = new HighlightBlock(grid, lookOf(media))
  }

  override initHook(): void {
    this.hot.addHook('afterRender', () => this.#showBlocks())
    this.hot.addHook('beforeHideSheet', () => this.hideAllBlock())
  }

  /** Marks these items in place of the former ones, and brings the first into view. */
  async updateHighlight(
    highlights: readonly RawHighlight[],
    { skipScroll = false }: { readonly skipScroll?: boolean } = {},
  ): Promise<void> {
    this.highlights.value = highlights.map(readHighlight).filter(item => item !== null)
    this.#isAwaited = false
    this.hideAllBlock()
    if (!skipScroll) await this.scrollToHighlight()
    this.hot.render()
  }

  getHighlightConfig(kind: 'default' | 'media'): Partial<HighlightLook> {
    return this.config[kind] ?? {}
  }

  getWorksheetHighlights(): { readonly sheetId: string }[] {
    return this.highlights.value.filter(item => item.type === 'sheet')
  }

  getDrawingHighlightBySheet(sheetId: string): readonly DrawingHighlight[] | undefined {
    const marked = this.highlights.value
      .filter(item => item.type === 'sheet_drawing')
      .filter(item => item.sheetId === sheetId)
    return marked.length > 0 ? marked : undefined
  }

  hideAllBlock(): void {
    this.cellHighlightHandler.hideAllBlock()
    this.imageHighlightHandler.hideAllBlock()
  }

  async scrollToHighlight(): Promise<void> {
    const item = this.highlights.value[0]
    if (!item) return
    const isShown = await this.#scrollTo(item)
    if (item === this.highlights.value[0]) this.#isAwaited = !isShown
  }

  /** To be called when more of the workbook is there. */
  async scrollToAwaited(): Promise<void> {
    if (this.#isAwaited) await this.scrollToHighlight()
  }

  /** Answers whether the place is there yet. */
  async #scrollTo(item: HighlightItem): Promise<boolean> {
    if (item.type === 'comment') {
      const cell = this.#findComment(item.commentId)
      return cell !== undefined && (await this.#scrollToCell(cell.sheetId, cell))
    }
    if (item.type === 'sheet_note') return this.#scrollToCell(item.sheetId, item)
    if (!(await this.#showSheet(item.sheetId))) return false
    if (item.type !== 'sheet_drawing') return true
    void this.hot.scrollToDrawing(item.drawingId)
    return Boolean(this.#drawings?.findDrawing(item.drawingId))
  }

  get #drawings(): DrawingGridPlugin | undefined {
    return this.hot.getPlugin('orliDrawingController')
  }

  /** A sheet of which only the top has come lacks rows, but no columns. */
  async #scrollToCell(sheetId: string, { row, col }: Coord): Promise<boolean> {
    if (!(await this.#showSheet(sheetId))) return false
    void this.hot.scrollToRange(row, col)
    return row < (this.hot.sheet?.countLines('row') ?? 0)
  }

  /** Answers whether there is such a sheet: without one the grid would show none at all. */
  async #showSheet(sheetId: string): Promise<boolean> {
    if (!this.getWorkbook()?.hasSheet(sheetId)) return false
    await this.hot.setActiveSheet(sheetId)
    return true
  }

  #findComment(commentId: string) {
    return this.getWorkbook()?.getCommentStore()?.getCommentById(commentId)
  }

  /** Comments are looked up each time, since they move with their cells. */
  #listMarkedCells(sheetId: string): Coord[] {
    return this.highlights.value.flatMap(item => {
      if (item.type !== 'sheet_note' && item.type !== 'comment') return []
      const cell = item.type === 'comment' ? this.#findComment(item.commentId) : item
      return cell?.sheetId === sheetId ? cell : []
    })
  }

  #showBlocks(): void {
    const { sheetId = '' } = this.hot
    this.cellHighlightHandler.showBlocks(this.#listMarkedCells(sheetId))
    const drawings = this.#drawings
    const bounds = (this.getDrawingHighlightBySheet(sheetId) ?? []).flatMap(({ drawingId }) => {
      const bound = drawings?.getDrawingViewBound(drawingId)
      return bound ? { x: bound.left, y: bound.top, width: bound.width, height: bound.height } : []
    })
    this.imageHighlightHandler.showDivBlocks(bounds)
  }
}
