import type { OfficeKind } from '#common/files/office-endings.ts'
import type { PagesInView } from './api.ts'
import type { TextWorkbook } from './csv/text-workbook.ts'
import type { DocumentPayload } from './document-json.ts'
import type { FileImages } from './images/file-images.ts'
import type { WorkbookPayload } from './xlsx/workbook-payload.ts'

/** What an engine reads. */
export type OfficePayload = DocumentPayload | WorkbookPayload | TextWorkbook

/** What there is of a file by now. */
export interface ReadPart {
  readonly payload: OfficePayload
  readonly kind: OfficeKind
  /** Plain tables have none. */
  readonly images?: FileImages
  /** some of them, which the page needs next */
  readonly pictures?: ReadonlyMap<string, Blob>
}

/**
 * How every file is read: of a large one comes the top, of a long deck also what is in view, and at the end the whole.
 * A reader may give nothing now and then, so that the worker can answer, and the reading can be ended.
 */
export type Reading = AsyncGenerator<ReadPart | undefined, ReadPart>

/** How one kind of file is read, once its parts are unpacked. */
export type PayloadSteps =
  | Generator<OfficePayload | undefined, OfficePayload>
  | AsyncGenerator<OfficePayload | undefined, OfficePayload>

/** Tells what the person who waits for a file looks at. Without it, a reader gives only the whole. */
export interface Watcher {
  findInView(): PagesInView | undefined
}
