import { localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { presetTableStyle } from './preset-table-styles.ts'
import type { PartLines, PartLook, TablePart, TableStyle } from './table-style.ts'

/** The sides that some files name by the direction of the text */
const sidesOfText: ReadonlyMap<string, string> = new Map([
  ['start', 'left'],
  ['end', 'right'],
])

/** The table styles of a workbook by name: its own, and those that every program knows. */
export class TableStyles {
  readonly #colors: SheetColors
  readonly #own = new Map<string, XmlElement>()
  readonly #overlays: readonly FormatOverlay[]
  /** The elements of `#overlays`: these themselves lack the lines between the cells of a part. */
  readonly #overlayElements: readonly XmlElement[]

  constructor(
    styleSheet: XmlElement | undefined,
    overlays: readonly FormatOverlay[],
    colors: SheetColors,
  ) {
    this.#colors = colors
    this.#overlays = overlays
    this.#overlayElements = childrenNamed(childElement(styleSheet, 's:dxfs'), 's:dxf')
    for (const style of childrenNamed(childElement(styleSheet, 's:tableStyles'), 's:tableStyle')) {
      this.#own.set(style.attributes.name ?? '', style)
    }
  }

  find(name: string): TableStyle | undefined {
    const own = this.#own.get(name)
    return own ? this.#readStyle(own) : presetTableStyle(name, this.#colors)
  }

  #readStyle(style: XmlElement): TableStyle {
    const parts = childrenNamed(style, 's:tableStyleElement').map(({ attributes }) => {
      const size = Number(attributes.size)
      const look = this.#readLook(Number(attributes.dxfId))
      // Nobody asks for a part with a name that isn't among these.
      return [attributes.type as TablePart, size > 1 ? { ...look, size } : look] as const
    })
    return Object.fromEntries(parts)
  }

  #readLook(index: number): PartLook {
    const { font, fill } = this.#overlays[index] ?? {}
    const border = childElement(this.#overlayElements[index], 's:border')
    return { ...(font && { font }), fill, ...(border && { lines: this.#readLines(border) }) }
  }

  #readLines(border: XmlElement): PartLines {
    const lines = elements(border).flatMap(line => {
      const color = this.#colors.ofLine(line)
      const side = localName(line)
      return color ? [[sidesOfText.get(side) ?? side, color] as const] : []
    })
    return Object.fromEntries(lines)
  }
}
