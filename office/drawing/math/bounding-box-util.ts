/*
 * Gathers the box operations of several modules in one object and adds the arithmetic on the four
 * sides. Unions start from an inverted infinite box and widen it item by item; the map and getter
 * variants mostly turn their input into a list and hand it on. Functions that change a box also
 * return it, so calls can be chained. Source codes are optional, and no state is kept between
 * calls.
 */
import { compareFloat } from '#office/model/values/numbers.ts'
import {
  type BoundingBox,
  type BoxSide,
  boxSides,
  recoverSource,
  type TrackedBox,
  uprightSources,
} from './bounding-box.ts'
import {
  type Box,
  createSmallest,
  expand,
  expandFromGetter,
  expandFromNode,
  expandFromNodeGetter,
  expandFromResolvedPos,
  fromArray,
  fromMap,
  fromNode,
  fromSizeAndMatrix,
  fromTransform,
  type OnChange,
  type PlacedNode,
} from './expand-boxes.ts'
import type { KnownMatrix } from './matrix-util.ts'
import type { PartialTransform } from './transform-record.ts'
import { TransformUtil } from './transform-util.ts'

const createDefault = (): BoundingBox => ({ left: 0, top: 0, right: 0, bottom: 0 })

/**
 * Takes over the four sides only, so source codes, corners, centres and sizes are dropped; null
 * and undefined come back as they are.
 */
function copy<T extends Box | null | undefined>(box: T): T {
  return box && ({ left: box.left, top: box.top, right: box.right, bottom: box.bottom } as T & Box)
}

function createFilled(given: Readonly<Partial<BoundingBox>>): BoundingBox {
  const box = createDefault()
  for (const side of boxSides) box[side] = given[side] ?? 0
  return box
}

function swapSides(box: BoundingBox & Partial<TrackedBox>, a: BoxSide, b: BoxSide): void {
  ;[box[a], box[b]] = [box[b], box[a]]
  // A plain box has no codes to swap, and `left_source` stands for all four. The test is for
  // undefined because 0 is a valid code.
  if (box.left_source === undefined) return
  const source = box[`${a}_source`]
  box[`${a}_source`] = box[`${b}_source`]
  box[`${b}_source`] = source
}

function ensure<T extends BoundingBox>(box: T): T {
  // Equal sides stay, so a box without width is kept. The empty box of `createSmallest` must not
  // come here: swapped, it would reach from −Infinity to Infinity and hold everything.
  if (box.left > box.right) swapSides(box, 'left', 'right')
  if (box.top > box.bottom) swapSides(box, 'top', 'bottom')
  return box
}

/** Boxes that only touch share a box without width or height. */
function getIntersection(a: Box, b: Box): BoundingBox | null {
  const shared = {
    left: Math.max(a.left, b.left),
    top: Math.max(a.top, b.top),
    right: Math.min(a.right, b.right),
    bottom: Math.min(a.bottom, b.bottom),
  }
  // For boxes that lie apart, the larger start is beyond the smaller end: 0 to 10 and 11 to 20
  // give 11 to 10, hence null.
  return shared.left <= shared.right && shared.top <= shared.bottom ? shared : null
}

function calculateTranslate<T extends BoundingBox>(box: T, dx: number, dy = dx): T {
  box.left += dx
  box.right += dx
  box.top += dy
  box.bottom += dy
  return box
}

/** Scales about the page's origin. */
function calculateScale<T extends BoundingBox>(box: T, sx: number, sy = sx): T {
  // A negative factor leaves the sides swapped: 10 to 20 times −1 gives −10 to −20. `ensure` puts
  // them in order again.
  box.left *= sx
  box.right *= sx
  box.top *= sy
  box.bottom *= sy
  return box
}

/**
 * Operations on bounding boxes. `expand…`, `calculate…` and `ensure` change the box that they are
 * given; the others make a new one, of an empty list that of `createSmallest`, with infinite sides. What changes a tracked
 * box leaves its corners (`…_pos`, `pos_arr`) as they were.
 */
export const BoundingBoxUtil = {
  prop_list: boxSides,
  createDefault,
  createSmallest,
  createFilled,
  copy,
  ensure,

  expand,
  /** Without a callback, so that lists can be reduced by it. */
  expand2: (box: BoundingBox, other?: Box | null): BoundingBox => expand(box, other),
  expandFromGetter,
  expandFromTransform: (
    box: BoundingBox,
    record: PartialTransform,
    matrix?: KnownMatrix,
    onChange?: OnChange,
  ) => expand(box, fromTransform(record, matrix), onChange),
  expandFromNode,
  expandFromNodeGetter,
  expandFromResolvedPos,

  fromArray,
  fromMap,
  fromBoundingArray: (list: readonly Box[], onChange?: OnChange) =>
    fromArray<Box, [OnChange?]>(list, expand, onChange),
  fromBoundingMap: (map: Readonly<Record<string, Box>>, onChange?: OnChange) =>
    fromMap<Box, [OnChange?]>(map, expand, onChange),
  // The infinite start lets the first box set every side; a start at 0 would pull the origin into
  // the union.
  fromGetterArray: <T>(
    list: readonly T[],
    getter: (item: T) => Box | null | undefined,
    onChange?: OnChange,
  ) => list.reduce((box, item) => expandFromGetter(box, item, getter, onChange), createSmallest()),
  fromGetterMap: <T>(
    map: Readonly<Record<string, T>>,
    getter: (item: T) => Box | null | undefined,
    onChange?: OnChange,
  ) => BoundingBoxUtil.fromGetterArray(Object.values(map), getter, onChange),
  fromNodeArray: (list: readonly PlacedNode[], onChange?: OnChange) =>
    fromArray(list, expandFromNode, onChange),
  fromNodeMap: (map: Readonly<Record<string, PlacedNode>>, onChange?: OnChange) =>
    fromMap(map, expandFromNode, onChange),
  // The getter runs over the whole list before the first node widens the box.
  fromNodeGetterArray: <T>(
    list: readonly T[],
    getter: (item: T) => PlacedNode,
    onChange?: OnChange,
  ) => BoundingBoxUtil.fromNodeArray(list.map(getter), onChange),
  fromNodeGetterMap: <T>(
    map: Readonly<Record<string, T>>,
    getter: (item: T) => PlacedNode,
    onChange?: OnChange,
  ) => BoundingBoxUtil.fromNodeArray(Object.values(map).map(getter), onChange),
  fromResolvedPosArray: (list: readonly { readonly self: PlacedNode }[], onChange?: OnChange) =>
    fromArray(list, expandFromResolvedPos, onChange),
  fromResolvedPosMap: (
    map: Readonly<Record<string, { readonly self: PlacedNode }>>,
    onChange?: OnChange,
  ) => fromMap(map, expandFromResolvedPos, onChange),

  getIntersection,
  /** For each side, whether a's lies further on (1), near (0) or before (−1) b's. */
  getEdgeResult: (a: Box, b: Box) => ({
    left: compareFloat(a.left, b.left),
    top: compareFloat(a.top, b.top),
    right: compareFloat(a.right, b.right),
    bottom: compareFloat(a.bottom, b.bottom),
  }),
  recoverSource,

  fromSizeAndMatrix,
  fromTransform,
  fromNode,
  toTransform: TransformUtil.fromBoundingBox,

  // Moves a copy, so the given box stays as it was and the result has no source codes.
  translate: (box: Box, dx: number, dy = dx): BoundingBox => calculateTranslate(copy(box), dx, dy),
  scale: (box: Box, sx: number, sy = sx): BoundingBox => calculateScale(copy(box), sx, sy),
  calculateTranslate,
  calculateScale,
  // The centre is added to the given box itself and isn't renewed when its sides change later.
  calculateCenter: <T extends Box>(box: T) =>
    Object.assign(box, {
      h_center: (box.left + box.right) / 2,
      v_center: (box.top + box.bottom) / 2,
    }),
  calculateSize: <T extends Box>(box: T) =>
    Object.assign(box, { width: box.right - box.left, height: box.bottom - box.top }),
  // Labels the sides as those of an unturned, unmirrored object, whatever the box is. With swapped
  // sides, call it before `ensure`, which then moves the codes along: left 2 and right 32 become
  // 32 and 2.
  calculateSource: <T extends Box>(box: T) =>
    Object.assign(box, {
      left_source: uprightSources.left,
      top_source: uprightSources.top,
      right_source: uprightSources.right,
      bottom_source: uprightSources.bottom,
    }),
}
