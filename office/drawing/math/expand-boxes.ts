/*
 * Works out bounding boxes on the page and joins them into unions. A record or node becomes a box
 * through `fromTransform` and `fromSizeAndMatrix`; the `expandFrom…` functions get a box from an
 * item and hand it to `expand`, which widens the running box in place. `fromArray` and `fromMap`
 * fold a collection with such a function, starting from a fresh `createSmallest`, so that the
 * union has a box of its own to write to.
 */
import {
  type BoundingBox,
  type BoxSide,
  boxOfSize,
  boxSides,
  type TrackedBox,
  trackedBoxOfSize,
} from './bounding-box.ts'
import { type KnownMatrix, type MatrixArray, MatrixUtil } from './matrix-util.ts'
import type { PartialTransform } from './transform-record.ts'

export type Box = Readonly<BoundingBox>

/** Called for every side of `box` that `other` has moved outwards. */
export type OnChange = (side: BoxSide, box: BoundingBox, other: Box) => void

/** A floating object of a slide: its type says where it lies on the page. */
export interface PlacedNode {
  readonly type: {
    getAbsTransform(node: object): PartialTransform
    getAbsMatrix(node: object): MatrixArray
  }
}

type Expander<T, A extends readonly unknown[]> = (
  box: BoundingBox,
  item: T,
  ...rest: A
) => BoundingBox

/** The neutral start of a union. */
export const createSmallest = (): BoundingBox => ({
  left: Infinity,
  top: Infinity,
  right: -Infinity,
  bottom: -Infinity,
})

/** Where one of the boxes is missing, the result is the other one itself. */
export function expand(box: BoundingBox, other?: Box | null, onChange?: OnChange): BoundingBox
export function expand(
  box: BoundingBox | null | undefined,
  other: BoundingBox,
  onChange?: OnChange,
): BoundingBox
export function expand(
  box: BoundingBox | null | undefined,
  other?: Box | null,
  onChange?: OnChange,
): BoundingBox | null | undefined {
  if (!other) return box
  // No copy is made here, so expanding the result further writes into `other`.
  if (!box) return other
  // A NaN side compares as false and is passed over. A box from 0 to 10 both ways, joined with
  // left -5, top 2, right 8, bottom 20, gets left -5 and bottom 20 and keeps the rest. `onChange`
  // runs right after each write, when sides later in the order may still hold their old values.
  for (const side of boxSides) {
    const outside =
      side === 'left' || side === 'top' ? other[side] < box[side] : other[side] > box[side]
    if (!outside) continue
    box[side] = other[side]
    onChange?.(side, box, other)
  }
  return box
}

export const fromNode = (node: PlacedNode, track = false): BoundingBox =>
  fromTransform(node.type.getAbsTransform(node), node.type.getAbsMatrix(node), track)

export const expandFromNode = (box: BoundingBox, node: PlacedNode, onChange?: OnChange) =>
  expand(box, fromNode(node), onChange)

export const expandFromResolvedPos = (
  box: BoundingBox,
  position: { readonly self: PlacedNode },
  onChange?: OnChange,
) => expandFromNode(box, position.self, onChange)

export const expandFromGetter = <T>(
  box: BoundingBox,
  item: T,
  getter: (item: T) => Box | null | undefined,
  onChange?: OnChange,
) => expand(box, getter(item), onChange)

export const expandFromNodeGetter = <T>(
  box: BoundingBox,
  item: T,
  getter: (item: T) => PlacedNode,
  onChange?: OnChange,
) => expandFromNode(box, getter(item), onChange)

/**
 * `rest` follows the item in each call of the expander: a getter, say, or an `onChange`. An empty
 * list gives the infinite, inverted box of `createSmallest`.
 */
export function fromArray<T, A extends readonly unknown[]>(
  list: readonly T[],
  expander: Expander<T, A>,
  ...rest: A
): BoundingBox {
  return list.reduce((box, item) => expander(box, item, ...rest), createSmallest())
}

export function fromMap<T, A extends readonly unknown[]>(
  map: Readonly<Record<string, T>>,
  expander: Expander<T, A>,
  ...rest: A
): BoundingBox {
  return fromArray(Object.values(map), expander, ...rest)
}

export function fromSizeAndMatrix(
  w: number,
  h: number,
  matrix: MatrixArray,
  track: true,
): TrackedBox
export function fromSizeAndMatrix(
  w: number,
  h: number,
  matrix: MatrixArray,
  track?: boolean,
): BoundingBox
export function fromSizeAndMatrix(
  w: number,
  h: number,
  matrix: MatrixArray,
  track = false,
): BoundingBox {
  return track ? trackedBoxOfSize(w, h, matrix) : boxOfSize(w, h, matrix)
}

export function fromTransform(
  record: PartialTransform,
  matrix: KnownMatrix,
  track: true,
): TrackedBox
export function fromTransform(
  record: PartialTransform,
  matrix?: KnownMatrix,
  track?: boolean,
): BoundingBox
export function fromTransform(
  record: PartialTransform,
  matrix?: KnownMatrix,
  track = false,
): BoundingBox {
  // The matrix already mirrors where a size is negative, so the size goes in without its sign.
  // Unturned, with left 10 and width -50, the matrix takes x = 50 to -40, and the box reaches from
  // -40 to 10.
  return fromSizeAndMatrix(
    Math.abs(record.width ?? 0),
    Math.abs(record.height ?? 0),
    matrix ?? MatrixUtil.fromTransform(record),
    track,
  )
}
