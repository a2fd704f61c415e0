/*
 * Keeps one floating div at the front of the body for the length of a drag; without it, the
 * methods that change the ghost leave the page alone. A drag calls create, setClass and fill, then
 * moveTo and setStatusCls as the pointer moves, and destroy at the end. setClass has to come
 * before setStatusCls, because it overwrites the whole class attribute.
 */
import { addClass } from '#kit/core/dom/elements.ts'
import { alignElWithMouse } from '#kit/core/dom/geometry.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import type { DragDropTarget } from './drag-drop-target.ts'
import type { PagePoint } from './pointer-position.ts'
import './drag.css'

/** What floats beside the pointer during a drag. Its status class tells whether a drop would do. */
export class DragGhost {
  element: HTMLElement | undefined
  #statusCls = ''
  #removeStatus: (() => void) | undefined
  #dispose: (() => void) | undefined

  create(): void {
    this.element = document.createElement('div')
    document.body.prepend(this.element)
  }

  destroy(): void {
    // The cleanup runs while the element is still in the page.
    this.#dispose?.()
    this.#dispose = undefined
    this.element?.remove()
    this.element = undefined
    // The next ghost is a new element: with dd-valid still remembered, setStatusCls would skip
    // adding it there.
    this.#statusCls = ''
  }

  fill(source: DragDropTarget): void {
    const { element } = this
    if (!element) return
    const { renderGhost, getTargetContent, getTargetEl } = source.options
    this.#dispose = renderGhost?.(element)
    // Markup replaces whatever renderGhost has put in, while the node of getTargetEl is added
    // after it.
    if (getTargetContent) this.setHtml(getTargetContent(source))
    else if (getTargetEl) element.append(getTargetEl())
  }

  setHtml(markup: string): void {
    if (this.element) this.element.innerHTML = sanitizeMarkup(markup)
  }

  setClass(ghostCls: string): void {
    if (this.element) this.element.className = `${ghostCls} v-dd-ghost`
  }

  /** Takes what the hook of an app has answered: anything but a class leaves the ghost as it is. */
  setStatusCls(cls: unknown): void {
    if (typeof cls !== 'string' || !cls || cls === this.#statusCls) return
    this.#removeStatus?.()
    this.#removeStatus = this.element && addClass(this.element, cls)
    this.#statusCls = cls
  }

  moveTo({ pageX, pageY }: PagePoint, offset: readonly [x: number, y: number]): void {
    const [offsetX, offsetY] = offset
    if (this.element) alignElWithMouse(this.element, pageX, pageY, { offsetX, offsetY })
  }

  hide(): void {
    if (!this.element) return
    this.element.hidden = true
    this.#removeStatus?.()
    // Forgotten, so that the same class can be added again later.
    this.#statusCls = ''
  }

  unhide(): void {
    if (this.element) this.element.hidden = false
  }
}
