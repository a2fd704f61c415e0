/*
 * Connects the group outlines beside the headers with the host: a context click there opens the
 * host's menu, and the methods that change groups hand the work to the grid's action and pass its
 * outcome through whenDone. Where there is no action, or it lacks the method, whenDone gets
 * undefined. Folding all groups also moves the selection, so that it doesn't end on a hidden line.
 */
import { outlineIndex } from '../../grid/geometry.ts'
import { GroupGridPlugin } from '../../grid/plugins/group-grid-plugin.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import { whenDone } from './when-done.ts'

/** Opens the host's menu for the groups beside the headers, and does what that offers. */
export class GroupMenuPlugin extends GroupGridPlugin {
  override initHook(): void {
    super.initHook()
    this.hot.addHook('afterOnGroupContextMenu', (_, event, cell) => this.#openMenu(event, cell))
  }

  /**
   * The override promises no value, so the outcome that whenDone gives is dropped here.
   */
  override async expandGroup(axis: Axis, index: number, level: number): Promise<void> {
    await whenDone(this.hot, super.expandGroup(axis, index, level))
  }

  override async collapseGroup(axis: Axis, index: number, level: number): Promise<void> {
    await whenDone(this.hot, super.collapseGroup(axis, index, level))
  }

  removeGroup(axis: Axis, index: number, level: number): Promise<boolean> {
    return whenDone(
      this.hot,
      this.hot.getAction()?.removeGroup?.(this.hot.sheetId!, axis, index, level),
    )
  }

  expandAllGroup(axis: Axis): Promise<boolean> {
    return whenDone(this.hot, this.hot.getAction()?.expandAllGroup?.(this.hot.sheetId!, axis))
  }

  removeAllGroup(axis: Axis): Promise<boolean> {
    return whenDone(this.hot, this.hot.getAction()?.removeAllGroup?.(this.hot.sheetId!, axis))
  }

  /** Each end of the selection moves out of what is hidden. */
  async collapseAllGroup(axis: Axis): Promise<boolean> {
    const sheet = this.getSheet()!
    const groups = sheet.getGroupPlugin()
    const selected = this.hot.getSelectedRange()?.clone().normalize()
    const corners = selected ? [selected.from, selected.to] : []
    // Worked out before the fold. With 10 rows and a group of rows 2 to 5, a corner in row 3 goes
    // to row 6; with a group of rows 6 to 9 nothing follows, so it goes to row 5. A line at no
    // level stays.
    const moved = corners.map(({ [axis]: line }) => {
      const level = axis === 'row' ? groups?.getRowGroupLevel(line) : groups?.getColGroupLevel(line)
      if (!groups || !level) return line
      const { start, end } = groups.getGroupRangeWithLevel(axis, line, 1)
      // There is a line before or behind: a group of all lines isn't folded, as nothing would show any more.
      return end + 1 < sheet.countLines(axis) ? end + 1 : start - 1
    })
    const isDone = await whenDone(
      this.hot,
      this.hot.getAction()?.collapseAllGroup?.(sheet.sheetId, axis),
    )
    if (!isDone || !selected) return isDone
    // The corners are the ends of the cloned range, so writing to them changes what toArray gives
    // below, while the grid's own selection is left alone until selectRanges.
    for (const [at, corner] of corners.entries()) corner[axis] = moved[at]!
    this.hot.selectRanges([selected.toArray()])
    return true
  }

  /**
   * The coordinate that equals outlineIndex tells which outline was hit: the column for groups of
   * rows, the row for groups of columns. A click beside the groups still opens the menu, but
   * without an action for a single group.
   */
  #openMenu(event: MouseEvent, { row, col }: Coord): void {
    const isCorner = row === outlineIndex && col === outlineIndex
    if (isCorner || this.hot.isReadonly()) return
    const axis = col === outlineIndex ? 'row' : 'col'
    const pressed = this.findPressed(event, axis, axis === 'row' ? row : col)
    const action = pressed && {
      level: pressed.level,
      index: pressed.index,
      expand: pressed.isFolded,
    }
    const { groupMenu } = this.hot.getUIBridge().editor
    groupMenu.show({ x: event.clientX, y: event.clientY }, axis, action)
  }
}
