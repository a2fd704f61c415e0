/** A document repeats a few formats thousands of times; past this the pool starts again. */
const maxValues = 2000
/** What has longer JSON is hardly met twice, and not worth keeping. */
const maxTextLength = 500

/**
 * Gives equal JSON the same value, read once. That saves memory, and values that are identical needn't
 * be compared.
 */
export class JsonPool<J extends object, T> {
  readonly #values = new Map<string, T>()
  readonly #read: (json: J) => T

  constructor(read: (json: J) => T) {
    this.#read = read
  }

  get(json: J): T {
    const text = JSON.stringify(json)
    const known = this.#values.get(text)
    if (known !== undefined) return known

    const value = this.#read(json)
    if (text.length > maxTextLength) return value
    if (this.#values.size >= maxValues) this.#values.clear()
    this.#values.set(text, value)
    return value
  }
}
