import type { BinaryView } from '../container/binary-view.ts'
import { property } from '../docx/embedded/word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { readCharacterFormat } from './character-format.ts'
import type { DocumentHead } from './document-head.ts'
import { fontIn } from './font-names.ts'
import { directionIn, readParagraphProperties } from './paragraph-format.ts'
import { readStoredStyles, type StoredStyle } from './stored-styles.ts'
import { styleId } from './style-id.ts'

/** The styles of a document, and what each of them has switched on. */
export interface Styles {
  /** `w:styles` */
  readonly part: XmlElement
  isOn(style: number, toggle: string): boolean
  /** whether its paragraphs are written from right to left */
  runsLeft(style: number): boolean
  /** the number of its letters' font, if the file says one */
  fontOf(style: number): number | undefined
}
const noStyle = 0xfff

export function readStyles(head: DocumentHead, fonts: readonly string[]): Styles {
  const table = head.table('styles')
  const general = table.part(2, table.u16(0))
  const stored = readStoredStyles(table, general, head)
  const toggles = new Map<number, ReadonlySet<string>>()
  const runs = new Map<number, XmlElement>()

  /** Styles build on each other, and say of some things only that they are unlike below. */
  const togglesOf = (index: number): ReadonlySet<string> => {
    const known = toggles.get(index)
    if (known) return known
    const style = stored[index]
    const on = new Set<string>()
    // A chain that leads back to itself ends here.
    toggles.set(index, on)
    if (!style) return on
    const below = togglesOf(style.base)
    const isOn = (toggle: string) => below.has(toggle)
    const run = readCharacterFormat(characterLists(style), { fonts, isOn }).properties
    runs.set(index, run)
    for (const toggle of below) on.add(toggle)
    for (const { name, attributes } of elements(run)) {
      if (attributes['w:val'] === '1') on.add(name)
      else on.delete(name)
    }
    return on
  }

  const directions = new Map<number, boolean>()
  const runsLeft = (index: number): boolean => {
    const known = directions.get(index)
    if (known !== undefined) return known
    const style = stored[index]
    directions.set(index, false)
    if (!style) return false
    const own = directionIn(paragraphProperties(style, false))
    directions.set(index, own ?? runsLeft(style.base))
    return directions.get(index)!
  }

  const content = stored.flatMap((style, index) => {
    if (!style || style.kind === 'table') return []
    togglesOf(index)
    const paragraph = paragraphProperties(style, runsLeft(style.base))
    return [styleElement(style, index, paragraph, runs.get(index))]
  })
  const languages = {
    ...(head.eastAsianLanguage && { 'w:eastAsia': head.eastAsianLanguage }),
    ...childElement(runs.get(0), 'w:lang')?.attributes,
  }
  return {
    part: makeElement('w:styles', {}, [defaults(general, fonts, languages), ...content]),
    isOn: (style, toggle) => togglesOf(style).has(toggle),
    runsLeft,
    fontOf: style => {
      const chain = new Set<StoredStyle>()
      for (let next = stored[style]; next && !chain.has(next); next = stored[next.base]) {
        const font = characterLists(next).map(fontIn)[0]
        if (font !== undefined) return font
        chain.add(next)
      }
      return general.length >= 14 ? general.u16(12) : undefined
    },
  }
}

function characterLists({ kind, formats }: StoredStyle): BinaryView[] {
  const list = kind === 'paragraph' ? formats[1] : kind === 'character' ? formats[0] : undefined
  return list ? [list] : []
}

/** `runsLeft` holds for the style that it builds on. */
function paragraphProperties({ kind, formats }: StoredStyle, runsLeft: boolean): XmlElement[] {
  const list = kind === 'character' ? undefined : formats[0]
  // Before the modifiers stands the style's own number.
  return list && list.length > 2 ? readParagraphProperties(list.from(2), runsLeft) : []
}

function styleElement(
  { name, kind, base }: StoredStyle,
  index: number,
  paragraph: XmlElement[],
  run: XmlElement | undefined,
): XmlElement {
  return makeElement(
    'w:style',
    {
      'w:type': kind,
      'w:styleId': styleId(index),
      ...(index === 0 && { 'w:default': '1' }),
    },
    [
      property('w:name', name),
      ...(base === noStyle ? [] : [property('w:basedOn', styleId(base))]),
      ...(paragraph.length > 0 ? [makeElement('w:pPr', {}, paragraph)] : []),
      ...(run && run.children.length > 0 ? [run] : []),
    ],
  )
}

/** Text without any format has ten points, in fonts that are named for the scripts of the world. */
function defaults(
  general: BinaryView,
  fonts: readonly string[],
  languages: XmlElement['attributes'],
): XmlElement {
  const font = (at: number) =>
    (at + 2 <= general.length && fonts[general.u16(at)]) || 'Times New Roman'
  const names = { 'w:ascii': font(12), 'w:eastAsia': font(14), 'w:hAnsi': font(16) }
  const run = makeElement('w:rPr', {}, [
    makeElement('w:rFonts', names),
    property('w:sz', 20),
    makeElement('w:lang', languages),
  ])
  return makeElement('w:docDefaults', {}, [makeElement('w:rPrDefault', {}, [run])])
}
