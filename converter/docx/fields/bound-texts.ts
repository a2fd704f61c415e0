import type { OfficePackage } from '../../container/office-package.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { symbolText } from '../../fonts/symbol-fonts.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue } from '../property-values.ts'
import { textIn } from '../text/text-in.ts'
import { BoundData, looksPerElement } from './bound-data.ts'
import { fillControl } from './fill-control.ts'
import { writeDate } from './write-date.ts'

/**
 * Content controls (`w:sdt`) may be bound to data that the file brings along, or to what it says of itself, such as its
 * title. Programs that fill in a template change only that, so what stands in the control is out of date.
 */
export class BoundTexts {
  readonly #data: BoundData
  /** By the control, what `fill` gave for it: tables are read several times, and ask for their controls each time. */
  readonly #filled = new WeakMap<XmlElement, XmlElement>()
  readonly #budget: ReadingBudget

  constructor(file: OfficePackage, documentPart: string) {
    this.#data = new BoundData(file, documentPart)
    this.#budget = file.budget
  }

  /** Gives the control with the text that it is bound to, and any other element as it is. */
  fill(element: XmlElement): XmlElement {
    const properties = childElement(element, 'w:sdtPr')
    if (!properties) return element
    let filled = this.#filled.get(element)
    if (!filled) {
      filled = childElement(properties, 'w15:repeatingSection')
        ? this.#repeat(element, properties)
        : this.#write(element, properties)
      this.#filled.set(element, filled)
    }
    return filled
  }

  #write(element: XmlElement, properties: XmlElement): XmlElement {
    const binding = childElement(properties, 'w:dataBinding')?.attributes
    if (!binding || childElement(properties, 'w:picture')) return element
    const value = this.#data.textAt(binding)
    // Without a value, the control keeps its text, such as the hint of what to write there.
    if (!value || !this.#budget.affordElements(Math.floor(value.length / looksPerElement))) {
      return element
    }
    const text = shownText(value, properties)
    // A text that is up to date stays as it is: parts of it may look different.
    if (!text || withoutBlanks(textIn(element)) === withoutBlanks(text)) return element
    return fillControl(element, text, properties)
  }

  /** One item for each element of the data. Where there are more elements than items, copies of the last item are added. */
  #repeat(element: XmlElement, properties: XmlElement): XmlElement {
    const binding = (
      childElement(properties, 'w15:dataBinding') ?? childElement(properties, 'w:dataBinding')
    )?.attributes
    const content = childElement(element, 'w:sdtContent')
    const items = childrenNamed(content, 'w:sdt')
    const last = items.at(-1)
    const count = binding ? this.#data.countAt(binding) : 0
    if (!binding || !content || !last || count === 0 || count === items.length) return element
    const path = BoundData.pathOf(binding)
    const shown = items.slice(0, count)
    const size = countElements(last)
    // The controls in the last item are bound to the last element that had one: paths count from 1.
    const from = `${path}[${items.length}]`
    while (shown.length < count && this.#budget.affordElements(size)) {
      shown.push(withPaths(last, from, `${path}[${shown.length + 1}]`))
    }
    return replaceChildren(element, child =>
      child === content ? { ...content, children: shown } : child,
    )
  }
}

const countElements = (element: XmlElement): number =>
  elements(element).reduce((sum, child) => sum + countElements(child), 1)

/** The element with its controls bound to another place in the data. */
function withPaths(element: XmlElement, from: string, to: string): XmlElement {
  if (!/^w(?:15)?:dataBinding$/.test(element.name)) {
    return replaceChildren(element, child => withPaths(child, from, to))
  }
  const path = BoundData.pathOf(element.attributes)
  if (!path.startsWith(from)) return element
  return {
    ...element,
    attributes: { ...element.attributes, 'w:xpath': to + path.slice(from.length) },
  }
}

/** How the control shows a value; undefined where it shows that already, or something else than a text. */
function shownText(value: string, properties: XmlElement): string | undefined {
  const list = childElement(properties, 'w:dropDownList') ?? childElement(properties, 'w:comboBox')
  if (list) {
    const item = childrenNamed(list, 'w:listItem').find(
      each => each.attributes['w:value'] === value,
    )
    return item?.attributes['w:displayText'] ?? value
  }
  const box = childElement(properties, 'w14:checkbox')
  if (box) return shownBox(value, box)
  const date = childElement(properties, 'w:date')
  if (date && propertyValue(date, 'w:storeMappedDataAs') !== 'text') {
    if (value.slice(0, 10) === date.attributes['w:fullDate']?.slice(0, 10)) return undefined
    const format = propertyValue(date, 'w:dateFormat')
    return format && writeDate(value, format, propertyValue(date, 'w:lid'))
  }
  // A text whose parts look different is stored as markup.
  return value.startsWith('<') ? undefined : value
}

function shownBox(value: string, box: XmlElement): string | undefined {
  const isTicked = readFlag(value)
  const wasTicked = readFlag(childElement(box, 'w14:checked')?.attributes['w14:val'])
  if (isTicked === wasTicked) return undefined
  const sign = childElement(box, isTicked ? 'w14:checkedState' : 'w14:uncheckedState')?.attributes
  const code = Number.parseInt(sign?.['w14:val'] ?? '', 16)
  if (!(code >= 0x20 && code <= 0xffff)) return isTicked ? '☒' : '☐'
  return symbolText(sign?.['w14:font'] ?? '', String.fromCharCode(code))
}

const withoutBlanks = (text: string): string => text.replace(/\s+/g, '')
