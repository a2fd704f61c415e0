/*
 * Holds the renderers that draw shapes, lines and pictures, one for each node type that a subclass
 * names. They are created along with the plugin and looked up by type name afterwards.
 */
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import type { EditorView } from '../core/view/editor-view.ts'
import type { ShapeRenderer } from './shape-renderer.ts'
import './shape.css'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly shape: ShapePlugin
  }
}

export type ShapeRendererConstructor = new (view: EditorView) => ShapeRenderer

/** Draws shapes, lines and pictures as SVG. */
export abstract class ShapePlugin extends EditorPlugin {
  static override readonly pluginName: string = 'shape'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'geometry', 'image']

  readonly draw = this.pm.getPlugin('draw')!
  /**
   * This runs during construction and needs `this.pm`, which the base class has to set first. A
   * subclass must therefore answer `getShapeRendererConstructors` without its own fields.
   */
  readonly #renderers = this.createShapeRenderers()

  /** By the names of the node types. The constructor asks, before a subclass has its own fields. */
  abstract getShapeRendererConstructors(): Readonly<Record<string, ShapeRendererConstructor>>

  createShapeRenderers(): ReadonlyMap<string, ShapeRenderer> {
    const constructors = Object.entries(this.getShapeRendererConstructors())
    return new Map(constructors.map(([schema, Renderer]) => [schema, new Renderer(this.pm)]))
  }

  /**
   * The type argument isn't checked at run time: the caller must know which class is registered
   * under the name.
   */
  getShapeRenderer<Renderer extends ShapeRenderer = ShapeRenderer>(
    schema: string | undefined,
  ): Renderer | undefined {
    return this.#renderers.get(schema ?? '') as Renderer | undefined
  }
}
