import type { NodeJson, ShadowJson, SlideAttrsJson } from '../../document-json.ts'
import { shadowCorner } from '../../drawing/box-shadow.ts'
import { cssColor } from '../../drawing/color/paint-color.ts'
import type { ShapeFigure } from '../../drawing/figure.ts'
import { transformOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'

/** Gives a box the shadow of its figure, which the engine moves along the box's own sides. */
export function withBoxShadow(node: NodeJson, figure: ShapeFigure): NodeJson {
  const { shadow, box, line } = figure
  if (!shadow) return node
  const { distance, blur, growth = 0 } = shadow
  const { deg = 0, width, height } = transformOf(node)!
  const angle = ((shadow.deg + (shadow.turns ? box.deg : 0) - deg) * Math.PI) / 180
  const outline = line?.opacity === 1 ? line.width / 2 : 0
  // In files a shadow grows by a share of the box's width and height, in the engine by one length at all sides. The share
  // of the shorter side is taken, so that the shadow nowhere stands out further than in the file.
  const spread = outline + (growth * Math.min(Math.abs(width), Math.abs(height))) / 2
  const json: ShadowJson = {
    x: round(distance * Math.cos(angle) * (width < 0 ? -1 : 1)),
    y: round(distance * Math.sin(angle) * (height < 0 ? -1 : 1)),
    blur: round(blur),
    ...(spread > 0 && { spread: round(spread) }),
    color: cssColor(shadow),
    corner: shadowCorner(figure),
  }
  const attrs: SlideAttrsJson<'shape_box'> = { ...node.attrs, shadow: json }
  return { ...node, attrs }
}
