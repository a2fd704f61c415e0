import { partitionPoint } from '#common/partition-point.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { TextMark } from './text-marks.ts'

/** Gives the marks of a text one after the other, as somebody goes through its characters. */
export class MarkRow {
  /** in the order of the text */
  readonly #marks: readonly TextMark[]
  #next: number

  /** Begins with the marks at the character `from`. */
  constructor(marks: readonly TextMark[], from: number) {
    this.#marks = marks
    this.#next = partitionPoint(marks, ({ at }) => at < from)
  }

  /** Infinite where there are no more. */
  get nextPlace(): number {
    return this.#marks[this.#next]?.at ?? Number.POSITIVE_INFINITY
  }

  /** The elements of all marks up to that character. */
  takeUpTo(at: number): XmlElement[] {
    const taken: XmlElement[] = []
    while (this.nextPlace <= at) taken.push(this.#marks[this.#next++]!.element)
    return taken
  }
}
