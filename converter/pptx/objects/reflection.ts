import type { NodeJson, ReflectionJson, SlideAttrsJson } from '../../document-json.ts'
import type { ShapeFigure } from '../../drawing/figure.ts'
import { transformOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'

/** Gives a box the reflection of its figure. The engine knows only those below boxes that stand upright. */
export function withReflection(node: NodeJson, figure: ShapeFigure): NodeJson {
  const { reflection, fill, line } = figure
  const { deg = 0, height } = transformOf(node)!
  // Where only letters are seen, they end above the lower edge of the box, from which the engine reflects.
  if (!reflection || deg || height < 0 || !(fill || line)) return node
  // Half of the line stands out of the box, where browsers reflect nothing.
  const distance = round(reflection.distance + (line?.width ?? 0) / 2)
  const json: ReflectionJson = { ...reflection, distance }
  const attrs: SlideAttrsJson<'shape_box'> = { ...node.attrs, reflection: json }
  return { ...node, attrs }
}
