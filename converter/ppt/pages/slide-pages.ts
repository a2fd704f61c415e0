import { findRecord } from '../../art/records.ts'
import { attempt } from '../../attempt.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageEntry } from '../deck-document.ts'
import type { DeckSource, PageSource } from '../page-source.ts'
import { deckRecord } from '../record-types.ts'
import { readRole } from '../shapes/shape-role.ts'
import { hasWords } from '../text/stored-text.ts'
import { TextStyles } from '../text/text-styles.ts'
import { listedTexts } from './listed-texts.ts'
import type { MasterPages, StoredMaster } from './master-pages.ts'
import { contentElement, shapeElements } from './page-elements.ts'
import { type PageLines, readPageLines } from './page-lines.ts'
import { lostPage, readPage, type StoredPage } from './stored-page.ts'

/** What the part of a slide holds. Throws when the file doesn't have the slide. */
export function writeSlide(
  { partNumber, texts }: PageEntry,
  part: string,
  deck: DeckSource,
  masters: MasterPages,
): XmlElement {
  const { document, stored, budget, file } = deck
  const record = stored.part(partNumber)
  const isLost = record?.type !== deckRecord.slide
  if (isLost && !(stored.isDamaged && [...texts.values()].some(hasWords))) {
    throw new Error(`The file has no slide ${partNumber}.`)
  }
  const page = isLost ? lostPage : readPage(record, budget)
  const master = masters.masterOf(page)
  const look = masters.lookFor(page, master)
  const styles = master?.styles ?? new TextStyles([], document.environment)
  const source: PageSource = { deck, part, look, styles, texts }
  if (master) {
    const target = masters.layoutFor(master, look)
    file.relate(part, { type: 'slideLayout', target, external: false })
  }
  const lines = attempt('The footer of a slide', () => linesOf(page, deck))
  const shapes = [
    ...(master && lines && page.showsMaster ? lineElements(master, lines, source) : []),
    ...shapeElements(page.shapes, source),
    // Behind their shapes, all slides have colours.
    ...(stored.isDamaged && page.colors.length === 0
      ? listedTexts(page.shapes, master?.page.shapes ?? [], source)
      : []),
  ]
  const background = page.hasMasterBackground ? undefined : page.background
  return makeElement(
    'p:sld',
    { show: isHidden(page) ? 0 : undefined, showMasterSp: page.showsMaster ? undefined : 0 },
    [contentElement(background, shapes, source)],
  )
}

/** in what a slide says of how it is shown */
const flagsOffset = 10
const hiddenBit = 4

function isHidden({ records }: StoredPage): boolean {
  const settings = findRecord(records, deckRecord.showSettings)?.content
  return (
    settings !== undefined &&
    settings.length >= flagsOffset + 2 &&
    (settings.u16(flagsOffset) & hiddenBit) !== 0
  )
}

/** The instance of the record with the deck's own lines for all slides */
const forSlides = 3

function linesOf(page: StoredPage, { document }: DeckSource): PageLines | undefined {
  if (page.isTitle && document.leavesTitlesBare) return undefined
  return readPageLines(page.records) ?? readPageLines(document.records, forSlides)
}

/** The master has the room for these lines, and their look; each slide says which of them it shows. */
function lineElements({ page, texts }: StoredMaster, lines: PageLines, source: PageSource) {
  const shown = new Map([
    ['date', lines.hasDate && lines.date !== ''],
    ['number', lines.hasNumber],
    ['footer', lines.hasFooter && lines.footer !== ''],
  ])
  const shapes = page.shapes.filter(shape => shown.get(readRole(shape).pageLine ?? ''))
  return shapeElements(shapes, { ...source, texts, pageLines: lines })
}
