import { isLying, readBox, turnedBox, uprightBox } from '../../drawing/box.ts'
import type { Box } from '../../drawing/figure.ts'
import type { DrawnArea } from '../../drawing/picture/drawn-area.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type Position, sizeOf } from './position.ts'
import type { SheetGrid } from './sheet-grid.ts'

/** The box of a drawing at this position, as large as the cells make it. */
export const boxAt = (pos: Position, grid: SheetGrid): Box => {
  const { width, height } = sizeOf(pos, grid)
  return uprightBox(width, height)
}

/**
 * The box for which a drawing was laid out whose size doesn't follow the cells. One that was made elsewhere and put
 * into the sheet at a smaller size keeps its former one, which its texts fit into.
 */
export function frameAsDrawn(content: XmlElement, shown: Box): Box {
  const drawn = readBox(transformOf(content))
  if (!drawn || drawn.deg || !shown.width || !shown.height) return shown
  const isReduced = drawn.width > shown.width && drawn.height > shown.height
  return isReduced ? uprightBox(drawn.width, drawn.height) : shown
}

const transformOf = (content: XmlElement): XmlElement | undefined =>
  childElement(localChild(content, 'grpSpPr') ?? localChild(content, 'spPr'), 'a:xfrm')

export const areaOf = ({ left, top, width, height }: Box): DrawnArea => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
})

/** An area in the box `from`, stretched as that is to become `to`. */
export function stretchArea(
  { left, top, right, bottom }: DrawnArea,
  from: Box,
  to: Box,
): DrawnArea {
  const across = from.width ? to.width / from.width : 1
  const down = from.height ? to.height / from.height : 1
  return { left: left * across, top: top * down, right: right * across, bottom: bottom * down }
}

/** The box of what fills `frame`, before it is turned. Undefined where only the members of a group know their places. */
export function ownBox(content: XmlElement, frame: Box): Box | undefined {
  if (localName(content) === 'graphicFrame') return frame
  const stored = readBox(transformOf(content))
  const isShape = localChild(content, 'spPr') !== undefined
  if (!stored) return isShape ? frame : undefined
  return isLying(stored.deg) ? turnedBox(frame, 90) : frame
}
