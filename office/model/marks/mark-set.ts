import { emptyArray } from '../values/empty.ts'
import type { Mark } from './mark.ts'

/**
 * The marks of a piece of content, sorted by rank, one per type. Never written to: what changes a set
 * gives a new one, and the very same when there is nothing to change, so that sets are first compared
 * by identity.
 */
export type MarkSet = readonly Mark[]

type MarkOrSet = Mark | MarkSet | null | undefined

export const noMarks: MarkSet = emptyArray

function asMarks(marks: Mark | MarkSet): MarkSet {
  return isSet(marks) ? marks : [marks]
}

function isSet(marks: Mark | MarkSet): marks is MarkSet {
  return Array.isArray(marks)
}

/** Of two marks of one type the later stays. */
export function setFrom(marks: MarkOrSet): MarkSet {
  if (!marks) return noMarks
  const list = asMarks(marks)
  if (list.length === 0) return noMarks
  if (list.every((mark, i) => i === 0 || list[i - 1]!.type.rank < mark.type.rank)) return list
  const byType = new Map(list.map(mark => [mark.type, mark]))
  return [...byType.values()].sort((a, b) => a.type.rank - b.type.rank)
}

export function filterSet(marks: MarkSet, predicate: (mark: Mark) => boolean): MarkSet {
  const rest = marks.filter(mark => predicate(mark))
  return rest.length === marks.length ? marks : rest
}

export function addToSet(mark: Mark, marks: MarkSet): MarkSet {
  const { type } = mark
  for (let i = 0; i < marks.length; i++) {
    const other = marks[i]!
    if (other.type === type) {
      const merged = mergeMarks(other, mark)
      return merged === other ? marks : marks.toSpliced(i, 1, merged)
    }
    if (other.type.rank > type.rank) return marks.toSpliced(i, 0, mark)
  }
  return [...marks, mark]
}

/** The one mark that stays when a set gets a second mark of a type. */
function mergeMarks(present: Mark, added: Mark): Mark {
  const { type } = present
  if (type.supportMerge) return type.merge(present, added)
  return added.eq(present) ? present : added
}

export function removeFromSet(mark: Mark, marks: MarkSet): MarkSet {
  const { type } = mark
  for (let i = 0; i < marks.length; i++) {
    const other = marks[i]!
    if (other.type === type) {
      const rest = subtractMark(other, mark)
      if (rest === other) return marks
      return rest ? marks.toSpliced(i, 1, rest) : marks.toSpliced(i, 1)
    }
    if (other.type.rank > type.rank) break
  }
  return marks
}

function subtractMark(present: Mark, removed: Mark): Mark | null {
  const { type } = present
  if (type.supportMerge) return type.split(present, removed)
  return removed.eq(present) ? null : present
}

/** All marks of the sets; of a type that doesn't merge, the last one. */
export function mergeSet(...sets: readonly MarkOrSet[]): MarkSet {
  let merged = noMarks
  for (const marks of iterateMarksAsMarks(...sets)) {
    // From the last to the first: where an unsorted set has two of a type, its first one is added last and stays.
    merged =
      merged.length === 0
        ? setFrom(marks)
        : marks.reduceRight((set, mark) => addToSet(mark, set), merged)
  }
  return merged
}

/** What all sets have in common. */
export function intersectMarks(...sets: readonly MarkOrSet[]): MarkSet {
  const [first, ...others] = iterateMarksAsMarks(...sets)
  if (!first) return noMarks
  if (others.length === 0) return setFrom(first)

  const common = setFrom(first).flatMap(mark => {
    let shared: Mark | null = mark
    for (const marks of others) {
      const other = marks.find(({ type }) => type === mark.type)
      if (!other) return []
      if (mark.type.supportMerge) shared = mark.type.intersect(shared, other)
      else if (!mark.eq(other)) shared = null
      if (!shared) return []
    }
    return shared
  })
  return setFrom(common)
}

export function* iterateMarks(...sets: readonly MarkOrSet[]): Generator<Mark, void> {
  for (const marks of iterateMarksAsMarks(...sets)) yield* marks
}

export function* iterateMarksAsMarks(...sets: readonly MarkOrSet[]): Generator<MarkSet, void> {
  for (const marks of sets) if (marks) yield asMarks(marks)
}

export function sameSet(a: MarkSet, b: MarkSet): boolean {
  if (a === b) return true
  return a.length === b.length && a.every((mark, i) => mark.eq(b[i]!))
}

/** The set without `removed`; null when nothing goes. */
export function trimSet(
  marks: MarkSet | null | undefined,
  removed: MarkSet | null | undefined,
): MarkSet | null {
  if (!marks?.length || !removed?.length) return null
  const rest = removed.reduceRight((set, mark) => removeFromSet(mark, set), marks)
  return rest === marks ? null : rest
}
