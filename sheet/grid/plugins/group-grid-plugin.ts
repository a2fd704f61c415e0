/*
 * Turns a mouse release beside the headers into the folding or unfolding of a group of rows or
 * columns. The point is first resolved to a level and a line of the group, and the workbook's
 * action then makes the change. The group's range is read before that action is awaited, and the
 * selection changes only after it has reported success.
 */
import type { Axis, Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { headerIndex } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { findPressedGroup, type PressedGroup } from './group-button.ts'

/** Folds and unfolds groups by the buttons beside the headers, where the workbook can be changed. */
export class GroupGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliGroup'

  override initHook(): void {
    this.hot.addHook('afterOnGroupMouseUp', (_, event, cell) => void this.#onPress(event, cell))
  }

  async expandGroup(axis: Axis, index: number, level: number): Promise<void> {
    const sheet = this.getSheet()!
    const { start, end } = sheet.getGroupPlugin()!.getGroupRangeWithLevel(axis, index, level)
    if (!(await this.hot.getAction()?.expandGroup?.(sheet.sheetId, axis, index, level))) return
    this.hot.selectRanges([sheet.getLineRange(axis, start, end).toArray()], 'from')
  }

  /** The selection moves out of what is hidden. */
  async collapseGroup(axis: Axis, index: number, level: number): Promise<void> {
    const sheet = this.getSheet()!
    const { start, end } = sheet.getGroupPlugin()!.getGroupRangeWithLevel(axis, index, level)
    // A normalized copy from before the folding, whose corners can be changed below without
    // touching the live range.
    const selected = this.hot.getSelectedRange()?.clone().normalize()
    const isDone = await this.hot.getAction()?.collapseGroup?.(sheet.sheetId, axis, index, level)
    if (!isDone || !selected) return
    // -1 where the group is the whole sheet. `selectRanges` then takes the first line.
    const beside = end + 1 < sheet.countLines(axis) ? end + 1 : start - 1
    // With rows 3 to 5 folded among 10, a selection of 4 to 8 becomes 6 to 8. One that lies wholly
    // inside the group ends up on row 6 alone.
    for (const corner of [selected.from, selected.to]) {
      if (corner[axis] >= start && corner[axis] <= end) corner[axis] = beside
    }
    this.hot.selectRanges([selected.toArray()])
  }

  async #onPress(event: MouseEvent, { row, col }: Coord): Promise<void> {
    // An index below `headerIndex` means the strip beside the headers. Where both are below it, no
    // axis can be told.
    const isCorner = row < headerIndex && col < headerIndex
    if (isCorner || this.hot.isReadonly() || isContextClick(event)) return
    const axis = col < headerIndex ? 'row' : 'col'
    const pressed = this.findPressed(event, axis, axis === 'row' ? row : col)
    if (!pressed) return
    const { index, level } = pressed
    await (pressed.isFolded
      ? this.expandGroup(axis, index, level)
      : this.collapseGroup(axis, index, level))
  }

  protected findPressed(event: MouseEvent, axis: Axis, index: number): PressedGroup | null {
    const { renderer } = this.getView()
    const levels = renderer.getGroupInfo(axis, index)
    const header = renderer.getHeaderBound(axis, index)
    if (!levels || !header) return null
    const { x, y } = this.getView().getViewPoint(event)
    // Header bounds are in px at zoom 1, so the point is scaled back: at zoom 2, 90 px in the view
    // is 45 here.
    const zoom = this.hot.getZoomLevel()
    return findPressedGroup(axis, index, levels, header, { x: x / zoom, y: y / zoom })
  }
}
