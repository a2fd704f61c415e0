import { tableCellState } from '#office/schema/node-state.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { isFirstSegment } from '#office/view/core/pm-element/segments.ts'
import { keepFirstMeasures } from '../blocks-ahead.ts'
import type { Filler } from './block-filler.ts'
import { FillResult, type Fit, fits, Need, type NeedType, type RowCut } from './fit.ts'
import type { SpaceFiller } from './space-filler.ts'
import { addSegment, type PlaceAdded, type Split } from './split-element.ts'

/** Cells stand side by side: each has the whole space, and a row is cut through all of them. */
export class TableRowFiller implements Filler<RowCut> {
  readonly #spaceFiller: SpaceFiller

  constructor(spaceFiller: SpaceFiller) {
    this.#spaceFiller = spaceFiller
  }

  measure(row: Element, space: number, need: NeedType): Fit {
    const isWhole = fits(heightOf(row), space)
    const element = new PmElement(row)
    // The rows below may have the room that cells over several rows need, but these have to begin here.
    const isForced = need === Need.SOMETHING
    if (isWhole && (isForced || !element.getData('table_row_spans'))) return FillResult.ALL
    const minimum = element.getData('table_row_min_height') ?? 0
    if (!isForced && !fits(minimum, space)) return FillResult.NONE
    this.#spaceFiller.provideContent(row)

    const cells = new Map<Element, Fit>()
    let isCut = false
    for (const cell of row.children) {
      if (!isVisible(cell)) continue
      const fit = this.#spaceFiller.measure(cell, space, need)
      if (fit === FillResult.NONE) return fit
      cells.set(cell, fit)
      // Cells over several rows may go on in the next one, which is no reason to cut this one.
      isCut ||= fit !== FillResult.ALL && (cell as HTMLTableCellElement).rowSpan === 1
    }
    if (isWhole) return FillResult.ALL
    // The row itself fits, but a cell from above that ends here doesn't.
    const ownHeight = element.getData('table_row_height') ?? 0
    const isStretched = element.getContentHeight() > ownHeight
    return isCut || isStretched ? { cells } : FillResult.ALL
  }

  cut(row: Element, { cells }: RowCut, place?: PlaceAdded): Split {
    keepFirstMeasures(row)
    const isFirst = isFirstSegment(row)
    const added = addSegment(row, isFirst ? 'after' : 'before', place)
    const add = (part: Element) => added.append(part)
    for (const cell of [...row.children]) {
      const fit = cells.get(cell) ?? FillResult.ALL
      const placeCell = isFirstSegment(cell) === isFirst ? add : undefined
      const { front, rest } = this.#spaceFiller.cut(cell, fit, placeCell)
      const moved = isFirst ? rest : front
      if (moved.parentElement !== added) add(moved)
    }
    new PmElement(row).updateContentSize()
    new PmElement(added).updateContentSize()
    return isFirst ? { front: row, rest: added } : { front: added, rest: row }
  }
}

function isVisible(cell: Element): boolean {
  const node = peekRecord(cell)?.node
  return node?.is('TableCell') === true && tableCellState(node).display !== false
}
