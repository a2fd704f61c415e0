import type { OfficePackage } from './container/office-package.ts'
import type { DocumentPayload } from './document-json.ts'
import type { FileImages } from './images/file-images.ts'
import type { WorkbookPayload } from './xlsx/convert-xlsx.ts'
import { childrenNamed } from './xml/xml-element.ts'

/** Makes of an office file what its engine reads. Of a large workbook `showTop` gets the top first. */
export type PackageReader = (
  file: OfficePackage,
  images: FileImages,
  showTop?: (top: WorkbookPayload) => void,
) => DocumentPayload | WorkbookPayload

interface ReaderEntry {
  /** Found in the content type of the file's main part, or in that part's name. */
  readonly kind: RegExp
  load(): Promise<PackageReader>
}

const readers: readonly ReaderEntry[] = [
  {
    kind: /word/,
    load: async () => (await import('./docx/convert-docx.ts')).convertDocx,
  },
  {
    kind: /presentation|powerpoint|^ppt\//,
    load: async () => (await import('./pptx/convert-pptx.ts')).convertPptx,
  },
  {
    kind: /spreadsheet|ms-excel|^xl\//,
    load: async () => (await import('./xlsx/convert-xlsx.ts')).convertXlsx,
  },
]

/**
 * The reader for a file, told by what its main part is: the file's own name may lie. Throws for a kind
 * that nobody reads.
 */
export function readerFor(file: OfficePackage): Promise<PackageReader> {
  const texts = [mainContentType(file), file.mainPart]
  const entry = readers.find(({ kind }) => texts.some(text => kind.test(text)))
  if (!entry) throw new Error(`No reader takes the main part "${file.mainPart}".`)
  return entry.load()
}

function mainContentType(file: OfficePackage): string {
  const types = childrenNamed(file.readXml('[Content_Types].xml'), 'Override')
  const main = types.find(({ attributes }) => {
    return attributes.PartName?.toLowerCase() === `/${file.mainPart.toLowerCase()}`
  })
  return main?.attributes.ContentType ?? ''
}
