import type { Size } from '#common/size.ts'

/**
 * "tl->bl": the point of the floating element, then the point of its target on which it is put.
 * Nine points: corners, middles of the edges, and "c", the centre.
 */
export const ANCHOR_REGEX = /^([a-z]*)->([a-z]*)$/

/** Names of points. In "tl", the first letter is for the vertical axis, the second for the horizontal one. */
export interface Anchors {
  readonly element: string
  readonly target: string
}

/** Where each point lies, in fractions of the width and the height. */
const anchorPoints = new Map<string, readonly [x: number, y: number]>([
  ['c', [0.5, 0.5]],
  ['t', [0.5, 0]],
  ['b', [0.5, 1]],
  ['l', [0, 0.5]],
  ['r', [1, 0.5]],
  ['tl', [0, 0]],
  ['tr', [1, 0]],
  ['bl', [0, 1]],
  ['br', [1, 1]],
])

const fullNames = new Map([
  ['t', 'top'],
  ['b', 'bottom'],
  ['l', 'left'],
  ['r', 'right'],
])

export function parseAnchors(anchorSpec: string): Anchors {
  const match = ANCHOR_REGEX.exec(anchorSpec)
  if (!match) throw new Error('anchor should be xx->xx or xx->')
  return { element: match[1] ?? '', target: match[2] ?? '' }
}

export function formatAnchors({ element, target }: Anchors): string {
  return `${element}->${target}`
}

export function anchorPoint(name: string, { width, height }: Size): [x: number, y: number] {
  const point = anchorPoints.get(name)
  if (!point)
    throw new Error(`"${name}" is no anchor; anchors are ${[...anchorPoints.keys()].join(', ')}`)
  return [point[0] * width, point[1] * height]
}

export function toFullName(letter: string): string {
  return fullNames.get(letter) ?? letter
}

/**
 * "side-end", such as "top-left" for "tl->bl": the side of the element that faces the target, and the end of
 * this side at which the arrow points to the target.
 */
export function getArrowPlacement(anchorSpec: string): string {
  const { element, target } = parseAnchors(anchorSpec)
  const vertical = toFullName(element.charAt(0))
  const horizontal = toFullName(element.charAt(1))
  const besideTarget =
    element.charAt(0) === target.charAt(0) && element.charAt(1) !== target.charAt(1)
  return besideTarget ? `${horizontal}-${vertical}` : `${vertical}-${horizontal}`
}

type Axis = 'vertical' | 'horizontal'

/** For each axis, the place of its letter in a point's name, and the pairs of letters for sides that meet */
const axes = {
  vertical: { slot: 0, meeting: ['tb', 'bt'] },
  horizontal: { slot: 1, meeting: ['lr', 'rl'] },
} as const

/**
 * Whether the element stands on one side of its target on this axis, as below it in "tl->bl", and so can
 * go to the other side.
 */
export function isBesideTarget({ element, target }: Anchors, axis: Axis): boolean {
  const { slot, meeting } = axes[axis]
  return meeting.some(letters => letters === element.charAt(slot) + target.charAt(slot))
}

/** Puts the element on the target's other side: the two points trade their letters for the axis. */
export function toOtherSide({ element, target }: Anchors, axis: Axis): Anchors {
  const { slot } = axes[axis]
  const withLetter = (name: string, letter: string) =>
    slot === 0 ? letter + name.slice(1) : name.charAt(0) + letter
  return {
    element: withLetter(element, target.charAt(slot)),
    target: withLetter(target, element.charAt(slot)),
  }
}
