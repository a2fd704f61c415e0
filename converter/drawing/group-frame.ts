/*
 * Works out what a group hands down to its members, a fill and a scale, and how a member gets from
 * the group's coordinates to its place outside. Members have to be read with `inner` before
 * `place` gets them: a picture that fills the group is marked in `inner`, and by that mark `place`
 * gives a member just its piece.
 */
import { clamp } from 'es-toolkit'
import { localChild, localName } from '../xml/local-name.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { type GroupSpace, placeMember } from './box.ts'
import type { DrawingSource } from './drawing-source.ts'
import { type Box, type Fill, isPicture } from './figure.ts'
import { boxOf, type FigureFrame, unscaled } from './figure-frame.ts'
import { findFill, readFill } from './read-fill.ts'
import { readPx } from './read-values.ts'

/** A group that is stretched further comes from a damaged file. */
const mostStretched = 100
/**
 * The sign is dropped, and an own size of 0 gives 1 instead of a division by zero. 200 shown for
 * 50 gives 4.
 */
const stretchOf = (shown: number, own: number) =>
  own ? clamp(Math.abs(shown / own), 1 / mostStretched, mostStretched) : 1

/**
 * `inner` is what the members of a group take from it. `place` moves a member from the group's own coordinates to where it
 * is seen.
 */
export function readGroupFrame(
  element: XmlElement,
  source: DrawingSource,
  frame: FigureFrame,
): {
  readonly inner: FigureFrame
  readonly place: <Member extends Placed>(member: Member) => Member
} {
  const properties = localChild(element, 'grpSpPr')
  const written = findFill(properties)
  // With `grpFill`, or no fill written, members take what the outer group hands down, and
  // spreading it is left to that group's `place`.
  const isOwn = written !== undefined && localName(written) !== 'grpFill'
  const own = isOwn ? readFill(written, source) : undefined
  const fill = isPicture(own) && !own.tiles ? { ...own, isOfGroup: true } : own
  const box = boxOf(properties, frame)
  const space = readSpace(childElement(properties, 'a:xfrm')) ?? box
  const { x, y } = frame.scale ?? unscaled
  return {
    inner: {
      fill: isOwn ? fill : frame.fill,
      depth: frame.depth + 1,
      scale: {
        x: x * stretchOf(box.width, space.width),
        y: y * stretchOf(box.height, space.height),
      },
    },
    // The spread is worked out from the box before it moves, because `member.box` and `space` are
    // both in the group's coordinates.
    place: member => ({
      ...member,
      ...(fill && member.fill && { fill: spreadOver(member.fill, member.box, space) }),
      box: placeMember(member.box, space, box),
    }),
  }
}

interface Placed {
  readonly box: Box
  readonly fill?: Fill
}

/** What the member in `box` shows of its group's fill: of a picture, the piece that lies there. */
function spreadOver(fill: Fill, box: Box, group: GroupSpace): Fill {
  if (!isPicture(fill) || !fill.isOfGroup) return fill
  // Once the mark is gone, the `place` of an outer group leaves this picture as it is.
  const { isOfGroup: _, ...picture } = fill
  const { width, height, deg, flipH, flipV } = box
  if (!(width && height && group.width && group.height)) return picture
  // Shares of the member's size, counted from its middle: a member at 50, 100 wide, in a group
  // that starts at 0 and is 400 wide gets left -1 and width 4.
  const spread = {
    left: (group.left - box.left) / width - 0.5,
    top: (group.top - box.top) / height - 0.5,
    width: group.width / width,
    height: group.height / height,
    turn: { deg, flipH, flipV },
  }
  return { ...picture, spread }
}

function readSpace(transform: XmlElement | undefined): GroupSpace | undefined {
  const size = childElement(transform, 'a:chExt')?.attributes
  if (!size) return undefined
  const corner = childElement(transform, 'a:chOff')?.attributes
  return {
    left: readPx(corner?.x),
    top: readPx(corner?.y),
    width: readPx(size.cx),
    height: readPx(size.cy),
  }
}
