/*
 * Finds a drawing's outline and element by the drawing's id. The base class is a plain store whose
 * factory yields nothing, while the subclass fills that store as the draw plugin renders. On a
 * 'major' pass the handler either replaces a drawing's entry or deletes it, and it runs early so
 * that later handlers of the same event already find the new state.
 */
import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { drawingState } from '#office/schema/node-state.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly geometry: GeometryPlugin
  }
}

export interface GeometryItem {
  readonly info: DrawingGeometryInfo
  /** what the drawing was last drawn as */
  readonly dom: Element
}

/** Knows the outline and the element of every drawing by the drawing's id. */
export class GeometryPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'geometry'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly #items = new Map<string, GeometryItem>()

  /**
   * A second call with the same id replaces the entry, which is how a redrawn drawing gets its new
   * element.
   */
  addItem(id: string, item: GeometryItem): void {
    this.#items.set(id, item)
  }

  removeItem(id: string): void {
    this.#items.delete(id)
  }

  getItem(id: string): GeometryItem | undefined {
    return this.#items.get(id)
  }

  getGeometryInfo(id: string): DrawingGeometryInfo | undefined {
    return this.getItem(id)?.info
  }

  getElement(id: string): Element | undefined {
    return this.getItem(id)?.dom
  }

  createGeometryInfo(_config?: DrawingConfig | null): DrawingGeometryInfo | null {
    return null
  }
}

export class DocumentGeometryPlugin extends GeometryPlugin {
  override bindEvents(): void {
    // The assertion relies on the dependency on 'draw' that the base class declares.
    const draw = this.pm.getPlugin('draw')!
    // Before all others, who ask for the geometry then.
    this.bindEvent(draw, 'render', this.onDrawingDrawRender, this, {
      checker: 'Drawing',
      priority: 100,
    })
  }

  override createGeometryInfo(config?: DrawingConfig | null): DrawingGeometryInfo | null {
    return config ? DrawingGeometryInfo.createFromShape(config) : null
  }

  onDrawingDrawRender(element: Element, drawing: Node, pass: DomRenderPass): Element {
    const id = drawing.getAttrValue<string>('id')
    // Other passes leave the entry alone, or it would point to an element drawn for another
    // purpose.
    if (!id || !pass.isTarget('major')) return element
    const info = this.#findShownInfo(drawing)
    // Deleting matters for a shape that had an entry and now has nothing to show: its old outline
    // would still be found.
    if (info) this.addItem(id, { info, dom: element })
    else this.removeItem(id)
    return element
  }

  /** Shapes in the text of a shape aren't shown, pictures are. */
  #findShownInfo(drawing: Node): DrawingGeometryInfo | null {
    const config = drawing.getAttrValue<DrawingConfig>('config')
    // An outline in the node's state wins over one made from the config. The type name is spread
    // last, so it replaces any schema the config carries.
    const info =
      drawingState(drawing).geometryInfo ??
      this.createGeometryInfo(config && { ...config, schema: drawing.type.name })
    return info?.getDrawingSchema() !== 'picture' && isInDrawing(drawing) ? null : info
  }
}

/**
 * Starts at the parent, so a drawing doesn't count as inside itself, and climbs until a node has
 * no parent.
 */
function isInDrawing(node: Node): boolean {
  for (let at = parentOf(node); at; at = parentOf(at)) if (at.is('Drawing')) return true
  return false
}

function parentOf(node: Node): Node | undefined {
  return node.getState<Node>('parent')
}
