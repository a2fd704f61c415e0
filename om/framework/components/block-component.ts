import { sleep } from '#common/waiting/sleep.ts'
import { ScrollableComponent, type ScrollableComponentConfig } from './scrollable-component.ts'

declare module './view-component.ts' {
  interface ViewComponentEvents {
    blockRender: [complete: boolean]
  }
}

/** Renders its content block by block, so that the page answers between two blocks. */
export abstract class BlockComponent<
  Config extends ScrollableComponentConfig = ScrollableComponentConfig,
> extends ScrollableComponent<Config> {
  /** The rendering of the item shown, running or finished. */
  protected _renderPromise: Promise<void> | null = null

  /** Tells one item's rendering from the next: a loop whose item has gone stops. */
  #renderRun = 0

  /** Renders the whole content, usually by `renderNext`. */
  protected abstract _renderBlocks(): Promise<void>

  /** Renders the next block and gives whether the content is complete. */
  abstract renderBlock(): Promise<boolean>

  /** Starts the rendering; asked again before `cleanup`, gives the same promise. */
  renderBlocks(): Promise<void> {
    if (!this._renderPromise) {
      if (!this.getComponent()) return Promise.reject(new Error('Render the component first.'))
      this._renderPromise = this._renderBlocks()
    }
    return this._renderPromise
  }

  /** Renders all that is left, one block after the other, until the item goes. */
  async renderNext(): Promise<void> {
    const run = this.#renderRun
    while (run === this.#renderRun) {
      const complete = await this.renderBlock()
      if (run !== this.#renderRun) return
      this.emit('blockRender', complete)
      if (complete) return
      await sleep(0)
    }
  }

  override cleanup(): void {
    this.#renderRun += 1
    this._renderPromise = null
    super.cleanup()
  }
}
