import { loadPatiently } from '#common/waiting/load-patiently.ts'

/** Loads the parts that only some workbooks need. A workbook without one of them is better than none. */
export class PartLoader {
  readonly #missing = new Set<string>()
  readonly #onChange: () => void

  /** `onChange` is called when `isMissingSome` may have changed. */
  constructor(onChange: () => void = () => {}) {
    this.#onChange = onChange
  }

  /** Whether a part couldn't be loaded, and hasn't been since. The person has to hear of it. */
  get isMissingSome(): boolean {
    return this.#missing.size > 0
  }

  /** Undefined for a part that can't be had. `name` says which it is. */
  async load<Part>(name: string, load: () => Promise<Part>): Promise<Part | undefined> {
    try {
      const part = await loadPatiently(load)
      if (this.#missing.delete(name)) this.#onChange()
      return part
    } catch (error) {
      console.error(`The workbook is shown without a part that can't be loaded: ${name}.`, error)
      this.#missing.add(name)
      this.#onChange()
      return undefined
    }
  }
}
