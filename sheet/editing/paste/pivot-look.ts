/*
 * Lays the style that a pivot table gives a cell under the font, fill and borders that the copied
 * cell has itself. The grids of the copied block are walked by position, each position is looked
 * up on the sheet, and the cell's own value wins where both set one.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import type { BorderList } from '../../model/style/part-records.ts'
import type { CopiedBlock } from '../plugins/copied-block.ts'
import type { PasteFormat } from './paste-source.ts'

/**
 * Adds the look that a pivot table gives to copied cells, below their own look: the copies are in no table. Cells
 * whose table is copied too stay as they are.
 */
export function addPivotLook(
  sheet: Sheet,
  { format, rows, left }: CopiedBlock,
  copiedTables: ReadonlySet<string>,
): PasteFormat {
  // `y` and `x` count within the block: the row comes from the list `rows`, the column by counting
  // on from `left`.
  const lookAt = (y: number, x: number) => {
    const meta = sheet.getCellProperty(rows[y]!, left + x, 'pivot')
    return meta && !copiedTables.has(meta.tableId ?? '') ? (meta.style ?? null) : null
  }
  // Without any look the same object goes back. A hit also proves that `format.font` is there;
  // fill and border have to come along with it.
  const hasLook = format.font?.some((line, y) => line.some((_, x) => lookAt(y, x)))
  if (!hasLook) return format
  return {
    ...format,
    font: format.font!.map((line, y) =>
      line.map((font, x) => ({ ...lookAt(y, x)?.font, ...withoutNulls(font) })),
    ),
    fill: format.fill!.map((line, y) =>
      line.map((fill, x) => ({ ...lookAt(y, x)?.fill, ...withoutNulls(fill) })),
    ),
    border: format.border!.map((line, y) =>
      line.map((border, x) => ({ b: joinBorders(border?.b, lookAt(y, x)?.border?.b) })),
    ),
  }
}

/**
 * A null would erase the pivot value when spread over it: `{ a: null, b: 2 }` over `{ a: 1, b: 1
 * }` has to give `{ a: 1, b: 2 }`.
 */
function withoutNulls<Values extends object>(values: Values | null | undefined): Partial<Values> {
  const set = Object.entries(values ?? {}).filter(([, value]) => value !== null)
  return Object.fromEntries(set) as Partial<Values>
}

function joinBorders(
  own: BorderList | null | undefined,
  below: BorderList | null | undefined,
): BorderList | null {
  if (!own || !below) return own ?? below ?? null
  const [top, right, bottom, left] = below
  // Each side is chosen alone: own `[null, x, null, null]` over `[a, b, c, d]` gives `[a, x, c,
  // d]`.
  return [own[0] ?? top, own[1] ?? right, own[2] ?? bottom, own[3] ?? left]
}
