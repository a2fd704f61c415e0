import { CompoundFile, isCompoundFile } from './container/compound-file.ts'
import type { OfficePackage } from './container/office-package.ts'
import { openPackage } from './container/open-package.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import { isOdf } from './odf/is-odf.ts'
import { isRtf } from './rtf/is-rtf.ts'
import { isPlainText } from './text/is-plain-text.ts'

type FileOpener = (bytes: Uint8Array, budget: ReadingBudget) => OfficePackage

interface Format {
  /** Told by the content: the file's own name may lie. */
  isKind(bytes: Uint8Array): boolean
  load(): Promise<FileOpener>
}

/** Formats that are brought into the parts of a modern file, which its reader then takes. */
const otherFormats: readonly Format[] = [
  { isKind: isOdf, load: async () => (await import('./odf/open-odf.ts')).openOdf },
  { isKind: isRtf, load: async () => (await import('./rtf/open-rtf.ts')).openRtf },
  {
    isKind: bytes => hasStream(bytes, 'WordDocument'),
    load: async () => (await import('./doc/open-doc.ts')).openDoc,
  },
  {
    isKind: bytes => hasStream(bytes, 'Workbook') || hasStream(bytes, 'Book'),
    load: async () => (await import('./xls/open-xls.ts')).openXls,
  },
  {
    isKind: bytes => hasStream(bytes, 'PowerPoint Document'),
    load: async () => (await import('./ppt/open-ppt.ts')).openPpt,
  },
]

/** Programs save web pages under these names, too, and people name plain texts so. */
const textNames = /^(?:doc|dot|rtf|wps|wpt)$/i
const plainText: Format = {
  isKind: isPlainText,
  load: async () => (await import('./text/open-plain-text.ts')).openPlainText,
}

function hasStream(bytes: Uint8Array, name: string): boolean {
  return isCompoundFile(bytes) && new CompoundFile(bytes).hasOwn(name)
}

/** Throws for a file that is of no known kind. What a text is for only the ending of its name tells. */
export async function openOfficeFile(
  bytes: Uint8Array,
  budget: ReadingBudget,
  extension = '',
): Promise<OfficePackage> {
  const formats = textNames.test(extension) ? [...otherFormats, plainText] : otherFormats
  const format = formats.find(({ isKind }) => isKind(bytes))
  const open = format ? await format.load() : openPackage
  return open(bytes, budget)
}
