import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { PictureShapeRenderer } from '#office/view/plugins/image-shape-renderer.ts'
import { cleanClone } from './clean-clone.ts'
import { rememberOriginal } from './copying/originals.ts'

export const floatingClass = 'orli-o-doc-pm-drawing-floating'
export const activeFloatingClass = `${floatingClass}-active`

/** A copy of a drawn drawing, to be shown on a page. */
export function cloneDrawing(
  view: EditorView,
  element: Element,
  info: DrawingGeometryInfo,
): HTMLElement {
  const clone = element.ownerDocument.createElement(element.localName)
  for (const name of ['orligraph', 'class', 'style', 'role', 'aria-label']) {
    const value = element.getAttribute(name)
    if (value !== null) clone.setAttribute(name, value)
  }
  clone.classList.remove(activeFloatingClass)
  clone.append(...(element.cloneNode(true) as Element).childNodes)

  for (const wrapper of clone.querySelectorAll('.orli-o-pm-plugin-indicator-wrapper'))
    wrapper.remove()
  cleanClone(view, clone)
  rememberOriginal(clone, element)
  letPointerThrough(clone)

  const schema = info.getDrawingSchema()
  if (schema === 'shape' || schema === 'picture') renewIds(view, clone)
  return clone
}

/** Has clicks on the text of a shape go to what is below the shape. */
function letPointerThrough(clone: Element): void {
  const area = clone.querySelector('.orli-o-doc-pm-text-box-area')
  if (!area) return
  for (const part of area.querySelectorAll('[pointer-events]')) {
    part.removeAttribute('pointer-events')
  }
  for (const child of area.children) (child as HTMLElement).style.pointerEvents = 'none'
}

/** Gives the copy clip paths and masks of its own. By the same ids, it would be cut out along those of the hidden original. */
function renewIds(view: EditorView, clone: Element): void {
  const renderer = view.getPlugin('shape')?.getShapeRenderer<PictureShapeRenderer>('picture')
  for (const path of clone.querySelectorAll('clipPath[id]')) {
    renderer?.drawImageClipId(path.parentElement!)
  }
  for (const mask of clone.querySelectorAll('mask[id]')) {
    renderer?.drawStrokeMaskId(mask.parentElement!)
  }
}
