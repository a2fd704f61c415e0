/**
 * A map that forgets what hasn't been asked for in a while. It keeps two halves: a full young one
 * becomes the old one, whose entries come back when they are asked for and are dropped at the next turn.
 */
export class BoundedCache<K, V extends object> {
  readonly #halfSize: number
  #young = new Map<K, V>()
  #old = new Map<K, V>()

  /** Holds at most `size` entries, and one more where that is odd. */
  constructor(size: number) {
    this.#halfSize = Math.ceil(size / 2)
  }

  get(key: K): V | undefined {
    const recent = this.#young.get(key)
    if (recent) return recent
    const found = this.#old.get(key)
    if (found) this.set(key, found)
    return found
  }

  set(key: K, value: V): void {
    if (this.#young.size >= this.#halfSize) {
      this.#old = this.#young
      this.#young = new Map()
    }
    this.#young.set(key, value)
  }

  clear(): void {
    this.#young.clear()
    this.#old.clear()
  }
}
