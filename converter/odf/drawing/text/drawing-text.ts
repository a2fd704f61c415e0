import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { showOpenSigns } from '../../../fonts/open-signs.ts'
import { makeElement } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { automaticColor } from '../../automatic-color.ts'
import { fontOf } from '../../font-of.ts'
import type { OdfStyles, Properties } from '../../odf-styles.ts'
import { runsLeft } from '../../runs-left.ts'
import { ScriptLooks } from '../../text/script-looks.ts'
import { countedSpaces, WhiteSpace } from '../../white-space.ts'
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

export interface TextReferences {
  addLink(address: string): string | undefined
  addPicture(path: string): string | undefined
  /** What a field shows, by the element's name; undefined for the text that the file has in it. */
  fieldText(field: XmlElement): string | undefined
}

interface ItemPlace {
  readonly level: number
  readonly listStyle: XmlElement | undefined
  /** until the first paragraph of the item is written */
  isFresh: boolean
  readonly isHeader: boolean
}

/** What letters take from around them. */
interface LettersAround {
  readonly look: Properties
  /** the colour behind them */
  readonly ground: string | undefined
  /** `a:hlinkClick` of the link that they stand in */
  readonly link?: XmlElement
}

/** Elements of which nothing is shown, though they have text. */
const hidden = new Set([
  'office:annotation',
  'text:note',
  'text:ruby-text',
  'svg:title',
  'svg:desc',
])
/** What isn't written as words: white space after it counts. */
const ownSpaces = new Set(['text:s', 'text:tab', 'text:line-break', 'text:page-number'])

/** Writes the texts of shapes. `own` are the styles of a text from another file. */
export const drawnTextWriter =
  (references: TextReferences, styles: OdfStyles) =>
  (content: XmlElement, style: ShapeText, own = styles): XmlElement[] =>
    new DrawingText(own, references).writeBody(content, style)

/** Writes the text of shapes as paragraphs of drawings (`a:p`). */
export class DrawingText {
  readonly #styles: OdfStyles
  readonly #references: TextReferences
  readonly #looks: TextLooks
  /** of the paragraph that is being written, as the next two are */
  #space = new WhiteSpace()
  #scripts = new ScriptLooks(false)
  /** the colour of the paragraph's words, unless they have their own */
  #color: string | undefined
  /** of the shape's text, see `columns` */
  #hasColumns = false

  constructor(styles: OdfStyles, references: TextReferences) {
    this.#styles = styles
    this.#looks = TextLooks.of(styles)
    this.#references = references
  }

  /** The part of a shape that holds its text; nothing for one without any. */
  writeBody(content: XmlElement, { room, text }: ShapeText): XmlElement[] {
    this.#hasColumns = false
    const blocks = elements(content).flatMap(child => this.#writeBlock(child, text, undefined))
    const whole = this.#hasColumns
      ? { ...room, attributes: { ...room.attributes, wrap: 'none' } }
      : room
    return blocks.length > 0 ? [makeElement('p:txBody', {}, [whole, ...blocks])] : []
  }

  #writeBlock(
    element: XmlElement,
    surroundings: TextSurroundings,
    place: ItemPlace | undefined,
  ): XmlElement[] {
    if (element.name === 'text:list') return this.#writeList(element, surroundings, place)
    if (element.name === 'text:p' || element.name === 'text:h') {
      return [this.#writeParagraph(element, surroundings, place)]
    }
    return []
  }

  #writeList(
    list: XmlElement,
    surroundings: TextSurroundings,
    outer: ItemPlace | undefined,
  ): XmlElement[] {
    const level = outer ? Math.min(outer.level + 1, levelCount - 1) : 0
    const name = list.attributes['text:style-name']
    const own = name ? this.#styles.find('text:list-style', name) : undefined
    const listStyle = own ?? outer?.listStyle ?? surroundings.listStyle
    return elements(list).flatMap(item => {
      const place = { level, listStyle, isFresh: true, isHeader: item.name === 'text:list-header' }
      return elements(item).flatMap(child => this.#writeBlock(child, surroundings, place))
    })
  }

  #writeParagraph(
    element: XmlElement,
    surroundings: TextSurroundings,
    place: ItemPlace | undefined,
  ): XmlElement {
    const level = place?.level ?? 0
    const style = element.attributes['text:style-name']
    const look = this.#looks.over(surroundings.lookAt(level), 'paragraph', style)
    const { ground } = surroundings
    const isListed = place && look.get('text:enable-numbering') !== 'false'
    const list = isListed ? this.#readList(place, ground) : undefined
    const position = {
      level,
      list,
      hasSign: (place?.isFresh && !place.isHeader) ?? false,
      hasTabs: hasTabs(element),
    }
    if (place) place.isFresh = false
    const path = ['style:paragraph-properties', 'style:tab-stops']
    const tabs = this.#styles.findChangeIn('paragraph', style, path) ?? surroundings.tabs
    const [span] = childrenNamed(element, 'text:span')
    const first = this.#looks.over(look, 'text', span?.attributes['text:style-name'])
    this.#space = new WhiteSpace()
    this.#scripts = new ScriptLooks(runsLeft(look))
    this.#color = look.get('fo:color')
    const written = this.#writeRuns(element, { look, ground })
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

  #readList({ listStyle, level }: ItemPlace, ground: string | undefined): ListLevel | undefined {
    const list = readListLevel(listStyle, level, this.#styles)
    if (!list) return undefined
    const id = list.picture && this.#references.addPicture(list.picture)
    if (!id) {
      if (!list.isAutomatic) return list
      const color = makeElement('a:buClr', {}, [makeColor(automaticColor(ground))])
      return { ...list, bullet: [...list.bullet, color] }
    }
    const blip = makeElement('a:buBlip', {}, [makeElement('a:blip', { 'r:embed': id })])
    return { ...list, bullet: list.pictureSize ? [blip, list.pictureSize] : [blip] }
  }

  #writeRuns(parent: XmlElement, around: LettersAround): XmlElement[] {
    return parent.children.flatMap(child => {
      if (isElement(child)) return this.#writeInline(child, around)
      return this.#scripts
        .part(showOpenSigns(this.#space.join(child)), around.look)
        .filter(run => run.text !== '')
        .map(run => this.#makeRun(run.text, { ...around, look: run.look }))
    })
  }

  #writeInline(element: XmlElement, around: LettersAround): XmlElement[] {
    const { name, attributes } = element
    const { look } = around
    if (hidden.has(name)) return []
    if (ownSpaces.has(name)) this.#space.passOther()
    if (name === 'text:s') {
      return [this.#makeRun(countedSpaces(element), { ...around, look: this.#scripts.here(look) })]
    }
    if (name === 'text:tab') return [this.#makeRun('\t', around)]
    if (name === 'text:line-break') return [makeElement('a:br', {}, [this.#runLook(around)])]
    if (name === 'text:span') {
      const own = this.#looks.over(look, 'text', attributes['text:style-name'])
      return this.#writeRuns(element, { ...around, look: own })
    }
    if (name === 'text:a') {
      const id = this.#references.addLink(attributes['xlink:href'] ?? '')
      const link =
        id === undefined ? (around.link ?? deadLink) : makeElement('a:hlinkClick', { 'r:id': id })
      return this.#writeRuns(element, { ...around, link })
    }
    if (name === 'text:page-number') {
      const number = makeElement('a:t', {}, ['‹#›'])
      return [makeElement('a:fld', { type: 'slidenum' }, [this.#runLook(around), number])]
    }
    const field = this.#references.fieldText(element)
    if (field) this.#space.passOther()
    if (field && columns.test(field)) this.#hasColumns = true
    return field === undefined ? this.#writeRuns(element, around) : [this.#makeRun(field, around)]
  }

  #makeRun(text: string, around: LettersAround): XmlElement {
    return makeElement('a:r', {}, [this.#runLook(around), makeElement('a:t', {}, [text])])
  }

  #runLook({ look, ground, link }: LettersAround): XmlElement {
    if (!link) return this.#looks.elementFor('a:rPr', look, ground)
    const hasOwnColor = look.get('fo:color') !== this.#color
    const seen = hasOwnColor ? look : new Map([...look, ['fo:color', linkColor]])
    const plain = this.#looks.elementFor('a:rPr', seen, ground)
    return { ...plain, children: [...plain.children, { ...link, children: [keepLook] }] }
  }
}

/** Footers whose parts are kept apart by rows of spaces: each stands in its place only while all are in one line. */
const columns = /\S {5,}\S/

/** A link whose address can't be opened from here. It looks like all others. */
const deadLink = makeElement('a:hlinkClick', { action: 'ppaction://noaction' })

/** Of links whose text has the colour of its paragraph */
const linkColor = '#000080'

/** Also within spans and links */
const hasTabs = (element: XmlElement): boolean =>
  elements(element).some(child => child.name === 'text:tab' || hasTabs(child))

/** Links of such files are underlined only where their text is. */
const keepLook = makeElement('a:extLst', {}, [
  makeElement('a:ext', {}, [makeElement('ahyp:hlinkClr', { val: 'all' })]),
])
