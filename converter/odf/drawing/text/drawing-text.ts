import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { automaticColor } from '../../automatic-color.ts'
import { fontOf } from '../../font-of.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Properties } from '../../properties.ts'
import { DrawnRuns, type TextReferences } from './drawn-runs.ts'
import { beginsAtSide, withoutLastTabs } from './end-tabs.ts'
import { type ListLevel, levelCount, readListLevel } from './list-level.ts'
import { makeParagraphLook } from './paragraph-look.ts'
import { TextLooks } from './text-looks.ts'

/** What a shape says of its text. */
export interface TextSurroundings {
  /** for each level of its lists */
  lookAt(level: number): Properties
  /** the list that those without a style of their own follow */
  readonly listStyle: XmlElement | undefined
  readonly tabs: XmlElement | undefined
  /** the colour behind the text */
  readonly ground: string | undefined
}

export interface ShapeText {
  readonly text: TextSurroundings
  /** `a:bodyPr`: the room around the text and where it stands in it */
  readonly room: XmlElement
}

/** Writes the texts of shapes. `own` are the styles of a text from another file. */
export const drawnTextWriter =
  (references: TextReferences, styles: OdfStyles) =>
  (content: XmlElement, shape: ShapeText, own = styles): XmlElement[] =>
    writeDrawnText(content, shape, own, references)

/** The part of a shape that holds its text; nothing for one without any. */
export function writeDrawnText(
  content: XmlElement,
  { room, text }: ShapeText,
  styles: OdfStyles,
  references: TextReferences,
): XmlElement[] {
  const writer = new DrawnBlocks(text, styles, references)
  const blocks = writer.write(content)
  const whole = writer.hasColumns
    ? { ...room, attributes: { ...room.attributes, wrap: 'none' } }
    : room
  return blocks.length > 0 ? [makeElement('p:txBody', {}, [whole, ...blocks])] : []
}

interface ItemPlace {
  readonly level: number
  readonly listStyle: XmlElement | undefined
  /** until the first paragraph of the item is written */
  isFresh: boolean
  readonly isHeader: boolean
}

/** Writes the paragraphs of one shape (`a:p`). */
class DrawnBlocks {
  readonly #surroundings: TextSurroundings
  readonly #styles: OdfStyles
  readonly #references: TextReferences
  readonly #looks: TextLooks
  #hasColumns = false

  constructor(surroundings: TextSurroundings, styles: OdfStyles, references: TextReferences) {
    this.#surroundings = surroundings
    this.#styles = styles
    this.#looks = TextLooks.of(styles)
    this.#references = references
  }

  /** Whether any paragraph that was written only keeps its places in a single line. */
  get hasColumns(): boolean {
    return this.#hasColumns
  }

  /** The blocks in a shape or an item of a list, which has a `place`. */
  write(parent: XmlElement, place?: ItemPlace): XmlElement[] {
    return elements(parent).flatMap(child => {
      if (child.name === 'text:list') return this.#writeList(child, place)
      const isParagraph = child.name === 'text:p' || child.name === 'text:h'
      return isParagraph ? [this.#writeParagraph(child, place)] : []
    })
  }

  #writeList(list: XmlElement, outer: ItemPlace | undefined): XmlElement[] {
    const level = outer ? Math.min(outer.level + 1, levelCount - 1) : 0
    const name = list.attributes['text:style-name']
    const own = name ? this.#styles.find('text:list-style', name) : undefined
    const listStyle = own ?? outer?.listStyle ?? this.#surroundings.listStyle
    return elements(list).flatMap(item => {
      const isHeader = item.name === 'text:list-header'
      return this.write(item, { level, listStyle, isFresh: true, isHeader })
    })
  }

  #writeParagraph(element: XmlElement, place: ItemPlace | undefined): XmlElement {
    const surroundings = this.#surroundings
    const { ground } = surroundings
    const level = place?.level ?? 0
    const style = element.attributes['text:style-name']
    const look = this.#looks.over(surroundings.lookAt(level), 'paragraph', style)
    const isListed = place && look.get('text:enable-numbering') !== 'false'
    const position = {
      level,
      list: isListed ? this.#readList(place) : undefined,
      hasSign: (place?.isFresh && !place.isHeader) ?? false,
      hasTabs: hasTabs(element),
    }
    if (place) place.isFresh = false
    const path = ['style:paragraph-properties', 'style:tab-stops']
    const tabs = this.#styles.findChangeIn('paragraph', style, path) ?? surroundings.tabs
    const [span] = childrenNamed(element, 'text:span')
    const first = this.#looks.over(look, 'text', span?.attributes['text:style-name'])
    const writer = new DrawnRuns(look, this.#looks, this.#references)
    const written = writer.write(element, { look, ground })
    this.#hasColumns ||= writer.hasColumns
    const paragraph = makeParagraphLook(look, position, tabs, fontOf('', first, this.#styles))
    const runs = beginsAtSide(paragraph) ? withoutLastTabs(written) : written
    const last = runs.at(-1)
    const breakLook = last?.name === 'a:br' ? childElement(last, 'a:rPr') : undefined
    return makeElement('a:p', {}, [
      paragraph,
      ...runs,
      // An empty line is as high as text would be there.
      breakLook
        ? { ...breakLook, name: 'a:endParaRPr' }
        : this.#looks.elementFor('a:endParaRPr', runs.length > 0 ? look : first, ground),
    ])
  }

  #readList({ listStyle, level }: ItemPlace): ListLevel | undefined {
    const list = readListLevel(listStyle, level, this.#styles)
    if (!list) return undefined
    const id = list.picture && this.#references.addPicture(list.picture)
    if (!id) {
      if (!list.isAutomatic) return list
      const color = makeColor(automaticColor(this.#surroundings.ground))
      return { ...list, bullet: [...list.bullet, makeElement('a:buClr', {}, [color])] }
    }
    const blip = makeElement('a:buBlip', {}, [makeElement('a:blip', { 'r:embed': id })])
    return { ...list, bullet: list.pictureSize ? [blip, list.pictureSize] : [blip] }
  }
}

/** Also within spans and links */
const hasTabs = (element: XmlElement): boolean =>
  elements(element).some(child => child.name === 'text:tab' || hasTabs(child))
