import { countingFormatOf } from '../../counting-formats.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'
import type { FontTable } from '../text/font-table.ts'
import { makeFonts } from '../text/run-properties.ts'

interface Level {
  /** the kind of number, by its code in the file */
  format?: number
  start?: number
  /** its place in `alignments` */
  alignment?: number
  /** its place in `followers` */
  follower?: number
  /**
   * Its first character tells its length; the codes 0 to 8 stand for the numbers of these levels. A semicolon ends it.
   */
  text: string
  font?: number
  /** half points */
  size?: number
  isBold?: boolean
  isItalic?: boolean
  /** 1/20 pt, as is `firstLine` */
  left?: number
  firstLine?: number
}

type LevelNumber = Exclude<keyof Level, 'text' | 'isBold' | 'isItalic'>

interface List {
  id?: number
  readonly levels: Level[]
}

/** The words that give a level a number. */
const numberWords: ReadonlyMap<string, LevelNumber> = new Map([
  ['levelnfc', 'format'],
  ['levelstartat', 'start'],
  ['leveljc', 'alignment'],
  ['levelfollow', 'follower'],
  ['f', 'font'],
  ['fs', 'size'],
  ['li', 'left'],
  ['fi', 'firstLine'],
])

const alignments = ['left', 'center', 'right']
/** what stands between a number and its text */
const followers = ['tab', 'space', 'nothing']

/** The lists of a file. */
export class ListTable implements Destination {
  readonly #lists: List[] = []
  #isLevelText = false

  control(word: string, given: number | undefined): void {
    const value = given ?? 0
    const list = this.#lists.at(-1)
    const level = list?.levels.at(-1)
    const numberName = numberWords.get(word)
    if (word === 'list') this.#lists.push({ levels: [] })
    else if (word === 'listlevel') list?.levels.push({ text: '' })
    else if (word === 'listid' && list) list.id = value
    else if (word === 'leveltext') this.#isLevelText = true
    else if (word === 'levelnumbers' || word === 'listname') this.#isLevelText = false
    else if (!level) return
    else if (numberName) level[numberName] = value
    else if (word === 'b') level.isBold = given !== 0
    else if (word === 'i') level.isItalic = given !== 0
  }

  text(text: string): void {
    const level = this.#lists.at(-1)?.levels.at(-1)
    if (level && this.#isLevelText) level.text += text
  }

  closeGroup(): void {
    this.#isLevelText = false
  }

  makeDefinitions(fonts: FontTable): XmlElement[] {
    return this.#lists.flatMap(({ id, levels }) =>
      id === undefined
        ? []
        : makeElement(
            'w:abstractNum',
            { 'w:abstractNumId': id },
            levels.map((level, index) => makeLevel(level, index, fonts)),
          ),
    )
  }
}

function makeLevel(level: Level, index: number, fonts: FontTable): XmlElement {
  const { format = 0, start = 1, alignment = 0, follower = 0 } = level
  const { font, size, left, firstLine = 0 } = level
  const numberFormat = countingFormatOf(format)
  const isBullet = numberFormat === 'bullet'
  const text = level.text
    .slice(1)
    .replace(/;$/, '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they stand for the numbers of levels
    .replace(/[\u0000-\u0008]/g, place => (isBullet ? '' : `%${place.charCodeAt(0) + 1}`))
  // Some programs name a font that the file doesn't have: only its usual round bullet is from Symbol.
  const symbols = text === '\uf0b7' ? 'Symbol' : 'Wingdings'
  const usual = /[\uf000-\uf0ff]/.test(text) ? symbols : undefined
  const name = (font === undefined ? undefined : fonts.nameOf(font)) ?? usual
  const flag = (element: string, isOn: boolean | undefined) =>
    isOn === undefined ? undefined : property(element, isOn ? 1 : 0)
  return makeElement('w:lvl', { 'w:ilvl': index }, [
    property('w:start', start),
    property('w:numFmt', numberFormat),
    property('w:lvlText', text),
    property('w:lvlJc', alignments[alignment] ?? 'left'),
    property('w:suff', followers[follower] ?? 'tab'),
    makeElement('w:pPr', {}, [
      makeElement('w:ind', {
        'w:left': left,
        ...(firstLine < 0 ? { 'w:hanging': -firstLine } : { 'w:firstLine': firstLine }),
      }),
    ]),
    makeElement('w:rPr', {}, [
      name === undefined ? undefined : makeFonts(name),
      flag('w:b', level.isBold),
      flag('w:i', level.isItalic),
      size === undefined ? undefined : property('w:sz', size),
    ]),
  ])
}
