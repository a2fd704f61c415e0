import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'

interface ListUse {
  list?: number
  /** The levels that begin otherwise than the list says, in order. */
  readonly levels: { start?: number }[]
}

/** Which list each number in the text means. */
export class ListNumbers implements Destination {
  readonly #uses: ListUse[] = []
  /**
   * The ids of lists in the new file, by the numbers that the text has for them (`ls`). An id is the place in `#uses`, counted
   * from 1: RTF files may have a list 0, which means no list in modern ones.
   */
  readonly #ids = new Map<number, number>()

  control(word: string, value?: number): void {
    const use = this.#uses.at(-1)
    if (word === 'listoverride') this.#uses.push({ levels: [] })
    else if (!use) return
    else if (word === 'lfolevel') use.levels.push({})
    else if (value === undefined) return
    else if (word === 'listid') use.list = value
    else if (word === 'levelstartat' && use.levels.length > 0) use.levels.at(-1)!.start = value
    else if (word === 'ls') this.#ids.set(value, this.#uses.length)
  }

  text(): void {}

  /** By what the text calls it, the list's id in a modern file. Undefined where the file has no such list. */
  idOf(number: number | undefined): number | undefined {
    return number === undefined ? undefined : this.#ids.get(number)
  }

  makeNumbers(): XmlElement[] {
    return this.#uses.flatMap(({ list, levels }, use) =>
      list === undefined
        ? []
        : makeElement('w:num', { 'w:numId': use + 1 }, [
            makeElement('w:abstractNumId', { 'w:val': list }),
            ...levels.map(({ start }, index) =>
              start === undefined
                ? undefined
                : makeElement('w:lvlOverride', { 'w:ilvl': index }, [
                    makeElement('w:startOverride', { 'w:val': start }),
                  ]),
            ),
          ]),
    )
  }
}
