/*
 * Checks that a drawing's place survives every change of form and that equality looks at the form
 * too. The converter comes from a real grid zoomed to 1.5, yet takes and gives px at zoom 1.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { isSameDrawingPosition } from '../../model/plugin/compare-positions.ts'
import {
  DrawingAnchorType,
  type DrawingPosition,
  isDrawingPosition,
} from '../../model/plugin/drawing-position.ts'
import { closeGrids, openGrid } from '../testing/open-grid.ts'

const { Absolute, OneAnchor, TwoAnchor } = DrawingAnchorType

afterEach(closeGrids)

/** Cells are 101 by 21 px; row 3 is hidden. */
function openConverter() {
  const { grid } = openGrid({ rowCount: 50, rows: { 3: { hidden: true } } })
  grid.setZoomLevel(1.5)
  return grid.view.viewport.drawingPositions
}

describe('the place of a drawing', () => {
  const box = { top: 30, left: 110, width: 200, height: 50 }
  const from = { row: 1, col: 1, rowOffset: 9, colOffset: 9 }
  // One box in three forms. Column 1 begins at 101 and row 1 at 21, so offsets of 9 give left 110
  // and top 30. Hidden row 3 leaves row 4 at 63: 63 + 17 is the bottom, 80, and 303 + 7 the right,
  // 310.
  const places: DrawingPosition[] = [
    { type: Absolute, ...box },
    { type: OneAnchor, from, width: 200, height: 50 },
    { type: TwoAnchor, from, to: { row: 4, col: 3, rowOffset: 17, colOffset: 7 } },
  ]

  it('is the same in every form, at any zoom', () => {
    const converter = openConverter()
    for (const place of places) {
      const forms = [Absolute, OneAnchor, TwoAnchor].map(type =>
        converter.toPositionOfType(place, type),
      )
      expect(forms).toEqual(places)
      // Compares by identity: a position already of the wanted type must come back itself, not as
      // a copy.
      expect(forms).toContain(place)
    }
    expect(converter.toPositionOfType(box, OneAnchor)).toEqual(places[1])
    // The key exists, so the null isn't replaced by Absolute as a missing type would be.
    const untyped = { ...box, type: null } as unknown as DrawingPosition
    expect(() => converter.toPositionOfType(untyped, OneAnchor)).toThrow('not a DrawingPosition')
  })

  it('is equal only to the same form with the same numbers', () => {
    const isSame = (one: number, other: number) =>
      isSameDrawingPosition(places[one]!, structuredClone(places[other]!))
    const all = [0, 1, 2]
    expect(all.map(one => all.filter(other => isSame(one, other)))).toEqual([[0], [1], [2]])
    const moved = { ...places[2]!, to: { ...from, colOffset: 8 } } as DrawingPosition
    expect(isSameDrawingPosition(places[2]!, moved)).toBe(false)
    expect([{ type: 0 }, { type: null }, {}].map(isDrawingPosition)).toEqual([true, false, false])
  })

  // Row 1 spans 21 to 42, which cuts 21 + 900 to 42. Row 3 begins and ends at 63.
  it.each([
    ['ends with a cell that is smaller than it says', 1, 900, 42],
    ['falls together in a hidden row', 3, 10, 63],
  ])('%s', (_, row, rowOffset, y) => {
    const anchor = { row, col: 0, rowOffset, colOffset: 0 }
    expect(openConverter().relativeOffsetToAbsolute(anchor).y).toBe(y)
  })
})
