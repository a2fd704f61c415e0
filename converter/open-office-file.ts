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
  /** Names that such files usually have. */
  readonly endings: RegExp
  load(): Promise<FileOpener>
}

/** Formats that are brought into the parts of a modern file, which its reader then takes. */
const otherFormats: readonly Format[] = [
  {
    isKind: isOdf,
    endings: /^o[dt][tsp]$/,
    load: async () => (await import('./odf/open-odf.ts')).openOdf,
  },
  {
    isKind: isRtf,
    endings: /^rtf$/,
    load: async () => (await import('./rtf/open-rtf.ts')).openRtf,
  },
  {
    isKind: bytes => hasStream(bytes, 'WordDocument'),
    endings: /^(?:do[ct]|wp[st])$/,
    load: async () => (await import('./doc/open-doc.ts')).openDoc,
  },
  {
    isKind: bytes => hasStream(bytes, 'Workbook') || hasStream(bytes, 'Book'),
    endings: /^(?:xl[ast]|ett?)$/,
    load: async () => (await import('./xls/open-xls.ts')).openXls,
  },
  {
    isKind: bytes => hasStream(bytes, 'PowerPoint Document'),
    endings: /^(?:p[op][st]|dp[st])$/,
    load: async () => (await import('./ppt/open-ppt.ts')).openPpt,
  },
]

/** Programs save web pages under these names, too, and people name plain texts so. */
const plainText: Format = {
  isKind: isPlainText,
  endings: /^(?:doc|dot|rtf|wps|wpt)$/i,
  load: async () => (await import('./text/open-plain-text.ts')).openPlainText,
}

function hasStream(bytes: Uint8Array, name: string): boolean {
  return isCompoundFile(bytes) && new CompoundFile(bytes).hasOwn(name)
}

/** Loads what opens files that are rightly named so. */
export async function loadOpener(extension: string): Promise<void> {
  await otherFormats.find(({ endings }) => endings.test(extension))?.load()
}

/** Throws for a file that is of no known kind. What a text is for only the ending of its name tells. */
export async function openOfficeFile(
  bytes: Uint8Array,
  budget: ReadingBudget,
  extension = '',
): Promise<OfficePackage> {
  const formats = plainText.endings.test(extension) ? [...otherFormats, plainText] : otherFormats
  const format = formats.find(({ isKind }) => isKind(bytes))
  const open = format ? await format.load() : openPackage
  return open(bytes, budget)
}
