import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

/** What old and open files say of a text as a whole. */
export interface TextSettings {
  /** 1/20 pt from one tab stop to the next, where a paragraph has none of its own */
  readonly tabStep: number | undefined
  readonly hasEvenPages: boolean
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly joinsSpaces: boolean
  /** A paragraph that ends in a page break leaves an empty line at the top of the next page. */
  readonly endsBelowBreaks: boolean
  /** Headers that repeat a heading name that of the page's first line, not the first one to begin on the page. */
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
  /** at its left, 0, up to its right, 1 */
  readonly place: number
}

/** of a paragraph's alignment: the last line is as wide as the others */
export const stretchedEnd = 'stretchesEnd'
/** of a paragraph's end: it is the break before it, so nothing of the paragraph stands below that */
export const endedByBreak = 'isBreak'
/** Modern files name settings of newer programs. They have none for these. */
export const topChapters = 'namesTopChapters'
export const insideTabs = 'keepsTabsInside'
export const cellTops = 'keepsCellTops'
export const apartEndnotes = 'partsEndnotes'
export const closeLines = 'hasCloseLines'
export const sharedLayers = 'sharesLayers'
export const footnoteLine = 'footnoteLine'

/** Writes settings in the form of modern files. */
export function makeSettings({
  tabStep,
  hasEvenPages,
  joinsSpaces,
  endsBelowBreaks,
  namesTopChapters,
  keepsTabsInside,
  keepsCellTops,
  partsEndnotes,
  hasGutterAtTop,
  hasFreeCells,
  stretchesBreaks,
  hasHalfWidthSpaces,
  showsPageColor,
  leavesOutGaps,
  hasCloseLines,
  sharesLayers,
  footnoteLine: line,
}: TextSettings): XmlElement {
  return makeElement('w:settings', {}, [
    showsPageColor ? makeElement('w:displayBackgroundShape') : undefined,
    tabStep ? makeElement('w:defaultTabStop', { 'w:val': tabStep }) : undefined,
    hasEvenPages ? makeElement('w:evenAndOddHeaders') : undefined,
    hasGutterAtTop ? makeElement('w:gutterAtTop') : undefined,
    line && makeElement(footnoteLine, { ...line }),
    makeElement('w:compat', {}, [
      joinsSpaces ? undefined : makeElement('w:doNotUseHTMLParagraphAutoSpacing'),
      hasFreeCells ? undefined : makeElement('w:adjustLineHeightInTable'),
      stretchesBreaks ? undefined : makeElement('w:doNotExpandShiftReturn'),
      hasHalfWidthSpaces ? makeElement('w:balanceSingleByteDoubleByteWidth') : undefined,
      leavesOutGaps ? makeElement('w:noLeading') : undefined,
      endsBelowBreaks ? makeElement('w:splitPgBreakAndParaMark') : undefined,
      namesTopChapters
        ? makeElement('w:compatSetting', { 'w:name': topChapters, 'w:val': 1 })
        : undefined,
      keepsTabsInside
        ? makeElement('w:compatSetting', { 'w:name': insideTabs, 'w:val': 1 })
        : undefined,
      keepsCellTops
        ? makeElement('w:compatSetting', { 'w:name': cellTops, 'w:val': 1 })
        : undefined,
      partsEndnotes
        ? makeElement('w:compatSetting', { 'w:name': apartEndnotes, 'w:val': 1 })
        : undefined,
      hasCloseLines
        ? makeElement('w:compatSetting', { 'w:name': closeLines, 'w:val': 1 })
        : undefined,
      sharesLayers
        ? makeElement('w:compatSetting', { 'w:name': sharedLayers, 'w:val': 1 })
        : undefined,
    ]),
  ])
}
