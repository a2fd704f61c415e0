import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { PathAttrs } from '#office/drawing/geometry/geometry-info.ts'
import type { PathSet } from '#office/drawing/geometry/outline-info.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import { svgNS } from '#office/model/dom/node-kinds.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import type { EditorView } from '../core/view/editor-view.ts'

export interface ShapeDrawOptions {
  readonly pathType: PathSet
  readonly target: RenderTarget
}

/** Draws one kind of drawing into two SVG groups, the stroke's over the shape's. */
export class ShapeRenderer {
  constructor(readonly view: EditorView) {}

  drawShape(_group: Element, _info: DrawingGeometryInfo, _options: ShapeDrawOptions): void {}

  drawStroke(_group: Element, _info: DrawingGeometryInfo, _options: ShapeDrawOptions): void {}
}

/** Shapes and lines: each path has a stroke and a fill of its own. */
export class PathShapeRenderer extends ShapeRenderer {
  override drawShape(group: Element, info: DrawingGeometryInfo, options: ShapeDrawOptions): void {
    this.drawGraphPaths(group, info, options)
  }

  drawGraphPaths(
    group: Element,
    info: DrawingGeometryInfo,
    { pathType: type }: ShapeDrawOptions,
  ): void {
    const paths = info.getPaths(type)
    const arrowHeads = info.getDecorationPaths()
    const attrs = info.drawPathAttrs({ type })
    // However the line is dashed, an arrow head has a solid edge.
    const solid = { 'stroke-dasharray': 'none' }
    drawPaths(
      group,
      attrs.map((own, index) => (arrowHeads.includes(paths[index]!) ? { ...own, ...solid } : own)),
    )
  }
}

/** Has the group show these paths alone. It keeps the path elements that it has, as far as they are needed. */
export function drawPaths(group: Element, paths: readonly PathAttrs[]): void {
  const existing = [...group.children].filter(child => child.localName === 'path')
  for (const [index, attrs] of paths.entries()) {
    const path = existing[index] ?? group.appendChild(createSvgElement(group, 'path'))
    setAttributes(path, attrs)
  }
  for (const path of existing.slice(paths.length)) path.remove()
}

export function createSvgElement(parent: Element, name: string): SVGElement {
  return parent.ownerDocument.createElementNS(svgNS, name) as SVGElement
}
