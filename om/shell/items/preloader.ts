import type { ItemSettings } from './item-cache.ts'
import type { Selector } from './selectors.ts'

export interface PreloadSettings extends ItemSettings {
  /** items to prepare in each direction */
  readonly preloadCount: number
}

/** One side of the shown item. */
interface Direction {
  /** the last item prepared on this side */
  selector: Selector
  /** items still to prepare */
  count: number
  readonly move: (selector: Selector) => Promise<Selector | null>
}

/**
 * Prepares the shown item and then its neighbours, one at a time, nearest first. The items stay in
 * the item cache; the preloader holds none.
 */
export class Preloader {
  #isCancelled = false
  readonly #forward: Direction
  readonly #backward: Direction

  constructor(
    root: Selector,
    private readonly config: PreloadSettings,
  ) {
    const count = config.preloadCount
    this.#forward = { selector: root, count, move: selector => selector.getNext() }
    this.#backward = { selector: root, count, move: selector => selector.getPrev() }
    // An item that can't be built ends the preloading; whoever shows the item reports it.
    this.#run(root).catch(() => {})
  }

  cancel(): void {
    this.#isCancelled = true
  }

  async #run(root: Selector): Promise<void> {
    await this.#preload(root)
    const [forward, backward] = [this.#forward, this.#backward]
    while (!this.#isCancelled && (forward.count > 0 || backward.count > 0)) {
      await this.#step(forward.count >= backward.count ? forward : backward)
    }
  }

  async #step(direction: Direction): Promise<void> {
    const selector = await direction.move(direction.selector)
    if (selector && (await this.#preload(selector))) {
      direction.selector = selector
      direction.count -= 1
    } else {
      direction.count = 0
    }
  }

  /** Gives whether it is done. */
  async #preload(selector: Selector): Promise<boolean> {
    if (this.#isCancelled) return false
    const item = await selector.getItem(this.config)
    // The item may be closed already, and nobody would release its content.
    if (this.#isCancelled) return false
    await item.preload()
    return true
  }
}
