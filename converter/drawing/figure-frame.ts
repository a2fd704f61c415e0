import type { Size } from '#common/size.ts'
import { childElement, descendant, type XmlElement } from '../xml/xml-element.ts'
import { fullTurn, readBox, uprightBox } from './box.ts'
import type { Box, Fill } from './figure.ts'
import { readDegrees } from './read-values.ts'

/** What a figure takes from the frame and the groups around it. */
export interface FigureFrame {
  /** px; the place and size of a frame that holds the figure alone. They win over what the figure says itself. */
  readonly box?: Box
  readonly fill?: Fill
  /** px of the page that the figure itself is placed on; what reaches beyond isn't seen */
  readonly page?: Size
  /** how many groups lie around the figure */
  readonly depth: number
  /** how much wider and higher than in their own coordinates these groups are */
  readonly scale?: Scale
}

export interface Scale {
  readonly x: number
  readonly y: number
}

export const unscaled: Scale = { x: 1, y: 1 }

/** Where a figure with these properties lies in its frame. */
export function boxOf(properties: XmlElement | undefined, frame: FigureFrame): Box {
  const box = placeOf(properties, frame)
  const turn = cameraTurn(properties)
  return turn ? { ...box, deg: fullTurn(box.deg + turn) } : box
}

/** Degrees clockwise by which the camera of a 3D scene turns a figure. Some photo frames lie askew only by that. */
export function cameraTurn(properties: XmlElement | undefined): number {
  const rotation = descendant(properties, 'a:scene3d', 'a:camera', 'a:rot')?.attributes
  const isFlat = !readDegrees(rotation?.lat) && !readDegrees(rotation?.lon)
  return isFlat ? -readDegrees(rotation?.rev) : 0
}

function placeOf(properties: XmlElement | undefined, frame: FigureFrame): Box {
  const own = readBox(childElement(properties, 'a:xfrm'))
  if (!frame.box) return own ?? uprightBox(0, 0)
  const { left, top, width, height } = frame.box
  return own ? { ...own, left, top, width, height } : frame.box
}
