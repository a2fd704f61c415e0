import { partsPair } from '#common/text/code-points.ts'
import type { Fragment } from './fragment.ts'
import { isText } from './is-text.ts'
import type { Node } from './node.ts'

// For editors, which compare two versions of a content; nothing here does.

export interface DifferentEnds {
  /** in the first fragment */
  readonly a: number
  /** in the second */
  readonly b: number
}

/** The first position at which the contents differ, or null. `start` is where both begin. */
export function findDiffStart(a: Fragment, b: Fragment, start: number): number | null {
  let pos = start
  for (let i = 0; ; i++) {
    const child = a.maybeChild(i)
    const other = b.maybeChild(i)
    if (!child || !other) return a.childCount === b.childCount ? null : pos
    if (child !== other) {
      if (!child.sameMarkup(other)) return pos
      const common = commonText(child, other, commonStart)
      if (common !== null) return pos + common
      if (!child.isEmpty || !other.isEmpty) {
        const inner = findDiffStart(child.content, other.content, pos + 1)
        if (inner !== null) return inner
      }
    }
    pos += child.nodeSize
  }
}

/** Where the last difference ends, or null. `end` and `otherEnd` are where the contents end. */
export function findDiffEnd(
  a: Fragment,
  b: Fragment,
  end: number,
  otherEnd: number,
): DifferentEnds | null {
  let posA = end
  let posB = otherEnd
  for (let i = 1; ; i++) {
    const child = a.maybeChild(a.childCount - i)
    const other = b.maybeChild(b.childCount - i)
    if (!child || !other) return a.childCount === b.childCount ? null : { a: posA, b: posB }
    if (child !== other) {
      if (!child.sameMarkup(other)) return { a: posA, b: posB }
      const common = commonText(child, other, commonEnd)
      if (common !== null) return { a: posA - common, b: posB - common }
      if (!child.isEmpty || !other.isEmpty) {
        const inner = findDiffEnd(child.content, other.content, posA - 1, posB - 1)
        if (inner) return inner
      }
    }
    posA -= child.nodeSize
    posB -= other.nodeSize
  }
}

/**
 * How much two different texts share at one end, in whole characters. Null for other nodes, and if only kinds of whitespace
 * differ.
 */
function commonText(a: Node, b: Node, measure: (a: string, b: string) => number): number | null {
  if (!isText(a) || !isText(b) || a.text === b.text) return null
  const textA = a.text.replace(/\s/g, ' ')
  const textB = b.text.replace(/\s/g, ' ')
  return textA === textB ? null : measure(textA, textB)
}

function commonStart(a: string, b: string): number {
  let length = 0
  while (length < a.length && length < b.length && a[length] === b[length]) length++
  return partsPair(a, length) ? length - 1 : length
}

function commonEnd(a: string, b: string): number {
  let length = 0
  while (length < a.length && length < b.length && a.at(-1 - length) === b.at(-1 - length)) length++
  return partsPair(a, a.length - length) ? length - 1 : length
}
