import { angleFromDegrees } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { ArtBox, Shape } from './shape.ts'
import { turnOf } from './shape-place.ts'

/** Where a group has its members: all lengths of the modern file are in EMU on the page itself. */
export interface GroupPlace {
  readonly space: ArtBox
  readonly box: ArtBox
}

/** `a:xfrm`: the place of a shape, and how it is turned. */
export function placeElement(
  { options, flipH, flipV }: Shape,
  { left, top, width, height }: ArtBox,
  others: readonly XmlElement[] = [],
): XmlElement {
  // Stored shapes are turned before they are mirrored, modern ones after it.
  const turn = flipH === flipV ? turnOf(options) : 360 - turnOf(options)
  return makeElement(
    'a:xfrm',
    {
      rot: angleFromDegrees(turn % 360) || undefined,
      flipH: flipH ? 1 : undefined,
      flipV: flipV ? 1 : undefined,
    },
    [
      makeElement('a:off', { x: left, y: top }),
      makeElement('a:ext', { cx: width, cy: height }),
      ...others,
    ],
  )
}

/** Like `placeElement`, for a group whose members have their places on the page, too. */
export function groupPlaceElement(group: Shape, box: ArtBox): XmlElement {
  return placeElement(group, box, [
    makeElement('a:chOff', { x: box.left, y: box.top }),
    makeElement('a:chExt', { cx: box.width, cy: box.height }),
  ])
}

/** The place of a group's member on the page. */
export function placeMember(box: ArtBox, { space, box: frame }: GroupPlace): ArtBox {
  const across = space.width ? frame.width / space.width : 1
  const down = space.height ? frame.height / space.height : 1
  return {
    left: Math.round(frame.left + (box.left - space.left) * across),
    top: Math.round(frame.top + (box.top - space.top) * down),
    width: Math.round(box.width * across),
    height: Math.round(box.height * down),
  }
}
