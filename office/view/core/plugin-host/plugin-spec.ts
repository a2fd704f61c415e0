/*
 * Describes a plugin before it exists: its class, its options and the name it goes by. `config`
 * derives specs with further options, `attach` builds the plugin for a view, and `get` and
 * `detach` find it again in the view's plugin table. A spec keeps no reference to the plugins it
 * built.
 */
import type { EditorView } from '../view/editor-view.ts'
import type { EditorPlugin, PluginSubscriptions } from './editor-plugin.ts'
import type { PluginName } from './view-plugins.ts'

export interface PluginClass {
  /** `never`, because each plugin has options of its own. `PluginSpec` has their type. */
  new (view: EditorView, options: never): EditorPlugin
  readonly name: string
  readonly pluginName: string
  readonly pluginGroupName: string
  readonly pluginDependency: readonly PluginName[]
  readonly pluginSubscriptions: PluginSubscriptions | undefined
}

type OptionsOf<Class extends PluginClass> = InstanceType<Class>['options']

/** A plugin that a view is to have, and its options. Never changes. */
export class PluginSpec<Class extends PluginClass = PluginClass> {
  readonly #pluginClass: Class
  readonly #options: OptionsOf<Class>
  readonly #name: string

  constructor(pluginClass: Class, options: OptionsOf<Class> = {}, name?: string) {
    this.#pluginClass = pluginClass
    this.#options = options
    // `||` rather than `??`, so that an empty name, too, falls through to the next one.
    this.#name = name || pluginClass.pluginName || pluginClass.name
  }

  getName(): string {
    return this.#name
  }

  getGroupName(): string {
    return this.#pluginClass.pluginGroupName
  }

  getSubscriptions(): PluginSubscriptions | undefined {
    return this.#pluginClass.pluginSubscriptions
  }

  get(view: EditorView): EditorPlugin | undefined {
    return view.plugin[this.#name]
  }

  attach(view: EditorView): EditorPlugin {
    const { pluginDependency: dependencies } = this.#pluginClass
    // Dependencies must be in the table already, so they have to be attached earlier. Plugins are
    // entered under their group as well, and a group's name therefore satisfies this, too.
    if (dependencies.some(name => !view.plugin[name])) {
      throw new RangeError(
        `Plugin dependency of ${this.#name} is missing. ${dependencies.join(',')}`,
      )
    }
    // Only builds the plugin; entering it in `view.plugin` is up to the caller.
    return new this.#pluginClass(view, this.#options as never)
  }

  detach(view: EditorView): void {
    this.get(view)?.detach()
  }

  /** The same plugin with some of the options replaced. */
  config(options?: OptionsOf<Class>): PluginSpec<Class> {
    if (!options) return this
    // The name is passed on, since a name given to the constructor would otherwise fall back to
    // that of the class.
    return new PluginSpec(this.#pluginClass, { ...this.#options, ...options }, this.#name)
  }
}
