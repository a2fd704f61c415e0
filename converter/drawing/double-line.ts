import { isArrowhead, type ShapeFigure } from './figure.ts'

/** px; nobody sees what is between thinner lines */
const leastWidth = 3

const straight = /^(?:line|straightConnector1)$/

/** The engine's strokes are single: a straight double line is two figures, as far apart as they are wide. */
export function splitDoubleLine(figure: ShapeFigure): ShapeFigure[] {
  const { box, line, outline, text } = figure
  const hasHeads = isArrowhead(line?.start) || isArrowhead(line?.end)
  if (!line || line.width < leastWidth || hasHeads || text || !straight.test(outline.type)) {
    return [figure]
  }
  const width = line.width / 3
  const falls = Boolean(box.flipH) === Boolean(box.flipV)
  const angle = Math.atan2(falls ? box.height : -box.height, box.width) + (box.deg * Math.PI) / 180
  return [-width, width].map(aside => ({
    ...figure,
    box: {
      ...box,
      left: box.left - Math.sin(angle) * aside,
      top: box.top + Math.cos(angle) * aside,
    },
    line: { ...line, width },
  }))
}
