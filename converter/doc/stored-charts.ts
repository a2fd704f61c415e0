import { attempt } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import type { StreamFolder } from '../container/stream-file.ts'

/** Writes the chart that a file consists of as the part `target` of another one; false for what is no chart. */
export type ChartAdder = (bytes: Uint8Array, file: BuiltPackage, target: string) => boolean

/**
 * Charts of another office program, which keeps each as a file of its own. Their pictures in the text may have been made
 * before their values were known.
 */
export class StoredCharts {
  readonly #objects: StreamFolder | undefined
  readonly #file: BuiltPackage
  readonly #add: ChartAdder
  /** by the object's number; undefined for objects of other kinds */
  readonly #parts = new Map<number, string | undefined>()

  constructor(objects: StreamFolder | undefined, file: BuiltPackage, add: ChartAdder) {
    this.#objects = objects
    this.#file = file
    this.#add = add
  }

  /** The id by which `part` refers to the chart that the object with this number is. */
  idOf(part: string, object: number): string | undefined {
    if (!this.#parts.has(object)) this.#parts.set(object, this.#open(object))
    const target = this.#parts.get(object)
    return target && this.#file.relate(part, { type: 'chart', target, external: false })
  }

  #open(object: number): string | undefined {
    const bytes = this.#objects?.folder(`_${object}`)?.read('package_stream')
    const target = `charts/chart${object}.xml`
    const isChart = bytes && attempt('A chart', () => this.#add(bytes, this.#file, target))
    return isChart ? target : undefined
  }
}
