import { groupBy, sumBy } from 'es-toolkit'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { type FileFontFace, fileFonts } from '#common/fonts/file-fonts.ts'
import { addFontRule, fittedRules } from '#common/fonts/font-rules.ts'
import { hasFont } from '#common/fonts/has-font.ts'
import { loadFileFonts } from '#common/fonts/load-file-fonts.ts'
import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { dataUrl } from '#common/pictures/data-address.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { childElement, childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import { tableWithFonts } from './brings-fonts.ts'
import { fontIdentity } from './font-identity.ts'
import { keepUntilNextFile } from './forget-fonts.ts'
import { readFontBytes } from './stored-font.ts'

/** Decks have some ten, each in up to four cuts. Further ones count as missing. */
const mostFaces = 60
/** Bytes: as many as two fonts with Chinese letters have. */
const mostBytes = 24 * 2 ** 20

/** Characters. Each drawing with letters in such a font holds it. */
const mostForDrawing = 300_000

const cuts = [
  { word: 'regular', weight: 'normal', style: 'normal' },
  { word: 'bold', weight: 'bold', style: 'normal' },
  { word: 'italic', weight: 'normal', style: 'italic' },
  { word: 'boldItalic', weight: 'bold', style: 'italic' },
] as const

interface StoredFace {
  readonly name: string
  readonly cut: (typeof cuts)[number]
  readonly part: string
  /** what the bytes are scrambled with, if they are */
  readonly key?: string
}

/**
 * Has the texts of this file drawn in the fonts that it brings along, but for those that the device has itself. Gives them
 * for the page, which does the same.
 */
export async function loadFontsOf(
  file: OfficePackage,
): Promise<readonly FileFontFace[] | undefined> {
  const { loaded, remove } = await loadFileFonts(readMissingFaces(file))
  const removers = [remove]
  for (const [family, cutsOfIt] of Object.entries(groupBy(loaded, face => face.family))) {
    fileFonts.set(cutsOfIt[0]!.name.toLowerCase(), { family, ...measureLine(family) })
    if (sumBy(cutsOfIt, ({ data }) => data.length) > mostForDrawing) continue
    removers.push(addFontRule(family, cutsOfIt.map(fontRule).join('')))
  }
  keepUntilNextFile(() => {
    for (const takeBack of removers) takeBack()
  })
  return loaded.length > 0 ? loaded : undefined
}

/** Of the fonts that this device lacks, as many as there is room for */
function readMissingFaces(file: OfficePackage): FileFontFace[] {
  const families = new Map<string, string>()
  const isMissing = new Map<string, boolean>()
  const read: FileFontFace[] = []
  /** the cut that a font was first read as, by what the font says of itself */
  const cutsRead = new Map<string, StoredFace['cut']>()
  let room = mostBytes
  // Another file may have other letters under the same names.
  const mark = crypto.getRandomValues(new Uint32Array(2)).join('-')
  for (const { name, cut, part, key } of listFaces(file)) {
    const id = name.toLowerCase()
    if (!isMissing.has(id)) isMissing.set(id, fittedRules.has(id) || !hasFont(name))
    const size = file.sizeOf(part)
    const hasRoom = size > 0 && size <= room && read.length < mostFaces
    if (!isMissing.get(id) || !hasRoom) continue
    const bytes = readFontBytes(file.readBytes(part), key)
    if (!bytes) continue
    room -= size
    const family = families.get(id) ?? `Font ${mark}-${families.size}`
    families.set(id, family)
    const identity = `${id}\n${fontIdentity(bytes) ?? part}`
    // A family without bold letters has its normal ones stored once more in their place: the browser thickens these.
    const { weight, style } = cutsRead.get(identity) ?? cut
    if (!cutsRead.has(identity)) cutsRead.set(identity, cut)
    read.push({ family, name, weight, style, data: dataUrl(bytes, 'font/sfnt') })
  }
  return read
}

const fontRule = ({ family, data, weight, style }: FileFontFace): string =>
  `@font-face{font-family:${quoteFontName(family)};src:url(${data});font-weight:${weight};font-style:${style}}`

function listFaces(file: OfficePackage): StoredFace[] {
  const table = tableWithFonts(file)
  const part = table ?? file.mainPart
  const relationships = file.relationshipsOf(part)
  const root = file.readXml(part)
  const fonts = table
    ? childrenNamed(root, 'w:font')
    : childrenNamed(childElement(root, 'p:embeddedFontLst'), 'p:embeddedFont')
  return fonts.flatMap(font => {
    const name = table
      ? font.attributes['w:name']
      : childElement(font, 'p:font')?.attributes.typeface
    if (!name) return []
    return cuts.flatMap(cut => {
      const stored = findCut(font, cut.word)
      const target = relationships.get(stored?.attributes['r:id'] ?? '')
      if (!target || target.external) return []
      return [{ name, cut, part: target.target, key: stored?.attributes['w:fontKey'] }]
    })
  })
}

const findCut = (font: XmlElement, word: string): XmlElement | undefined =>
  childElement(font, `p:${word}`) ??
  childElement(font, `w:embed${word[0]!.toUpperCase()}${word.slice(1)}`)

/** Thousandths of a font's size, where nothing can be measured */
const usualLine = { ascent: 950, descent: 250 } as const

function measureLine(family: string): { ascent: number; descent: number } {
  const context = measuringContext()
  if (!context) return usualLine
  context.font = namedCssFont(1000, family)
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } =
    context.measureText('x')
  return { ascent, descent }
}
