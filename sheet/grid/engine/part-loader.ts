import { sleep } from '#common/sleep.ts'

/** ms before each further try. Connections of phones mostly are back that soon. */
const pauses = [300, 1200]

/** Loads the parts that only some workbooks need. A workbook without one of them is better than none. */
export class PartLoader {
  readonly #missing = new Set<string>()

  /** Whether something wasn't to be had, and nobody got it since. The person has to hear of it. */
  get isMissingSome(): boolean {
    return this.#missing.size > 0
  }

  /** Undefined for a part that can't be had. `name` says which it is. */
  async load<Part>(name: string, load: () => Promise<Part>): Promise<Part | undefined> {
    for (const pause of [...pauses, undefined]) {
      try {
        const part = await load()
        this.#missing.delete(name)
        return part
      } catch (error) {
        if (pause !== undefined) await sleep(pause)
        else
          console.error(
            `The workbook is shown without a part that can't be loaded: ${name}.`,
            error,
          )
      }
    }
    this.#missing.add(name)
    return undefined
  }
}
