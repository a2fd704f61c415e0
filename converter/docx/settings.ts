import { clamp } from 'es-toolkit'
import type { FootnoteLineJson } from '../document-json.ts'
import type { LineHabits } from '../fonts/font-lines.ts'
import {
  apartEndnotes,
  cellTops,
  closeLines,
  footnoteLine,
  insideTabs,
  sharedLayers,
  type TextSettings,
  topChapters,
} from '../text-settings.ts'
import { childElement, childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import { hasOn, isOn, propertyValue, readPx, wholeNumber } from './property-values.ts'

/** Settings that only our readers of other formats write */
type OwnSettings = Required<
  Pick<
    TextSettings,
    'namesTopChapters' | 'keepsTabsInside' | 'keepsCellTops' | 'partsEndnotes' | 'sharesLayers'
  >
>

export interface DocxSettings extends LineHabits, OwnSettings {
  /** px between the stops that a tab finds where the paragraph sets none */
  readonly tabStep: number
  readonly hasEvenHeaders: boolean
  readonly showsPageColor: boolean
  /** Word processors are to work out all fields when they open the text. */
  readonly updatesFields: boolean
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly joinsSpacing: boolean
  /** A paragraph that ends in a page break leaves an empty line at the top of the next page. */
  readonly endsBelowBreaks: boolean
  /** the line above footnotes */
  readonly footnoteLine?: FootnoteLineJson
  /** Tables begin with their border, not with their text, at the margin. */
  readonly alignsTableBorders: boolean
  /** A page may end after any line in a cell: nothing is done there against widows and orphans. */
  readonly partsLinesInCells: boolean
  /** See `LineBreakerOptions`. */
  readonly narrowsSpaces: boolean
  /** Justified lines that end by a break are as wide as others. */
  readonly stretchesBreaks: boolean
  /** Paragraphs that ask for a page of their own begin right at its top. */
  readonly beginsPagesAtTop: boolean
  /** Columns are about equally high where other text follows below them. */
  readonly balancesColumns: boolean
  /** Lines in tables stand on the page's grid like those of other text. */
  readonly hasGridInCells: boolean
  /** Spaces are half as wide as East Asian signs. */
  readonly hasHalfWidthSpaces: boolean
  /** of its author's country */
  readonly decimalSign: string | undefined
  /** East Asian points and brackets that follow each other stand closer. */
  readonly closesPoints: boolean
  /** Text in the document's usual style has that one's size and alignment in tables, too, whatever their style says. */
  readonly keepsUsualStyleInTables: boolean
  /** False where the theme has fonts for the languages of the text alone, and no East Asian one is among them. */
  readonly namesEastAsianFonts: boolean
  /** Lines around the page that are placed by its text also enclose these. */
  readonly bordersSurround: { readonly header: boolean; readonly footer: boolean }
}

/** px between tab stops: where the file doesn't say it, and at least */
const [usualTabStep, leastTabStep] = [48, 4]

/** The versions of word processors, in the numbers of files: what one without a number is made for, and the first that lays out in the new way. */
const [usualMode, newMode] = [12, 15]

/** px between the text and the notes, on which the line lies */
const roomOfLine = 18

function readFootnoteLine(line: XmlElement | undefined): FootnoteLineJson | undefined {
  if (!line) return undefined
  const within = (name: string, most: number) => clamp(Number(line.attributes[name]) || 0, 0, most)
  const color = /^[\da-f]{6}$/.exec(line.attributes.color ?? '')?.[0] ?? '000000'
  return {
    share: within('share', 1),
    thickness: within('thickness', roomOfLine),
    color: `#${color}`,
    place: within('place', 1),
  }
}

export function readSettings(root: XmlElement | undefined): DocxSettings {
  const compatibility = childElement(root, 'w:compat')
  const newer = childrenNamed(compatibility, 'w:compatSetting')
  const find = (name: string) => newer.find(({ attributes }) => attributes['w:name'] === name)
  const mode = find('compatibilityMode')?.attributes['w:val']
  const isNew = (wholeNumber(mode) ?? usualMode) >= newMode
  const languages = childElement(root, 'w:themeFontLang')?.attributes
  const usualStyle = find('overrideTableStyleFontSizeAndJustification')
  return {
    tabStep: Math.max(
      readPx(propertyValue(root, 'w:defaultTabStop')) ?? usualTabStep,
      leastTabStep,
    ),
    hasEvenHeaders: hasOn(root, 'w:evenAndOddHeaders'),
    showsPageColor: hasOn(root, 'w:displayBackgroundShape'),
    updatesFields: hasOn(root, 'w:updateFields'),
    joinsSpacing: !hasOn(compatibility, 'w:doNotUseHTMLParagraphAutoSpacing'),
    endsBelowBreaks: hasOn(compatibility, 'w:splitPgBreakAndParaMark'),
    namesTopChapters: find(topChapters) !== undefined,
    keepsTabsInside: find(insideTabs) !== undefined,
    keepsCellTops: find(cellTops) !== undefined,
    partsEndnotes: find(apartEndnotes) !== undefined,
    sharesLayers: find(sharedLayers) !== undefined,
    footnoteLine: readFootnoteLine(childElement(root, footnoteLine)),
    alignsTableBorders: isNew,
    partsLinesInCells: !isNew,
    narrowsSpaces: isNew,
    stretchesBreaks: !hasOn(compatibility, 'w:doNotExpandShiftReturn'),
    beginsPagesAtTop: isNew,
    balancesColumns: !hasOn(compatibility, 'w:noColumnBalance'),
    hasLineGaps: !hasOn(compatibility, 'w:noLeading'),
    partsEastAsianLines: find(closeLines) === undefined,
    hasGridInCells: hasOn(compatibility, 'w:adjustLineHeightInTable'),
    hasHalfWidthSpaces: hasOn(compatibility, 'w:balanceSingleByteDoubleByteWidth'),
    decimalSign: propertyValue(root, 'w:decimalSymbol'),
    closesPoints: /^compress/.test(propertyValue(root, 'w:characterSpacingControl') ?? ''),
    keepsUsualStyleInTables: usualStyle !== undefined && isOn(usualStyle),
    namesEastAsianFonts: languages === undefined || languages['w:eastAsia'] !== undefined,
    bordersSurround: {
      header: !hasOn(root, 'w:bordersDoNotSurroundHeader'),
      footer: !hasOn(root, 'w:bordersDoNotSurroundFooter'),
    },
  }
}
