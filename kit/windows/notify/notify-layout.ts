import type { Size } from '#common/size.ts'

/** Where a card lies, from the corner of its container */
export interface NotifyPlace {
  /** px */
  readonly x: number
  readonly y: number
  readonly scaleX: number
  readonly scaleY: number
  /** Another card lies over it. */
  readonly isBehind: boolean
  readonly isVisible: boolean
}

/**
 * The place of the newest card, whose corner lies on that of the container, which has no size. `corner` is "tl", "tr", "bl"
 * or "br": top or bottom, left or right.
 */
function startOf({ width, height }: Size, corner: string): [x: number, y: number] {
  return [corner.endsWith('r') ? -width : 0, corner.startsWith('b') ? -height : 0]
}

/** One after the other, away from the corner */
export function layOutAsList(
  sizes: readonly Size[],
  corner: string,
  gap: number,
): readonly NotifyPlace[] {
  const isDownwards = corner.startsWith('t')
  let distance = 0
  return sizes.map(size => {
    const [x, y] = startOf(size, corner)
    const place = { x, y: isDownwards ? y + distance : y - distance }
    distance += size.height + gap
    return { ...place, scaleX: 1, scaleY: 1, isBehind: false, isVisible: true }
  })
}

/** All behind the newest, each narrower than the one before it and a strip of it in view */
export function layOutAsStack(
  sizes: readonly Size[],
  corner: string,
  gap: number,
  most = Number.POSITIVE_INFINITY,
): readonly NotifyPlace[] {
  const front = sizes[0] ?? { width: 0, height: 0 }
  const step = corner.startsWith('t') ? gap : -gap
  return sizes.map((size, index) => {
    const [x, y] = startOf(size, corner)
    const isBehind = index > 0
    return {
      x,
      y: y + step * index,
      scaleX: isBehind ? scaleTo(front.width - 2 * gap * index, size.width) : 1,
      scaleY: isBehind ? scaleTo(front.height, size.height) : 1,
      isBehind,
      isVisible: index < most,
    }
  })
}

/** Cards have no size while the page is hidden; of many, the last would be narrower than nothing. */
function scaleTo(wanted: number, size: number): number {
  return size > 0 ? Math.max(wanted, 0) / size : 1
}
