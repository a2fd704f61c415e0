import type { Axis, Coord } from '../range/coord.ts'
import { type LabelCoord, rangeToBound } from './coord-labels.ts'
import { isSameSheetName, toSheetPrefix } from './labels.ts'
import type { ReferenceToken } from './range-group-token.ts'
import type { CellRangeRef } from './references.ts'
import {
  getParts,
  lostReference,
  rewriteReferences,
  writeParts,
  writeReference,
} from './rewrite-references.ts'

/** Edges of a block of cells, all inside. */
interface Box {
  top: number
  left: number
  bottom: number
  right: number
}

type Side = keyof Box

/** A move of cells as it shows in one formula. */
interface CellMove {
  readonly source: Box
  readonly target: Box
  readonly sourceSheet: string | undefined
  readonly targetSheet: string | undefined
  readonly delta: Coord
  /** The only direction in which the cells went. Null when they went down and to the side at once, or nowhere. */
  readonly axis: Axis | null
  /** A reference that holds one edge of the source follows that edge. */
  readonly keepMovingPart: boolean
  /** The sheet of the formula, or the one that it was on */
  readonly ownSheet: string | undefined
  /** The formula is one of the moved cells, and came to another sheet. */
  readonly formulaMovedAlong: boolean
}

/** The formula after the cells of the range were discarded. */
export function removeFormulaRange(
  formula: string,
  range: CellRangeRef,
  currentSheetName?: string,
): string {
  const removed = toBox(range)
  return rewriteReferences(formula, token => {
    const sheet = token.getSheetName() ?? currentSheetName
    if (!token.isCellRange() || !isSameSheetName(sheet, range.shName ?? currentSheetName)) {
      return token.getText()
    }
    const box = getBox(token)
    return coverReference(token, box, removed, side => isSideIn(box, side, removed))
  })
}

/**
 * The formula after the cells of `source` were moved to `target`. `formulaMovedAlong` tells that the
 * formula is one of them and came to another sheet. With `keepMovingPart` a reference that holds one edge
 * of the source follows that edge.
 */
export function changeFormulaRange(
  formula: string,
  source: CellRangeRef,
  target: CellRangeRef,
  currentSheetName?: string,
  formulaMovedAlong = false,
  keepMovingPart = false,
): string {
  const delta = {
    row: target.from.row - source.from.row,
    col: target.from.col - source.from.col,
  }
  const isStraight = (delta.row === 0) !== (delta.col === 0)
  const move: CellMove = {
    source: toBox(source),
    target: toBox(target),
    sourceSheet: source.shName ?? currentSheetName,
    targetSheet: target.shName ?? currentSheetName,
    delta,
    axis: isStraight ? (delta.row === 0 ? 'col' : 'row') : null,
    keepMovingPart,
    ownSheet: currentSheetName,
    formulaMovedAlong,
  }
  return rewriteReferences(formula, token => moveReference(token, move))
}

function moveReference(token: ReferenceToken, move: CellMove): string {
  if (!token.isCellRange()) return token.getText()
  const { sourceSheet, targetSheet, ownSheet, formulaMovedAlong } = move
  const prefix = token.getFullSheetName()
  const sheet = token.getSheetName() ?? ownSheet
  const box = getBox(token)

  const isOfSource = isSameSheetName(sheet, sourceSheet)
  if (isOfSource && isInside(box, move.source)) {
    const isOwnSheet = prefix === '' && targetSheet === ownSheet
    const newPrefix = formulaMovedAlong || isOwnSheet ? '' : toSheetPrefix(targetSheet)
    return newPrefix + writeParts(getParts(token).map(part => shift(part, move.delta)))
  }
  if (formulaMovedAlong && prefix === '') return toSheetPrefix(sourceSheet) + token.getValue()
  if (isSameSheetName(sheet, targetSheet)) {
    if (isOfSource && holdsEdge(box, move)) return stretchReference(token, box, move)
    const gap = findClosedGap(move)
    if (gap) return coverReference(token, box, gap, side => isSideIn(box, side, gap))
    return coverReference(token, box, move.target, side => isCovered(box, side, move, isOfSource))
  }
  return prefix + token.getValue()
}

function toBox({ from, to }: CellRangeRef): Box {
  return { top: from.row, left: from.col, bottom: to.row, right: to.col }
}

function getBox(token: ReferenceToken): Box {
  const { top = 0, left = 0, bottom = 0, right = 0 } = rangeToBound(token.getValue())
  return { top, left, bottom, right }
}

function isInside(inner: Box, outer: Box): boolean {
  return isCellIn(inner.top, inner.left, outer) && isCellIn(inner.bottom, inner.right, outer)
}

function isCellIn(row: number, col: number, { top, left, bottom, right }: Box): boolean {
  return top <= row && row <= bottom && left <= col && col <= right
}

/** The corners at both ends of a side. */
function getSideCorners(box: Box, side: Side): [Coord, Coord] {
  const { top, left, bottom, right } = box
  if (side === 'top' || side === 'bottom') {
    return [
      { row: box[side], col: left },
      { row: box[side], col: right },
    ]
  }
  return [
    { row: top, col: box[side] },
    { row: bottom, col: box[side] },
  ]
}

function isSideIn(box: Box, side: Side, area: Box): boolean {
  return getSideCorners(box, side).every(({ row, col }) => isCellIn(row, col, area))
}

const oppositeSides: Record<Side, Side> = {
  top: 'bottom',
  bottom: 'top',
  left: 'right',
  right: 'left',
}

/** The reference without the cells that the area took, for each side that it covers. */
function coverReference(
  token: ReferenceToken,
  box: Box,
  area: Box,
  isTaken: (side: Side) => boolean,
): string {
  const holdsFirst = isCellIn(box.top, box.left, area)
  const holdsLast = isCellIn(box.bottom, box.right, area)
  if (holdsFirst && holdsLast) return lostReference
  if (!holdsFirst && !holdsLast) return token.getText()

  const rest = { ...box }
  for (const side of ['top', 'bottom', 'left', 'right'] as const) {
    if (!isTaken(side)) continue
    const inwards = side === 'top' || side === 'left' ? 1 : -1
    rest[side] = area[oppositeSides[side]] + inwards
  }
  const parts = getParts(token).map(part => ({
    ...part,
    row: Math.min(Math.max(part.row!, rest.top), rest.bottom),
    col: Math.min(Math.max(part.col!, rest.left), rest.right),
  }))
  return writeReference(token, parts)
}

/**
 * The removed cells that others moved up or left to close. There may be more of them than of those that
 * came: it isn't the target that is gone, but all from there to where the others stood.
 */
function findClosedGap({ source, target, axis, keepMovingPart }: CellMove): Box | undefined {
  if (!keepMovingPart || !axis) return undefined
  return axis === 'row'
    ? { ...target, bottom: source.top - 1 }
    : { ...target, right: source.left - 1 }
}

/** Whether the cells that arrived took the side from a reference that they didn't come out of. */
function isCovered(box: Box, side: Side, move: CellMove, isOneSheet: boolean): boolean {
  const { source, target } = move
  const isBeyond =
    side === 'top' || side === 'left' ? target[side] < box[side] : target[side] > box[side]
  const comesFromSource =
    isOneSheet && getSideCorners(box, side).some(({ row, col }) => isCellIn(row, col, source))
  return isBeyond && isSideIn(box, side, target) && !comesFromSource
}

/** Whether the source has a whole edge of the reference, one that the move shifts towards or away from the other. */
function holdsEdge(box: Box, { source, axis }: CellMove): boolean {
  if (!axis) return false
  const sides: Side[] = axis === 'row' ? ['top', 'bottom'] : ['left', 'right']
  return sides.some(side => isSideIn(box, side, source))
}

/** The edge that moved takes the reference with it. */
function stretchReference(token: ReferenceToken, box: Box, move: CellMove): string {
  const { source, target } = move
  const [start, end] =
    move.axis === 'row' ? (['top', 'bottom'] as const) : (['left', 'right'] as const)
  // The last edge moves as the first one does, seen from the other end of the sheet.
  const isForward = isCellIn(box.top, box.left, source)
  const read = (area: Box): [number, number] =>
    isForward ? [area[start], area[end]] : [-area[end], -area[start]]
  const [first, last] = stretchSpan(read(box), read(source), read(target), move.keepMovingPart)

  const bound = { ...rangeToBound(token.getValue()) }
  bound[start] = isForward ? first : -last
  bound[end] = isForward ? last : -first
  return writeReference(token, [
    { row: bound.top, col: bound.left, isRowAbs: bound.isTopAbs, isColAbs: bound.isLeftAbs },
    {
      row: bound.bottom,
      col: bound.right,
      isRowAbs: bound.isBottomAbs,
      isColAbs: bound.isRightAbs,
    },
  ])
}

/** All are [first, last]; the first line of the reference lies in the source. */
function stretchSpan(
  [first, last]: readonly [number, number],
  [sourceFirst, sourceLast]: readonly [number, number],
  [targetFirst, targetLast]: readonly [number, number],
  keepMovingPart: boolean,
): [number, number] {
  const moved = first + targetFirst - sourceFirst
  if (keepMovingPart) return [moved, Math.max(last, targetLast)]
  // Away from the lines that stayed: the reference still begins with what moved.
  if (targetFirst < sourceFirst) return [moved, last]
  // The first line that stayed.
  const next = sourceLast + 1
  // Beyond the reference: it has only what stayed.
  if (targetFirst > last) return [next, last]
  // Onto lines of the reference, and perhaps beyond its end.
  const newLast = Math.max(last, targetLast)
  if (first === sourceFirst) return [Math.min(targetFirst, next), newLast]
  return [targetLast >= last ? next : moved, newLast]
}

function shift(part: LabelCoord, delta: Coord): LabelCoord {
  return { ...part, row: part.row! + delta.row, col: part.col! + delta.col }
}
