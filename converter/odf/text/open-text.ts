/*
 * Turns an OpenDocument text into a new package with the parts of a modern Word file. `openText`
 * first reads the styles, settings and habits, then lets one `TextWriter` go through the body.
 * That pass fills the collectors for lists, pages, notes, comments and media, which is why most
 * other parts are made after it. The helpers below build the settings, font table and default look
 * from what was gathered.
 */
import { BuiltDocument, documentPart } from '../../container/built-document.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { TextNotes } from '../../text-notes.ts'
import { makeSettings } from '../../text-settings.ts'
import { makeElement } from '../../xml/make-element.ts'
import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { usualDrawingLook } from '../drawing/usual-drawing-look.ts'
import { usualFontSize } from '../lengths.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { programOf } from '../program-of.ts'
import { Annotations } from './annotations.ts'
import { type LayoutHabits, readLayoutHabits } from './layout-habits.ts'
import { ListNumbering } from './list-numbering.ts'
import { NoteNumbers } from './note-numbers.ts'
import { PageTexts } from './page-texts.ts'
import { makeRunProperties } from './run-properties.ts'
import { SectionsByMaster } from './sections-by-master.ts'
import { hasSeenPageEnds } from './seen-page-ends.ts'
import type { TextParts } from './text-parts.ts'
import { TextWriter } from './text-writer.ts'
import { withTitleRooms } from './title-room.ts'
import { tabStepOf } from './usual-stops.ts'
import { usualStyles } from './usual-styles.ts'

/** Brings an OpenDocument text into the parts of a modern Word file. */
export function openText(source: OfficePackage, content: XmlElement): OfficePackage {
  // A file of another kind, such as a sheet, has no `office:text` in its body and stops here,
  // before anything is built.
  const text = descendant(content, 'office:body', 'office:text')
  if (!text) throw new Error('The file holds no text.')
  const look = source.readXml('styles.xml')
  const file = new BuiltDocument(source.budget)
  // Styles of the text and of headers and footers may have the same names.
  const usual = usualDrawingLook(source)
  const styles = new OdfStyles([usualStyles, look, content], usual)
  // Leaves out `content`, whose automatic styles belong to the body alone.
  const pageStyles = new OdfStyles([look], usual)
  const settingsOfFile = source.readXml('settings.xml')
  const habits = readLayoutHabits(settingsOfFile, programOf(source))
  const knowsPageEnds = hasSeenPageEnds(settingsOfFile)
  const media = new Media(source, file)
  const notes = new TextNotes()
  const noteNumbers = new NoteNumbers(look)
  // Media are asked for separately for each part, while habits, note numbers and the collector of
  // notes are shared by all parts.
  const partsOf = (part: string): TextParts => ({
    ...media.partsOf(part),
    habits,
    knowsPageEnds,
    plainColorOf: path => media.plainColorOf(path),
    noteNumbers,
    addNote: (kind, blocks) => notes.add(kind, blocks),
  })

  const pageTexts = new PageTexts(pageStyles, partsOf, file)
  const pages = new SectionsByMaster(pageStyles, pageTexts)
  const lists = new ListNumbering(styles)
  const annotations = new Annotations(text)
  // Only the body gets the annotations. Headers and footers take their parts from `partsOf` as it
  // stands, without them.
  const parts = { ...partsOf(file.mainPart), annotations }
  const writer = new TextWriter(styles, lists, parts, pages)
  const blocks = writer.write(text)
  // Ends the last pages, which no later block has ended. It has to follow `write`, and its result
  // has to stand behind all blocks.
  const last = pages.endSection(hasOnePage(source))
  file.addText(withTitleRooms([...blocks, last], pages.titleRooms), pages.color)

  file.addBeside('styles', makeStyles(styles))
  file.addBeside('fontTable', makeFontTable(styles))
  // What follows was only found while the text was written: its lists, pages, comments and notes.
  const { addPicture } = media.partsOf(documentPart('numbering'))
  // The levels get a tab step only where tab stops count from the indent; elsewhere they get none.
  file.addBeside(
    'numbering',
    lists.makePart(addPicture, habits.tabsFromIndent ? tabStepOf(styles) : undefined),
  )
  file.addBeside('settings', settingsOf(styles, habits, pageTexts, pages, noteNumbers))
  file.addBeside('comments', annotations.makePart())
  notes.addTo(file)
  return file
}

/** Nothing measures texts here, but programs note how many pages they made. */
function hasOnePage(source: OfficePackage): boolean {
  // The count is compared as text: "1" gives true, "12" gives false, and so does a file that notes
  // no count.
  const meta = source.readXml('meta.xml')
  const counts = descendant(meta, 'office:meta', 'meta:document-statistic')?.attributes
  return counts?.['meta:page-count'] === '1'
}

/**
 * Joins the habits of the file's program with what the pages turned out to need and with values
 * that are the same for every text. `hasEvenPages`, `color` and `footnoteLine` are read at the
 * moment of the call, so it belongs behind the writing of the text.
 */
function settingsOf(
  styles: OdfStyles,
  { joinsSpaces, keepsTabsInside, stretchesBreaks, partsEndnotes, leavesOutGaps }: LayoutHabits,
  { hasEvenPages }: PageTexts,
  { color, footnoteLine }: SectionsByMaster,
  noteNumbers: NoteNumbers,
): XmlElement {
  const settings = makeSettings({
    tabStep: tabStepOf(styles),
    hasEvenPages,
    joinsSpaces,
    endsBelowBreaks: false,
    namesTopChapters: true,
    keepsTabsInside,
    keepsCellTops: true,
    partsEndnotes,
    stretchesBreaks,
    showsPageColor: color !== undefined,
    leavesOutGaps,
    hasCloseLines: true,
    sharesLayers: true,
    footnoteLine,
  })
  return { ...settings, children: [...settings.children, ...noteNumbers.makeSettings()] }
}

/**
 * Lists only fonts whose letters all have the same width; without such fonts the table is empty.
 */
function makeFontTable({ fixedFonts }: OdfStyles): XmlElement {
  const fonts = Array.from(fixedFonts, name =>
    makeElement('w:font', { 'w:name': name }, [makeElement('w:pitch', { 'w:val': 'fixed' })]),
  )
  return makeElement('w:fonts', {}, fonts)
}

/** Open office programs draw letters as their fonts have them. */
const joinedLetters = makeElement('w14:ligatures', { 'w14:val': 'standard' })

/** The font of ordinary paragraphs is that of the document, which counts wherever nothing is written. */
function makeStyles(styles: OdfStyles): XmlElement {
  const usual = styles.propertiesOf('paragraph', 'Standard')
  // Defaults reach all text, so only fonts, sizes and the language pass, not the weight or colour
  // of "Standard". The first half of the pattern may match anywhere in a name, so
  // `style:font-name-asian` passes too, while language and country have to match as a whole.
  const own = [...usual].filter(([name]) =>
    /font-(?:name|family|size)|^fo:(?:language|country)$/.test(name),
  )
  // Later entries of a map replace earlier ones: if "Standard" has a size of 10pt, that counts,
  // and the usual size only fills in where it has none.
  const font = new Map([['fo:font-size', `${usualFontSize}pt`], ...own])
  const { children } = makeRunProperties(font, styles)
  const look = makeElement('w:rPr', {}, [...children, joinedLetters])
  const defaults = makeElement('w:rPrDefault', {}, [look])
  // The part holds defaults alone and defines no style by name.
  return makeElement('w:styles', {}, [makeElement('w:docDefaults', {}, [defaults])])
}
