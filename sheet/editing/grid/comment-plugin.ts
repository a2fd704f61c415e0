/*
 * Puts a frame around one commented cell, by means of an absolutely plain element in each of the
 * four scrollable panes. `updateHighlight` stores the cell, and `updateCommentDiv` shows or hides
 * the frames, both then and after each render of the grid.
 */
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import './comment-plugin.css'

/**
 * The sheet belongs to it, as the same row and column exist in other sheets too.
 */
export interface CommentedCell extends Coord {
  readonly sheetId: string
}

/** Frames the cell whose comment is shown. */
export class CommentPlugin extends GridPlugin {
  static override readonly pluginName = 'orliComment'

  /**
   * Stays set while another sheet is shown, so the frame comes back with its own sheet.
   */
  _highlight: CommentedCell | null = null
  /** One in each pane, which cuts off what isn't its own. */
  commentDivs: readonly HTMLElement[] = []

  override initHook(): void {
    const { panes } = this.getView()
    const parents = [
      panes.scrollableTopLeft,
      panes.scrollableTopRight,
      panes.scrollableBottomLeft,
      panes.scrollableBottomRight,
    ]
    this.commentDivs = parents.map(parent => {
      const div = document.createElement('div')
      div.className = 'orli-o-sh-comment-highlight'
      div.hidden = true
      parent.append(div)
      return div
    })
    // A render can follow a change of sheet or of sizes, so the frames are placed anew.
    this.hot.addHook('afterRender', () => this.updateCommentDiv())
  }

  updateHighlight(cell: CommentedCell | null): void {
    // What is framed already may still be let go.
    if (cell && this.hot.isReadonly()) return
    this._highlight = cell
    this.updateCommentDiv()
  }

  getHighlightRange(cell: Coord): SheetRange {
    return toCellRange(this.getSheet(), cell)
  }

  updateCommentDiv(): void {
    if (this._highlight && this._highlight.sheetId === this.hot.sheetId) this.showCommentDiv()
    else this.hideCommentDiv()
  }

  /**
   * Doesn't compare sheets; `updateCommentDiv` does that first.
   */
  showCommentDiv(): void {
    if (!this._highlight) return
    const view = this.getView()
    const range = this.getHighlightRange(this._highlight)
    const { x, y, width, height } = view.getRangeViewOffset(range)
    // All get the same place and size. Note that `setViewPosition` takes y before x.
    for (const div of this.commentDivs) {
      view.setViewPosition(div, y, x)
      div.style.width = `${width}px`
      div.style.height = `${height}px`
      div.hidden = false
    }
  }

  hideCommentDiv(): void {
    for (const div of this.commentDivs) div.hidden = true
  }

  override destroy(): void {
    for (const div of this.commentDivs) div.remove()
  }
}
