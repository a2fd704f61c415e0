import { compareAlike } from '../../evaluate/comparator.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'
import { createWildcard, hasWildcard } from '../conditions/wildcard.ts'
import type { IndexKey, ValueList } from '../value-index.ts'
import type { VectorIndexes } from '../vector-indexes.ts'

export const MatchMode = {
  Exact: 0,
  /** The same, else the smallest greater value. */
  NextGreater: 1,
  /** The same, else the greatest smaller value. */
  NextLittler: -1,
  /** The same, the target's "*" and "?" standing for any characters. */
  Wildcard: 2,
} as const
export type MatchMode = (typeof MatchMode)[keyof typeof MatchMode]

export const SearchMode = {
  Linear: 1,
  ReversedLinear: -1,
  /** Through halves of an ascending list. */
  Binary: 2,
  /** Through halves of a descending one. */
  ReversedBinary: -2,
} as const
export type SearchMode = (typeof SearchMode)[keyof typeof SearchMode]

export function isMatchMode(value: number): value is MatchMode {
  return Object.values<number>(MatchMode).includes(value)
}

export function isSearchMode(value: number): value is SearchMode {
  return Object.values<number>(SearchMode).includes(value)
}

export function isBinary(mode: SearchMode): boolean {
  return mode === SearchMode.Binary || mode === SearchMode.ReversedBinary
}

/** One row or column that is searched. */
export interface SearchVector extends ValueList {
  /**
   * The nearest place in the direction, this one included, that may hold a value. May lie beyond the ends. Vectors without
   * it are looked at place by place.
   */
  findHeld?(at: number, step: 1 | -1): number
  readonly indexes?: VectorIndexes | undefined
}

/** A value, and where it is searched. */
interface Search {
  readonly target: unknown
  readonly matchMode: MatchMode
  readonly vector: SearchVector
  readonly budget: WorkBudget
}

/**
 * The place of a value in a list, or -1. Without a search mode the list must be ascending for
 * `NextLittler` and descending for `NextGreater`.
 */
export function lookupIndex(
  target: unknown,
  matchMode: MatchMode,
  vector: SearchVector,
  context: EvalContext,
  searchMode?: SearchMode,
): number {
  const key = getLookupKey(target)
  // Errors and empty cells have no place in any order, so nothing is like them.
  if (key === undefined) return -1
  const search: Search = { target, matchMode, vector, budget: context.budget }
  const mode = searchMode ?? defaultSearchModes[matchMode]
  if (isBinary(mode)) {
    const isAscending = mode === SearchMode.Binary
    // Of equal values, a search with a mode finds the first in an ascending list and the last in a descending one. Without
    // a mode it is the other way round.
    const prefersFirst = isAscending === (searchMode !== undefined)
    return searchHalves(search, isAscending, prefersFirst)
  }
  if (matchMode === MatchMode.NextGreater || matchMode === MatchMode.NextLittler) {
    return searchNearest(search, mode)
  }
  if (
    matchMode === MatchMode.Wildcard &&
    typeof target === 'string' &&
    hasWildcard(target, context)
  ) {
    const matches = createWildcard(target, context)
    return find(search, mode, value => typeof value === 'string' && matches(value))
  }
  // Some searches take empty cells for empty texts and others don't, so no index can tell those.
  if (mode === SearchMode.Linear && vector.indexes && key !== '') {
    return vector.indexes.lookups.findFirst(key, vector)
  }
  return find(search, mode, value => getLookupKey(value) === key)
}

/** Exact searches find the values of the same key. */
export function getLookupKey(value: unknown): IndexKey | undefined {
  if (typeof value === 'string') return value.toLowerCase()
  return typeof value === 'number' || typeof value === 'boolean' ? value : undefined
}

const defaultSearchModes: Readonly<Record<MatchMode, SearchMode>> = {
  [MatchMode.Exact]: SearchMode.Linear,
  [MatchMode.Wildcard]: SearchMode.Linear,
  [MatchMode.NextLittler]: SearchMode.Binary,
  [MatchMode.NextGreater]: SearchMode.ReversedBinary,
}

function searchHalves(search: Search, isAscending: boolean, prefersFirst: boolean): number {
  const { target, matchMode, vector } = search
  const direction = isAscending ? 1 : -1
  const length = vector.getLength()
  const compare = (at: number) => direction * compareLookupValues(vector.getValue(at), target)
  let found = -1
  let low = 0
  let high = length - 1
  while (low <= high) {
    const middle = Math.floor((low + high) / 2)
    // An empty cell or one of another kind can't tell on which side the target is; the value before it can.
    const at = skipOthers(search, middle, -1, low - 1)
    const order = at < low ? -1 : compare(at)
    if (order === 0) found = at
    if (order > 0 || (order === 0 && prefersFirst)) high = at - 1
    else low = middle + 1
  }
  if (found !== -1 || matchMode === MatchMode.Exact) return found
  // The next smaller value stands before the target's place in an ascending list, and behind it in a descending one.
  if ((matchMode === MatchMode.NextLittler) === isAscending) return skipOthers(search, high, -1, -1)
  const after = skipOthers(search, low, 1, length)
  return after < length ? after : -1
}

/**
 * The next place, from `from` on, with a value of the target's kind: a heading above numbers is no part of their order.
 * Where no place before `end` has one, the result is `end`.
 */
function skipOthers(
  { target, vector, budget }: Search,
  from: number,
  step: 1 | -1,
  end: number,
): number {
  // Most of a long list may be empty, and where its middle is as well, half of it would be walked each time.
  const findNext = (at: number) => {
    const held = vector.findHeld?.(at, step) ?? at
    return (held - end) * step < 0 ? held : end
  }
  let at = findNext(from)
  while (at !== end && typeof vector.getValue(at) !== typeof target) {
    budget.spend(1)
    at = findNext(at + step)
  }
  return at
}

/** The list needs no order. The match mode serves as a sign: 1 looks above the target, -1 below. */
function searchNearest(search: Search, mode: SearchMode): number {
  const { target, matchMode } = search
  let nearest = -1
  let nearestValue: unknown
  const same = find(search, mode, (value, at) => {
    if (typeof value !== typeof target) return false
    const order = matchMode * compareLookupValues(value, target)
    if (order === 0) return true
    if (order > 0 && (nearest === -1 || matchMode * compareLookupValues(value, nearestValue) < 0)) {
      nearest = at
      nearestValue = value
    }
    return false
  })
  return same === -1 ? nearest : same
}

function find(
  { vector, budget }: Search,
  mode: SearchMode,
  test: (value: unknown, at: number) => boolean,
): number {
  const length = vector.getLength()
  let count = 0
  let found = -1
  while (found === -1 && count < length) {
    budget.spend(1)
    const at = mode > 0 ? count : length - 1 - count
    if (test(vector.getValue(at), at)) found = at
    count++
  }
  return found
}

/** Both are of one kind. */
function compareLookupValues(element: unknown, target: unknown): number {
  return compareAlike(getLookupKey(element)!, getLookupKey(target)!)
}
