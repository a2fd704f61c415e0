/*
 * Puts working grids into the page for tests and drives them with DOM events. `openGrid` builds a
 * read-only workbook, the bridges and the grid, and returns helpers that turn cells and key names
 * into events on the root element and ranges into labels. Opened grids gather in a list shared by
 * the module, and they stay in the page until `closeGrids` is called.
 */
import { LocalDataBridge } from '../../bridge/local-data-bridge.ts'
import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import { BridgeNotifier } from '../../model/workbook/bridge-notifier.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { ViewerUIBridge } from '../engine/viewer-ui-bridge.ts'
import { GridInstance } from '../grid-instance.ts'
import { GRID_PLUGINS } from '../grid-plugins.ts'

/** px of headers and cells that say nothing else */
const sizes = { header: { row: 25, col: 50 }, cell: { row: 21, col: 101 } } as const

export interface TestGrid {
  readonly grid: GridInstance
  /** The middle of a cell of the unscrolled sheet, in px of the window. */
  pointAt(row: number, col: number): { readonly clientX: number; readonly clientY: number }
  mouse(type: string, cell: readonly [row: number, col: number], init?: MouseEventInit): void
  /** "Shift+ArrowDown" */
  keys(...names: string[]): void
  /** "B2:C4, D1" */
  selected(): string
  /** Of the active cell. */
  active(): string
}

/**
 * Filled by `openGrid` and emptied by `closeGrids`.
 */
const grids: GridInstance[] = []

/** A grid of 600 by 400 px at the corner of the page, showing the first sheet. */
export function openGrid(...sheets: readonly SheetSnapshot[]): TestGrid {
  const root = document.createElement('div')
  root.style.cssText = 'position: fixed; left: 0; top: 0; width: 600px; height: 400px'
  document.body.append(root)
  const titles = sheets.map((sheet, at) => [`Sheet${at + 1}`, sheet] as const)
  const workbook = createWorkbook(Object.fromEntries(titles), { plugins: SHEET_PLUGINS })
  workbook.setReadonly(true)
  const uiBridge = new ViewerUIBridge({}, { onCurrentChanged() {} })
  const bridge = new LocalDataBridge(workbook)
  // The notifier takes both bridges, so it has to wait until they exist.
  workbook.setNotifier(new BridgeNotifier(bridge, uiBridge))
  workbook.setCurrent('sh_1')
  const grid = new GridInstance(root, GRID_PLUGINS, uiBridge)
  grids.push(grid)
  grid.observe({ dataBridge: bridge })
  grid.updateSheet()

  const pointAt = (row: number, col: number) => {
    // Row 1, column 2 gives y = 25 + 21 * 1.5 = 56.5 and x = 50 + 101 * 2.5 = 302.5. An index of
    // -1 gives the middle of a header. This holds only for lines of default size, and counts on
    // the root being at the window's corner.
    const at = (axis: 'row' | 'col', index: number) =>
      index < 0 ? sizes.header[axis] / 2 : sizes.header[axis] + sizes.cell[axis] * (index + 0.5)
    return { clientX: at('col', col), clientY: at('row', row) }
  }
  return {
    grid,
    pointAt,
    mouse(type, [row, col], init) {
      // `init` is spread after the place, so a test can override the coordinates. The target is
      // the root itself, so the cell is told by the coordinates alone.
      const place = pointAt(row, col)
      root.dispatchEvent(
        new MouseEvent(type, { bubbles: true, cancelable: true, ...place, ...init }),
      )
    },
    keys(...names) {
      for (const name of names) {
        // Reversed, the key comes first and the modifiers follow in whatever order:
        // "Ctrl+Shift+ArrowDown" gives ArrowDown with both flags.
        const [key, ...modifiers] = name.split('+').reverse()
        const init = { shiftKey: modifiers.includes('Shift'), ctrlKey: modifiers.includes('Ctrl') }
        root.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, key: key!, ...init }))
      }
    },
    selected: () => grid.getMultiSelectedRange().map(toLabel).join(', '),
    // Needs an active cell, or `toLabel` fails on null.
    active: () => toLabel(grid.getHighlightRange()!),
  }
}

export function closeGrids(): void {
  // `splice(0)` empties the list as it hands the grids over, so a second call finds nothing to
  // destroy.
  for (const grid of grids.splice(0)) {
    grid.destroy()
    grid.rootElement.remove()
  }
}

/**
 * Using corners instead of `from` and `to` makes the label the same whichever way the range was
 * dragged.
 */
function toLabel(range: SheetRange): string {
  const [from, to] = [range.getTopLeftCorner(), range.getBottomRightCorner()] as [Coord, Coord]
  return range.isSingle() ? coordToLabel(from) : `${coordToLabel(from)}:${coordToLabel(to)}`
}
