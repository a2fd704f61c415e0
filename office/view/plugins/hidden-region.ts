import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import { frameSize } from '#office/text/measuring/measurement-frame.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { EditorView } from '../core/view/editor-view.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly hidden_region: HiddenRegionPlugin
  }
}

/** Far from any screen, with as much room as the frames that texts are measured in. */
const regionStyle =
  `position: absolute; left: -10000px; top: -10000px; width: ${frameSize}px; height: ${frameSize}px; ` +
  'opacity: 0; overflow: hidden; pointer-events: none; z-index: 0'

interface HiddenElement {
  readonly element: Element
  /** those that asked for it */
  readonly users: Set<HiddenRegionPlugin>
}

/** Shared by all views of the page, and outlives them. */
const elements = new Map<string, HiddenElement>()

/** Keeps elements in the page that nobody sees, such as those that others measure with. */
export class HiddenRegionPlugin extends EditorPlugin {
  static override readonly pluginName = 'hidden_region'

  readonly #region: Element

  constructor(view: EditorView, options: object) {
    super(view, options)
    // No frame, but apps know the element by this class.
    const className = `${this.pluginClassPrefix}iframe`
    const { root } = view
    this.#region =
      root.getElementsByClassName(className)[0] ??
      root.body.appendChild(
        renderDomSpec(
          ['div', { class: className, style: regionStyle, 'aria-hidden': 'true' }],
          root,
        ) as Element,
      )
  }

  /** The elements stay, but may not keep the view in memory. */
  override destroy(): void {
    super.destroy()
    for (const { users } of elements.values()) users.delete(this)
  }

  has(key: string): boolean {
    return elements.has(key)
  }

  get(key: string): Element | undefined {
    return elements.get(key)?.element
  }

  /** The element that is there already wins; a function is called only when there is none. */
  add<Added extends Element>(key: string, element: Added | (() => Added)): Added {
    const stored = elements.get(key)
    stored?.users.add(this)
    if (stored) return stored.element as Added
    const added = typeof element === 'function' ? element() : element
    this.#region.append(added)
    elements.set(key, { element: added, users: new Set([this]) })
    return added
  }

  /** Takes the element from all who asked for it. */
  remove(key: string): Element | undefined {
    const element = this.get(key)
    element?.remove()
    elements.delete(key)
    return element
  }

  /** Takes away what no other view has asked for. For apps: the engine's own few elements stay for the next view. */
  clear(): void {
    for (const [key, { users }] of elements) {
      if (users.delete(this) && users.size === 0) this.remove(key)
    }
  }
}
