import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

/** What old and open files say of a text as a whole. */
export interface TextSettings {
  /** 1/20 pt from one tab stop to the next, where a paragraph has none of its own */
  readonly tabStep: number | undefined
  /** Even pages have headers and footers of their own. */
  readonly hasEvenPages: boolean
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly joinsSpaces: boolean
  /** A paragraph that ends in a page break leaves an empty line at the top of the next page. */
  readonly endsBelowBreaks: boolean
  /** Where a header repeats a heading, it is that of the page's first line, not the first one that begins on the page. */
  readonly namesTopChapters?: boolean
  /** Text after a tab stays between the margins where its stop lies beyond them. */
  readonly keepsTabsInside?: boolean
  /** The text of a cell begins below its own margin, whatever the others in its row have. */
  readonly keepsCellTops?: boolean
  /** The endnotes begin a page, without a line above them. */
  readonly partsEndnotes?: boolean
  /** Pages are bound at their upper edge. */
  readonly hasGutterAtTop?: boolean
  /** Where the page's lines stand on a grid, those of tables don't. */
  readonly hasFreeCells?: boolean
  /** Justified lines that end by a break are as wide as others. */
  readonly stretchesBreaks?: boolean
  /** In rows of spaces, each is half as wide as an East Asian sign. */
  readonly hasHalfWidthSpaces?: boolean
  /** The pages have a colour, which is seen. */
  readonly showsPageColor?: boolean
  /** Lines stand closer than their font asks for. */
  readonly leavesOutGaps?: boolean
  /** Lines in fonts for East Asian letters stand as close as others. */
  readonly hasCloseLines?: boolean
  /** What is behind the text is behind headers and footers, too. Else those are behind all that the text holds. */
  readonly sharesLayers?: boolean
  readonly footnoteLine?: FootnoteLine
}

/** The line above footnotes */
export interface FootnoteLine {
  /** of the text's width */
  readonly share: number
  /** px */
  readonly thickness: number
  /** six hex digits */
  readonly color: string
  /** 0 at the left of the text, 1 at its right, or between them */
  readonly place: number
}

/*
 * Settings of `TextSettings` for which modern files have no name. They stand among those of newer programs, under the names
 * that they have here.
 */
export const topChapters = 'namesTopChapters'
export const insideTabs = 'keepsTabsInside'
export const cellTops = 'keepsCellTops'
export const apartEndnotes = 'partsEndnotes'
export const closeLines = 'hasCloseLines'
export const sharedLayers = 'sharesLayers'
const ownSettings = [
  topChapters,
  insideTabs,
  cellTops,
  apartEndnotes,
  closeLines,
  sharedLayers,
] as const

/** An element of its own in the settings */
export const footnoteLine = 'footnoteLine'

/** Writes settings in the form of modern files. */
export function makeSettings(settings: TextSettings): XmlElement {
  const { tabStep, footnoteLine: line } = settings
  const flag = (name: string, isOn = false) => (isOn ? makeElement(name) : undefined)
  return makeElement('w:settings', {}, [
    flag('w:displayBackgroundShape', settings.showsPageColor),
    tabStep ? makeElement('w:defaultTabStop', { 'w:val': tabStep }) : undefined,
    flag('w:evenAndOddHeaders', settings.hasEvenPages),
    flag('w:gutterAtTop', settings.hasGutterAtTop),
    line && makeElement(footnoteLine, { ...line }),
    makeElement('w:compat', {}, [
      flag('w:doNotUseHTMLParagraphAutoSpacing', !settings.joinsSpaces),
      flag('w:adjustLineHeightInTable', !settings.hasFreeCells),
      flag('w:doNotExpandShiftReturn', !settings.stretchesBreaks),
      flag('w:balanceSingleByteDoubleByteWidth', settings.hasHalfWidthSpaces),
      flag('w:noLeading', settings.leavesOutGaps),
      flag('w:splitPgBreakAndParaMark', settings.endsBelowBreaks),
      ...ownSettings
        .filter(name => settings[name])
        .map(name => makeElement('w:compatSetting', { 'w:name': name, 'w:val': 1 })),
    ]),
  ])
}
