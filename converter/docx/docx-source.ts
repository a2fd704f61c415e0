import type { OfficePackage, Relationship } from '../container/office-package.ts'
import type { DrawingSurroundings } from '../drawing/placed-drawing.ts'
import type { Theme } from '../drawing/theme.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { LinkedBoxes } from './boxes/linked-boxes.ts'
import type { Comments } from './comments.ts'
import type { BoundTexts } from './fields/bound-texts.ts'
import type { Contents } from './fields/contents.ts'
import type { FieldStack } from './fields/field-stack.ts'
import type { Links } from './fields/links.ts'
import type { Note, Notes } from './notes.ts'
import type { ListJson, ListMap } from './numbering/list-map.ts'
import type { NumberCounter } from './numbering/number-counter.ts'
import type { NumberingDefinitions } from './numbering/numbering-definitions.ts'
import type { ChapterTitle } from './sections/find-chapters.ts'
import type { PageSetup } from './sections/page-setup.ts'
import type { PaintedPages } from './sections/painted-pages.ts'
import type { TextGrid } from './sections/text-grid.ts'
import type { DocxSettings } from './settings.ts'
import type { Palette } from './styles/palette.ts'
import type { CellTextStyle, ParagraphFormats } from './styles/paragraph-formats.ts'
import type { StyleSheet } from './styles/style-sheet.ts'
import type { CellLines } from './tables/cell-lines.ts'
import type { Margins } from './tables/cell-margins.ts'
import type { TableStyles } from './tables/table-styles.ts'
import type { RunFormats } from './text/run-formats.ts'
import type { RunOrders } from './text/run-orders.ts'

/** What all texts of one file share while they are read. */
export interface DocxSource extends SharedSource {
  readonly package: OfficePackage
  readonly images: DrawnImages
  readonly theme: Theme
  readonly palette: Palette
  readonly settings: DocxSettings
  readonly styles: StyleSheet
  readonly tableStyles: TableStyles
  readonly numbering: NumberingDefinitions
  readonly paragraphs: ParagraphFormats
  readonly runs: RunFormats
  /** In which direction runs go. Undefined for files in which their letters alone decide it, see `ordersByRuns`. */
  readonly orders: RunOrders | undefined
  /** Numbers have commas before their decimals, not points. */
  readonly hasDecimalCommas: boolean
  readonly comments: Comments
  readonly notes: Notes
  readonly boundTexts: BoundTexts
  /** as in `DrawingSurroundings` */
  readonly shapeTypes: Map<string, XmlElement>
}

/** What a document has in common with the documents inside it. */
export interface SharedSource {
  readonly links: Links
  /** The body's reader changes it with the sections that it comes to. */
  page: PageSetup
  /** px from the paper's upper edge to the text, where a high header moves it down; it changes with `page` */
  textTop: () => number
  /** What may still be painted on the page that is read, see `PaintedPages`. */
  readonly pages: PaintedPages
  readonly boxes: TextBoxes
  readonly embedded: EmbeddedFiles
}

export interface EmbeddedFiles {
  /** how many were read so far, Word files and others */
  count: number
  readonly documents: EmbeddedDocument[]
}

/** Another Word file whose text stands in this one's. */
export interface EmbeddedDocument {
  readonly source: DocxSource
  readonly part: string
  readonly lists: ListMap
}

/** The text boxes read so far. */
export interface TextBoxes {
  /** Their lists go on from one to the next. */
  readonly counter: NumberCounter
  count: number
  /** how many boxes stand around the one that is read */
  depth: number
  /** how many of their pieces of text are drawn in other letters than their author saw */
  standIns: number
  /** By id, the lists in them; their nodes are made elsewhere and get them afterwards. */
  readonly lists: Map<string, ListJson>
}

/** One text that flows by itself: the body, a header, a note, the text of a box. */
export interface Story {
  readonly kind: 'body' | 'header' | 'footer' | 'note'
  readonly relationships: ReadonlyMap<string, Relationship>
  readonly lists: ListMap
  /** Lists begin anew in notes, headers and text boxes. */
  readonly counter: NumberCounter
  readonly fields: FieldStack
  /** Only the body and the boxes in it have these two. */
  readonly contents?: Contents
  readonly linkedBoxes?: LinkedBoxes
  /** the note whose text this is */
  readonly note?: Note
  /** For a header or footer: the heading of a level that its pages repeat, if there are any. */
  readonly titleOf?: (level: number) => ChapterTitle | undefined
}

/** Whether a text stands above or below that of each page. */
export function isDecoration({ kind }: Story): boolean {
  return kind === 'header' || kind === 'footer'
}

/** Where a row of blocks stands. */
export interface Frame {
  /** px that its lines are wide */
  readonly width: number
  /** how many tables and boxes stand around it */
  readonly depth: number
  /** Only the body's own blocks can be parted by page breaks. */
  readonly isBody: boolean
  /** the grid that the lines of its section stand on, if the section has one */
  readonly grid?: TextGrid
  /** In a section with several columns: where these stand. One of them can end without its page. */
  readonly aroundColumns?: Pick<Frame, 'width' | 'margins'>
  /** The text of a box, which cuts off what reaches out of it. */
  readonly isBox?: boolean
  /** how the table has the text of the cell look, if the blocks stand in one */
  readonly cell?: CellTextStyle
  /** the lines around that cell */
  readonly lines?: CellLines
  /** px that the lines at the sides of the cell take from its text; office programs leave it all of its width */
  readonly sideLines?: number
  /** room that the text leaves around itself, beyond what the engine does */
  readonly margins?: Margins
  /** px that text which begins at a side moves away from there */
  readonly gaps?: Pick<Margins, 'left' | 'right'>
  /** the colour behind the text */
  readonly ground?: string
  /** the colour of letters that name none, which the shape around them gives */
  readonly textColor?: string
}

/** What surrounds the drawings in such a frame. */
export type SurroundingsIn = (frame: Frame) => DrawingSurroundings
