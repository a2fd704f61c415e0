import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readSettings } from '../read-settings.ts'

/** How a program leaves room between and in paragraphs. Older ones did so in their own way. */
export interface ParagraphSpaces {
  /** Of the spaces between two paragraphs only the larger counts. */
  readonly areJoined: boolean
  /** So does the room that wide lines leave below the last one: it is no space of its own. */
  readonly joinLineRoom: boolean
  /** The space above the first paragraph of a page or cell counts. */
  readonly countAtTop: boolean
  /** The space below the last one counts. */
  readonly endCells: boolean
  /** So does that below the last one of a header. */
  readonly endHeaders: boolean
  /** An empty paragraph takes up a line also between a table and the end of its cell. */
  readonly hasLinesBelowTables: boolean
  /** Tab stops are measured from the paragraph's indent, not from the margin of the page. */
  readonly tabsFromIndent: boolean
  /** Text after a tab stays between the margins where its stop lies beyond them. */
  readonly keepTabsInside: boolean
  /** Justified lines that end by a break are as wide as others. */
  readonly stretchBreaks: boolean
  /** Lines stand closer than their font asks for. */
  readonly leaveOutGaps: boolean
  /** The endnotes begin a page. */
  readonly partEndnotes: boolean
}

/** `settings` are those of the file, if it has any. */
export function readParagraphSpaces(settings: XmlElement | undefined): ParagraphSpaces {
  const items = readSettings(settings)
  const areJoined = items.get('AddParaTableSpacing') === 'false'
  return {
    areJoined,
    joinLineRoom: areJoined && items.get('UseFormerLineSpacing') === 'true',
    countAtTop: items.get('AddParaTableSpacingAtStart') !== 'false',
    endCells: items.get('AddParaSpacingToTableCells') !== 'false',
    endHeaders: items.get('HeaderSpacingBelowLastPara') === 'true',
    // Programs that don't name the setting didn't know it yet, unless they name none at all.
    hasLinesBelowTables: items.size > 0 && items.get('CollapseEmptyCellPara') !== 'true',
    tabsFromIndent: items.get('TabsRelativeToIndent') !== 'false',
    keepTabsInside: !['TabOverMargin', 'TabOverSpacing'].some(name => items.get(name) === 'true'),
    leaveOutGaps: items.get('AddExternalLeading') === 'false',
    partEndnotes: items.get('ContinuousEndnotes') !== 'true',
    stretchBreaks: items.size > 0 && items.get('DoNotJustifyLinesWithManualBreak') !== 'true',
  }
}

/** The text of a cell without the spaces that don't count there. */
export function trimCell(
  blocks: readonly XmlElement[],
  { countAtTop, endCells }: Pick<ParagraphSpaces, 'countAtTop' | 'endCells'>,
): readonly XmlElement[] {
  if (countAtTop && endCells) return blocks
  return blocks.map((block, index) => {
    const isFirst = index === 0 && !countAtTop
    const isLast = index === blocks.length - 1 && !endCells
    return isFirst || isLast ? withoutSpace(block, isFirst, isLast) : block
  })
}

/** Like `trimCell`, for a frame, whose text ends with its last line in any case. */
export const trimFrame = (
  blocks: readonly XmlElement[],
  { countAtTop }: Pick<ParagraphSpaces, 'countAtTop'>,
) => trimCell(blocks, { countAtTop, endCells: false })

/** The space above a text, in 1/20 pt, and the text without it. */
export function partSpaceAbove(blocks: readonly XmlElement[]): [number, readonly XmlElement[]] {
  const [first, ...others] = blocks
  const spacing = childElement(childElement(first, 'w:pPr'), 'w:spacing')
  const space = Number(spacing?.attributes['w:before'] ?? 0)
  return space > 0 ? [space, [withoutSpace(first!, true, false), ...others]] : [0, blocks]
}

function withoutSpace(paragraph: XmlElement, above: boolean, below: boolean): XmlElement {
  const properties = childElement(paragraph, 'w:pPr')
  const spacing = childElement(properties, 'w:spacing')
  if (!properties || !spacing) return paragraph
  const less = makeElement('w:spacing', {
    ...spacing.attributes,
    ...(above && { 'w:before': 0 }),
    ...(below && { 'w:after': 0 }),
  })
  const replace = (parent: XmlElement, old: XmlElement, next: XmlElement): XmlElement => ({
    ...parent,
    children: parent.children.map(child => (isElement(child) && child === old ? next : child)),
  })
  return replace(paragraph, properties, replace(properties, spacing, less))
}
