import type { XmlElement } from '../../xml/xml-element.ts'
import { readSettings } from '../read-settings.ts'

/** How the program that wrote a text lays it out. Older ones did so in their own way. */
export interface LayoutHabits {
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly joinsSpaces: boolean
  /** The room that wide line spacing leaves below the last line counts as part of the space there. */
  readonly joinsLineRoom: boolean
  /** The space above the first paragraph of a page or cell counts. */
  readonly hasSpaceAtTop: boolean
  /** The space below the last paragraph of a cell counts. */
  readonly hasSpaceAtCellEnd: boolean
  /** The space below the last paragraph of a header counts. */
  readonly hasSpaceAtHeaderEnd: boolean
  /** An empty paragraph takes up a line also between a table and the end of its cell. */
  readonly hasLinesBelowTables: boolean
  /** Tab stops are measured from the paragraph's indent, not from the margin of the page. */
  readonly tabsFromIndent: boolean
  /** Text after a tab stays between the margins where its stop lies beyond them. */
  readonly keepsTabsInside: boolean
  /** Borders beside a paragraph stand outside its indents, as in files that came from other word processors. */
  readonly hasLinesOutside: boolean
  /** Numbers of lists look like the end of the item's text, as in files that came from other word processors. */
  readonly numbersFollowEnds: boolean
  /** Justified lines that end by a break are as wide as others. */
  readonly stretchesBreaks: boolean
  /** Lines stand closer than their font asks for. */
  readonly leavesOutGaps: boolean
  /** The endnotes begin a page. */
  readonly partsEndnotes: boolean
}

/** `settings` are those of the file, if it has any, and `program` is what wrote it. */
export function readLayoutHabits(settings: XmlElement | undefined, program: string): LayoutHabits {
  const items = readSettings(settings)
  // Word always joins them, and writes no settings.
  const joinsSpaces =
    items.get('AddParaTableSpacing') === 'false' || program.includes('MicrosoftWord')
  return {
    joinsSpaces,
    joinsLineRoom: joinsSpaces && items.get('UseFormerLineSpacing') === 'true',
    hasSpaceAtTop: items.get('AddParaTableSpacingAtStart') !== 'false',
    hasSpaceAtCellEnd: items.get('AddParaSpacingToTableCells') !== 'false',
    hasSpaceAtHeaderEnd: items.get('HeaderSpacingBelowLastPara') === 'true',
    // Programs that don't name the setting didn't know it yet, unless they name none at all.
    hasLinesBelowTables: items.size > 0 && items.get('CollapseEmptyCellPara') !== 'true',
    tabsFromIndent: items.get('TabsRelativeToIndent') !== 'false',
    keepsTabsInside: !['TabOverMargin', 'TabOverSpacing'].some(name => items.get(name) === 'true'),
    hasLinesOutside: items.get('InvertBorderSpacing') === 'true',
    numbersFollowEnds: items.get('ApplyParagraphMarkFormatToNumbering') === 'true',
    leavesOutGaps: items.get('AddExternalLeading') === 'false',
    partsEndnotes: items.get('ContinuousEndnotes') !== 'true',
    stretchesBreaks: items.size > 0 && items.get('DoNotJustifyLinesWithManualBreak') !== 'true',
  }
}
