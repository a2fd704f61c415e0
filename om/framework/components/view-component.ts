/** The events of view components, by name, with what their listeners get. Each class adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: the classes below fill it by declaration merging
export interface ViewComponentEvents {}

type Listener<Name extends keyof ViewComponentEvents> = (
  ...values: ViewComponentEvents[Name]
) => void

export interface ViewComponentConfig {
  /** Given: the component renders into it while it is constructed, before a subclass has its fields. */
  readonly wrapper?: HTMLElement
}

type Listeners = { [Name in keyof ViewComponentEvents]?: Set<Listener<Name>> }

/**
 * Draws the items of one type inside the type's item view. It is made once, when the item view
 * mounts, and serves one item after another: `initData` starts an item, `cleanup` ends it.
 */
export abstract class ViewComponent<Config extends ViewComponentConfig = ViewComponentConfig> {
  protected readonly _config: Config

  /** The component's own element, once rendered. */
  protected _comp: HTMLElement | null = null

  readonly #listeners: Listeners = {}

  constructor(config: Config) {
    this._config = config
    if (config.wrapper) this.render(config.wrapper)
  }

  /** Makes the component's element inside the given one. */
  protected abstract renderComponent(wrapper: HTMLElement, config: Config): HTMLElement

  render(wrapper: HTMLElement): void {
    this._comp ??= this.renderComponent(wrapper, this._config)
  }

  getComponent(): HTMLElement | null {
    return this._comp
  }

  /** Gives the function that ends the subscription. */
  on<Name extends keyof ViewComponentEvents>(name: Name, listener: Listener<Name>): () => void {
    const listeners: Set<Listener<Name>> = this.#listeners[name] ?? new Set()
    this.#listeners[name] = listeners as Listeners[Name]
    listeners.add(listener)
    return () => listeners.delete(listener)
  }

  protected emit<Name extends keyof ViewComponentEvents>(
    name: Name,
    ...values: ViewComponentEvents[Name]
  ): void {
    const listeners: Set<Listener<Name>> | undefined = this.#listeners[name]
    for (const listener of listeners ?? []) listener(...values)
  }
}
