/** Where a position went. */
export interface MapResult {
  readonly pos: number
  /** it lay inside content that was replaced */
  readonly deleted: boolean
  /** Tells a map that restores the content where in it the position was; see `recoveryKey`. */
  readonly recover?: number
}

export interface MappedRange {
  readonly from: number
  readonly to: number
  readonly deleted: boolean
  readonly empty: boolean
}

/** Deleted when both ends are. */
export function toMappedRange(from: MapResult, to: MapResult): MappedRange {
  return {
    from: from.pos,
    to: to.pos,
    deleted: from.deleted && to.deleted,
    empty: from.pos === to.pos,
  }
}

/** The range of a node, which is gone as soon as one end is or nothing is left between them. */
export function toMappedNodeRange(from: MapResult, to: MapResult): MappedRange {
  return {
    ...toMappedRange(from, to),
    deleted: from.deleted || to.deleted || from.pos >= to.pos,
  }
}

/**
 * A range's number and an offset in it, in one integer, which is cheap to keep for every position. The number has 16 bits:
 * ranges beyond have no key, and positions in them don't come back to their place.
 */
export function recoveryKey(index: number, offset: number): number | undefined {
  return index < 0x10000 ? index + offset * 0x10000 : undefined
}

export function recoveryIndex(key: number): number {
  return key & 0xffff
}

export function recoveryOffset(key: number): number {
  return (key - recoveryIndex(key)) / 0x10000
}

/**
 * The side of a boundary on which a position lies. On the boundary itself a plain position lies on
 * neither side (0); the start of a node lies where its bias says.
 */
export function compareToBoundary(
  pos: number,
  boundary: number,
  bias: number,
  isNode: boolean,
): number {
  return pos - boundary || (isNode ? bias : 0)
}
