import { type Axis, axes, type Coord } from '../range/coord.ts'
import { isInSection, type MoveSections } from '../range/move-sections.ts'
import { indexAfterMove } from '../range/span.ts'
import type { LabelCoord } from './coord-labels.ts'
import { isSameSheetName } from './labels.ts'
import { isReferenceToken, type ReferenceToken } from './range-group-token.ts'
import { getParts, lostReference, rewriteReferences, writeReference } from './rewrite-references.ts'
import type { FormulaToken } from './tokens.ts'

/** Lines that came in or, where `delta` is negative, went, or the way that a formula is copied. */
export interface FormulaChange {
  /** A number counts in the directions that `start` names. */
  readonly delta: number | Partial<Coord>
  /** The first line that moves, or goes. */
  readonly start?: Partial<Coord>
  /** References without "$" stay as they are. */
  readonly keepsRelative?: boolean
}

interface AxisChange {
  readonly axis: Axis
  readonly delta: number
  readonly start: number
  readonly keepsRelative: boolean
}

/**
 * The formula after rows or columns of the sheet `sheetName` came or went, wherever "$" stands. Without
 * that name: the formula as it reads when it is copied by the distance, which only moves references
 * without "$". `currentSheetName` is the formula's own sheet.
 */
export function changeFormula(
  formula: string,
  change: FormulaChange,
  sheetName?: string,
  currentSheetName?: string,
): string {
  const changes = listAxisChanges(change)
  return rewriteReferences(formula, token =>
    changeReference(token, changes, sheetName, currentSheetName),
  )
}

/** What `changeFormula` makes of one token. */
export function changeToken(
  token: FormulaToken,
  change: FormulaChange,
  sheetName?: string,
  currentSheetName?: string,
): string {
  if (!isReferenceToken(token) || !token.isRange()) return token.getText()
  return changeReference(token, listAxisChanges(change), sheetName, currentSheetName)
}

/** The formula after a move of rows or columns on the sheet `sheetName`. */
export function moveFormula(
  axis: Axis,
  formula: string,
  sections: MoveSections,
  sheetName: string,
  currentSheetName?: string,
): string {
  return rewriteReferences(formula, token => {
    if (!isSameSheetName(token.getSheetName() ?? currentSheetName, sheetName)) {
      return token.getText()
    }
    const parts = getParts(token)
    const lines = parts.map(part => part[axis]).filter(line => line !== undefined)
    if (!lines.some(line => sections.sec.some(section => isInSection(line, section)))) {
      return token.getText()
    }

    const span = { from: Math.min(...lines), to: Math.max(...lines) }
    for (const part of parts) part[axis] = indexAfterMove(part[axis]!, span, sections)
    return writeReference(token, parts)
  })
}

function listAxisChanges({ delta, start, keepsRelative = false }: FormulaChange): AxisChange[] {
  return axes
    .map(axis => {
      const isNamed = start === undefined || start[axis] !== undefined
      const distance = typeof delta === 'number' ? (isNamed ? delta : 0) : (delta[axis] ?? 0)
      return { axis, delta: distance, start: start?.[axis] ?? 0, keepsRelative }
    })
    .filter(change => change.delta !== 0)
}

function changeReference(
  token: ReferenceToken,
  changes: readonly AxisChange[],
  sheetName: string | undefined,
  currentSheetName: string | undefined,
): string {
  const isCopied = sheetName === undefined
  const isMeant = isCopied || isSameSheetName(token.getSheetName() ?? currentSheetName, sheetName)
  if (!isMeant) return token.getText()

  const parts = getParts(token)
  const lostParts = new Set<LabelCoord>()
  let isChanged = false
  for (const { axis, delta, start, keepsRelative } of changes) {
    const moving = parts.filter(part => {
      const line = part[axis]
      if (line === undefined || line < start) return false
      return isAbsolute(part, axis) ? !isCopied : !keepsRelative
    })
    for (const part of moving) {
      isChanged = true
      const line = part[axis]! + delta
      if (line >= start) {
        part[axis] = line
        continue
      }
      lostParts.add(part)
      // What is left of a range begins where the gap was, or ends before it.
      part[axis] = moving.length === parts.length ? start : start - 1
    }
  }

  if (!isChanged) return token.getText()
  const isLost = isCopied ? lostParts.size > 0 : lostParts.size === parts.length
  return isLost ? lostReference : writeReference(token, parts)
}

function isAbsolute(part: LabelCoord, axis: Axis): boolean | undefined {
  return axis === 'row' ? part.isRowAbs : part.isColAbs
}
