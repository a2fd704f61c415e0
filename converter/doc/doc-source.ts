import type { Media } from '../art/media.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'
import type { DocumentText } from './document-text.ts'
import type { AnchoredShapes } from './floating-shapes.ts'
import type { Formats } from './formats.ts'
import type { AllNotes } from './notes.ts'
import type { ObjectPictures } from './object-pictures.ts'
import type { StoredCharts } from './stored-charts.ts'
import type { TextMarks } from './text-marks.ts'

/** What all texts of one old Word file share while they are written anew. */
export interface DocSource {
  readonly head: DocumentHead
  readonly text: DocumentText
  readonly formats: Formats
  readonly media: Media
  readonly charts: StoredCharts | undefined
  readonly objects: ObjectPictures
  readonly notes: AllNotes
  readonly marks: TextMarks
  readonly shapes: AnchoredShapes | undefined
  /** All sections but the last one (`w:sectPr`), by the first character of the next one. */
  readonly sections: ReadonlyMap<number, XmlElement>
  readonly budget: ReadingBudget
}
