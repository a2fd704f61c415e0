import { formatOfEnding, type OfficeKind } from '#common/office-endings.ts'
import type { PagesInView } from './api.ts'
import { attempt } from './attempt.ts'
import type { OfficePackage } from './container/office-package.ts'
import type { DocumentPayload } from './document-json.ts'
import type { FileImages } from './images/file-images.ts'
import { isLongText } from './text-top.ts'
import type { WorkbookPayload } from './xlsx/convert-xlsx.ts'
import { childrenNamed } from './xml/xml-element.ts'

/** What an engine reads. */
export type OfficePayload = DocumentPayload | WorkbookPayload

/**
 * Makes of an office file what its engine reads, maybe in steps. Of a large workbook or a long deck `showTop`
 * gets the top first, and then the slides that come into view.
 */
export type PackageReader = (
  file: OfficePackage,
  images: FileImages,
  showTop?: ShowTop,
  findInView?: () => PagesInView | undefined,
) => OfficePayload | Generator<void, DocumentPayload>

type ShowTop = (top: OfficePayload) => void

interface ReaderEntry {
  readonly kind: OfficeKind
  /** Found in the content type of the file's main part, or in that part's name. */
  readonly sign: RegExp
  load(): Promise<PackageReader>
  /** Of a large file `showTop` gets the top. For formats whose reader goes through the whole in one go. */
  showTop?(file: OfficePackage, images: FileImages, showTop: ShowTop): Promise<void>
}

const readers: readonly ReaderEntry[] = [
  {
    kind: 'docx',
    sign: /word/,
    load: async () => (await import('./docx/convert-docx.ts')).convertDocx,
    async showTop(file, images, showTop) {
      if (!isLongText(file)) return
      const [{ readTop }] = await Promise.all([
        import('./docx/read-top.ts'),
        file.unpackAhead(file.mainPart),
      ])
      const top = attempt('The top', () => readTop(file, images))
      if (top) showTop({ ...top, pictures: await images.readFirst() })
    },
  },
  {
    kind: 'pptx',
    sign: /presentation|powerpoint|^ppt\//,
    load: async () => (await import('./pptx/convert-pptx.ts')).convertBySlide,
  },
  {
    kind: 'xlsx',
    sign: /spreadsheet|ms-excel|^xl\//,
    async load() {
      const { convertXlsx } = await import('./xlsx/convert-xlsx.ts')
      return (file, images, showTop) => convertXlsx(file, images, showTop)
    },
  },
]

/** Loads the reader of files that are rightly named so. */
export async function loadReader(extension: string): Promise<void> {
  const named = formatOfEnding(extension)
  const reader = readers.find(({ kind }) => kind === named?.kind)
  // All readers import the second, but a worker would ask for it only when it has the first.
  await Promise.all([reader?.load(), import('./drawing/read-figures.ts')])
}

/**
 * The reader for a file, told by what its main part is: the file's own name may lie. Throws for a kind
 * that nobody reads.
 */
export function readerFor(file: OfficePackage): ReaderEntry {
  const texts = [mainContentType(file), file.mainPart]
  const entry = readers.find(({ sign }) => texts.some(text => sign.test(text)))
  if (!entry) throw new Error(`No reader takes the main part "${file.mainPart}".`)
  return entry
}

function mainContentType(file: OfficePackage): string {
  const types = childrenNamed(file.readXml('[Content_Types].xml'), 'Override')
  const main = types.find(({ attributes }) => {
    return attributes.PartName?.toLowerCase() === `/${file.mainPart.toLowerCase()}`
  })
  return main?.attributes.ContentType ?? ''
}
