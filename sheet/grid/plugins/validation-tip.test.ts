/*
 * Moves the mouse over a small sheet and checks how the validation plugin answers: when the host's
 * tip is shown or hidden, where it is placed, and whether a list's arrow counts as hovered.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'
import type { ValidationGridPlugin } from './validation-grid-plugin.ts'

afterEach(closeGrids)

const yes = { type: 'list', list: 'yes,no', showHelp: true, ranges: ['B2:B3'] }

/**
 * B2 keeps the rule and B3 breaks it. Both come after the spread, so `sheet` can't replace them.
 */
function openRules(sheet: SheetSnapshot = {}) {
  const opened = openGrid({
    ...sheet,
    validation: { v1: yes },
    cells: { 1: { 1: { v: 'yes' } }, 2: { 1: { v: 'perhaps' } } },
  })
  const { validationTip } = opened.grid.getUIBridge().editor
  return { ...opened, show: vi.spyOn(validationTip, 'show'), hide: vi.spyOn(validationTip, 'hide') }
}

it('has the host explain a rule beside a cell that keeps it', async () => {
  const { mouse, show, hide } = openRules()
  mouse('mousemove', [1, 1])
  expect(show).toHaveBeenCalledOnce()
  // The lower right corner of B2.
  expect(show.mock.calls[0]!.slice(1, 3)).toEqual([1, 1])
  // Argument 3 is the canvas; from 4 on come the right and lower edges of the cell.
  expect(show.mock.calls[0]!.slice(4)).toEqual([252, 67])
  mouse('mousemove', [2, 1])
  // B3 has the same rule, but its invalid value hides the tip.
  await vi.waitFor(() => expect(hide).toHaveBeenCalled())
  expect(show).toHaveBeenCalledOnce()
})

it('has the rule explained beside the cell of a right-to-left sheet, too', () => {
  const { mouse, show } = openRules({ rightToLeft: true })
  // 201 px from the right is about the middle of B2.
  mouse('mousemove', [1, 1], { clientX: 600 - 201 })
  // B2 lies between 151 and 252 px from the right edge.
  expect(show.mock.calls[0]!.slice(4)).toEqual([449, 67])
})

it.each([
  [12, true],
  [14, false],
])('lights the arrow of a list %i px before the edge of its cell: %s', (distance, isLit) => {
  const { grid, mouse } = openRules()
  // With 12 the mouse is at 240, with 14 at 238.
  mouse('mousemove', [1, 1], { clientX: 252 - distance })
  const plugin = grid.getPlugin('orliValidation') as ValidationGridPlugin
  expect(plugin.isHovering(1, 1)).toBe(isLit)
})
