import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { convertFormula } from './formula.ts'

/** Writes where the cells of one sheet lead to. */
export class CellLinks {
  readonly #file: BuiltPackage
  readonly #part: string
  /** the ids of relationships, by address */
  readonly #ids = new Map<string, string>()

  constructor(file: BuiltPackage, part: string) {
    this.#file = file
    this.#part = part
  }

  /** A cell has one link here, whatever part of its text it stands on. `count` equal cells beside each other share it. */
  write(cell: XmlElement, { row, col }: CellPlace, count: number): string | undefined {
    const links = childrenNamed(cell, 'text:p').flatMap(text => childrenNamed(text, 'text:a'))
    const address = links[0]?.attributes['xlink:href']
    if (!address) return undefined
    const ref = `${coordToLabel({ row, col })}:${coordToLabel({ row, col: col + count - 1 })}`
    return `<hyperlink ref="${ref}" r:id="${this.#idOf(address)}"/>`
  }

  #idOf(address: string): string {
    const known = this.#ids.get(address)
    if (known !== undefined) return known
    const target = readLinkPlace(address) ?? address
    // A place in the file itself could stand in the link. Written like this, a long one is there once for all of its cells.
    const id = this.#file.relate(this.#part, { type: 'hyperlink', target, external: true })
    this.#ids.set(address, id)
    return id
  }
}

/** "#Sheet2.A1" leads to a place in the same file, anything else out of it. */
function readLinkPlace(address: string): string | undefined {
  if (!address.startsWith('#')) return undefined
  const place = address.slice(1)
  return place.includes('.') ? convertFormula(`[${place}]`) : place
}
