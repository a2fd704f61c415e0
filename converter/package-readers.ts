import { formatOfEnding, type OfficeKind } from '#common/files/office-endings.ts'
import { attemptTop } from './attempt.ts'
import { contentTypeOf } from './container/content-type.ts'
import type { OfficePackage } from './container/office-package.ts'
import type { DocumentPayload } from './document-json.ts'
import { loadFiguresFor, loadMissingFigures } from './fonts/rare-figures.ts'
import type { FileImages } from './images/file-images.ts'
import {
  loadMissingScripts,
  loadScriptsFor,
  loadScriptsForBoxes,
} from './measuring/measured-scripts.ts'
import type { PayloadSteps, Watcher } from './reading.ts'
import { isLongText } from './text-top.ts'
import { descendant, type XmlElement } from './xml/xml-element.ts'

/** Makes of an office file what its engine reads. */
export type PackageReader = (
  file: OfficePackage,
  images: FileImages,
  watcher?: Watcher,
) => PayloadSteps

interface ReaderEntry {
  readonly kind: OfficeKind
  /** Found in the content type of the file's main part, or in that part's name. */
  readonly sign: RegExp
  load(): Promise<PackageReader>
}

const readers: readonly ReaderEntry[] = [
  {
    kind: 'docx',
    sign: /word/,
    async load() {
      const [{ convertText }, { loadReadersOfEmbedded }] = await Promise.all([
        import('./docx/convert-docx.ts'),
        import('./docx/embedded/read-embedded.ts'),
      ])
      return async function* (file, images, watcher) {
        await Promise.all([loadFiguresFor(file), loadReadersOfEmbedded(file)])
        const isSlow = watcher && isLongText(file)
        const top = isSlow && (await attemptTop(() => readTextTop(file, images)))
        if (top) yield top
        const root = await onPlainGround(file.readXml(file.mainPart), file)
        await loadScriptsForBoxes(root)
        const text = convertText(file, images, root)
        // Some files don't list all fonts that they use. These are known only now, so a short text is read again with them.
        const hasNewFigures = !isLongText(file) && (await loadMissingFigures())
        if (!hasNewFigures) return text
        return convertText(file, images, await onPlainGround(file.readXml(file.mainPart), file))
      }
    },
  },
  {
    kind: 'pptx',
    sign: /presentation|powerpoint|^ppt\//,
    async load() {
      const [{ convertBySlide }] = await Promise.all([
        import('./pptx/convert-pptx.ts'),
        // Decks mostly have shapes of these outlines. Without them, the first such shape asks again.
        import('#office/drawing/presets/all-presets.ts').catch(() => {}),
      ])
      return async function* (file, images, watcher) {
        await loadScriptsFor(readFirstSlide(file))
        const steps = convertBySlide(file, images, watcher)
        for (;;) {
          const { done, value } = steps.next()
          if (done) return value
          yield value
          await Promise.all([loadMissingScripts(), loadMissingFigures()])
        }
      }
    },
  },
  {
    kind: 'xlsx',
    sign: /spreadsheet|ms-excel|^xl\/|^workbook/,
    load: async () => (await import('./xlsx/convert-xlsx.ts')).convertTopFirst,
  },
]

/** The whole is read in one go, so the worker can't be asked for pictures: the top has the first ones in it. */
async function readTextTop(
  file: OfficePackage,
  images: FileImages,
): Promise<DocumentPayload | undefined> {
  const [{ readTop }, { convertText }] = await Promise.all([
    import('./docx/read-top.ts'),
    import('./docx/convert-docx.ts'),
    file.unpackAhead(file.mainPart),
  ])
  const top = await onPlainGround(readTop(file), file)
  if (!top) return undefined
  await loadScriptsForBoxes(top)
  return { ...convertText(file, images, top), pictures: await images.readFirst() }
}

/** Pages show one colour behind their text. Few files have a picture or a gradient there, which becomes one. */
async function onPlainGround(
  root: XmlElement | undefined,
  file: OfficePackage,
): Promise<XmlElement | undefined> {
  if (!root || !descendant(root, 'w:background', 'v:background')) return root
  const { withPlainGround } = await import('./docx/sections/plain-ground.ts')
  return withPlainGround(root, file)
}

function readFirstSlide(file: OfficePackage): XmlElement | undefined {
  const parts = [...file.relationshipsOf(file.mainPart).values()]
  const slide = parts.find(({ type }) => type === 'slide')
  return slide && file.readXml(slide.target)
}

/** Loads the reader of files that are rightly named so. */
export async function loadReader(extension: string): Promise<void> {
  const named = formatOfEnding(extension)
  const reader = readers.find(({ kind }) => kind === named?.kind)
  // All readers import `read-figures.ts`. Asked for here, it loads at the same time as the reader, not after it.
  await Promise.all([reader?.load(), import('./drawing/read-figures.ts')])
}

/**
 * The reader for a file, told by what its main part is: the file's own name may lie. Throws for a kind
 * that nobody reads.
 */
export function readerFor(file: OfficePackage): ReaderEntry {
  const texts = [contentTypeOf(file, file.mainPart), file.mainPart]
  const entry = readers.find(({ sign }) => texts.some(text => sign.test(text)))
  if (!entry) throw new Error(`No reader takes the main part "${file.mainPart}".`)
  return entry
}
