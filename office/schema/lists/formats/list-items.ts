import { startOfText } from '#common/text/code-points.ts'
import { findBulletPicture, formatListNumber, levelPlaceholder } from './list-formats.ts'

/** A level of a list while its items are counted. */
export interface CountedLevel {
  readonly level: number
  readonly start: number
  /** the next item's number, which `countListItem` changes */
  index: number
}

/** Counts one more item at the level: its numbers from level 0 on. */
export function countListItem(levels: readonly CountedLevel[], level: number): readonly number[] {
  const path: number[] = []
  for (const record of levels) {
    if (record.level > level) {
      record.index = record.start
      continue
    }
    // A lower level that has no item yet counts as having given its first number.
    if (record.level === level || record.index === record.start) record.index++
    path.push(record.index - 1)
  }
  return path
}

/** A piece of a marker. */
export interface MarkerPiece {
  readonly text: string
  /** that of the level whose number or bullet it is; absent for literal text */
  readonly format?: string
}

/** characters of a marker, and of its template: some numbers are whole sentences, and a file may ask for hundreds of them */
const longestText = 100

/** About as wide as the picture that is drawn in its place. */
const pictureStandIn = '■'

/**
 * Fills a marker's template. The path has the item's number in each level down to its own: with [2, 3], the template "%1.%2)"
 * gives "2.3)".
 */
export function fillMarker(
  template: string,
  levels: readonly { readonly format: string }[],
  path: readonly number[],
): MarkerPiece[] {
  const pieces: MarkerPiece[] = []
  let room = longestText
  // Every other part is the digit of a placeholder.
  for (const [index, part] of startOfText(template, longestText)
    .split(levelPlaceholder)
    .entries()) {
    const piece = index % 2 === 1 ? showLevel(Number(part) - 1, levels, path) : { text: part }
    const text = startOfText(piece.text, room)
    if (text === '') continue
    room -= text.length
    pieces.push({ ...piece, text })
  }
  return pieces
}

function showLevel(
  level: number,
  levels: readonly { readonly format: string }[],
  path: readonly number[],
): MarkerPiece {
  const format = levels[level]?.format
  const number = path[level]
  if (format === undefined || number === undefined) return { text: '' }
  const isPicture = findBulletPicture(format) !== undefined
  return { text: isPicture ? pictureStandIn : formatListNumber(format, number), format }
}

/** A marker as plain text, which has no pictures. */
export function fillListText(
  template: string,
  levels: readonly { readonly format: string }[],
  path: readonly number[],
): string {
  return fillMarker(template, levels, path)
    .filter(({ format = '' }) => findBulletPicture(format) === undefined)
    .map(({ text }) => text)
    .join('')
}
