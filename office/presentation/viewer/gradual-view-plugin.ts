import type { Node } from '#office/model/nodes/node.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'

/** The first objects of a slide, up to this number, are seen as soon as they are drawn. */
const fewObjects = 25

/** Showing more objects takes too long for one frame. */
const mostAtOnce = 1000

/**
 * Whenever something comes onto a slide, the browser paints all of it anew. Of thousands of objects, which are
 * drawn in many slices, each would be painted a hundred times: those that come late stay hidden until there are
 * twice as many as are seen.
 */
export class GradualViewPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'gradual_view'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  #seen = 0
  #hidden: HTMLElement[] = []

  override bindEvents(): void {
    const draw = this.pm.getPlugin('draw')!
    if (draw.getDrawTarget() !== 'viewer') return
    const floatings = { checker: 'FloatingObject' }
    this.bindEvent(draw, 'afterRender', this.onFloatingDrawAfterRender, this, floatings)
    this.bindEvent(draw, 'afterChildRender', this.#showAll, this, { checker: 'ContentContainer' })
    this.bindEvent(this.pm, 'draw', this.#showAll, this)
  }

  onFloatingDrawAfterRender(_object: Node, element: Element): void {
    if (this.#seen < fewObjects) {
      this.#seen++
      return
    }
    const { style } = element as HTMLElement
    style.visibility = 'hidden'
    this.#hidden.push(element as HTMLElement)
    if (this.#hidden.length >= Math.min(this.#seen, mostAtOnce)) this.#show()
  }

  #show(): void {
    for (const { style } of this.#hidden) style.visibility = ''
    this.#seen += this.#hidden.length
    this.#hidden = []
  }

  /** What comes next is on another slide. */
  #showAll(): void {
    this.#show()
    this.#seen = 0
  }
}
