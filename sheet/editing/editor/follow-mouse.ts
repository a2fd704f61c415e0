import type { GridInstance } from '../../grid/grid-instance.ts'
import { disableViewEvent } from '../../grid/input/view-event.ts'
import type { FormulaPlace, ReferencePicker } from './formula/reference-picker.ts'

/** What `followMouse` needs of the editor */
interface PressedEditor {
  /** Null while no cell is edited */
  getEdited(): FormulaPlace | null
  /** Whether the target is in the cell's input or in the formula bar */
  isInText(target: EventTarget | null): boolean
  /** Gives the focus back to a formula that has lost it. */
  returnToFormula(): void
  finishEditing(): Promise<void>
}

/** In the text the mouse is the browser's. On cells it picks references for a formula, or ends the edit. */
export function followMouse(
  grid: GridInstance,
  picker: ReferencePicker,
  editor: PressedEditor,
): void {
  const press = (event: MouseEvent, edited: FormulaPlace) => {
    const { view } = grid
    const isInGrid = view.isEventInView(event)
    const isAdding = event.ctrlKey || event.metaKey
    const cell = isInGrid && event.button === 0 ? view.getCoordFromEvent(event) : null
    if (cell) editor.returnToFormula()
    if (cell && picker.press(cell, edited, isAdding)) {
      // Without this the input would lose the focus.
      event.preventDefault()
      disableViewEvent(event)
      grid.runHooks('afterFormulaSelect', picker.getDragged(edited)!)
    } else {
      void editor.finishEditing()
    }
  }

  grid.addHook('onTargetMouseDown', (_, event) => {
    const edited = editor.getEdited()
    if (editor.isInText(event.target)) disableViewEvent(event)
    else if (edited && !isInCompanion(grid, event.target)) press(event, edited)
  })

  grid.addHook('onTargetMouseOver', (_, event) => {
    const edited = editor.getEdited()
    if (!picker.isDragging || !edited) return
    disableViewEvent(event)
    const { view } = grid
    // Outside, the cells scroll, and those that come into view are picked.
    if (view.isEventInView(event)) picker.dragTo(view.getCoordFromEvent(event), edited)
  })

  grid.addHook('onTargetMouseUp', (_, event) => {
    if (picker.isDragging || editor.isInText(event.target)) disableViewEvent(event)
    picker.finish()
  })
}

/**
 * What the host shows for the edit, such as its date picker, is marked as part of it. What the press has removed from
 * the page was such a thing, too.
 */
function isInCompanion({ rootElement }: GridInstance, target: EventTarget | null): boolean {
  if (!(target instanceof Element) || rootElement.contains(target)) return false
  return !target.isConnected || target.closest('.orli-sh-editor-comp') !== null
}
