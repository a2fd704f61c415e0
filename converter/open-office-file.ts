import { formatOfEnding, type OfficeFormat, type OfficeKind } from '#common/office-endings.ts'
import { CompoundFile, isCompoundFile } from './container/compound-file.ts'
import type { OfficePackage } from './container/office-package.ts'
import { openPackage } from './container/open-package.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { isOdf } from './odf/is-odf.ts'
import { isRtf } from './rtf/is-rtf.ts'
import { isPlainText } from './text/is-plain-text.ts'

interface Format<Content> {
  /** Told by the content: the file's own name may lie. */
  isKind(content: Content): boolean
  load(): Promise<(content: Content, budget: ReadingBudget) => OfficePackage>
}

/** Formats that are brought into the parts of a modern file, which its reader then takes. */
const otherFormats = {
  open: {
    isKind: isOdf,
    load: async () => (await import('./odf/open-odf.ts')).openOdf,
  },
  rtf: {
    isKind: isRtf,
    load: async () => (await import('./rtf/open-rtf.ts')).openRtf,
  },
} satisfies Partial<Record<OfficeFormat, Format<Uint8Array>>>

/** Those from before 2007. */
const olderFormats: Readonly<Record<OfficeKind, Format<StreamFile>>> = {
  docx: {
    isKind: streams => streams.hasOwn('WordDocument'),
    load: async () => (await import('./doc/open-doc.ts')).openDoc,
  },
  xlsx: {
    isKind: streams => streams.hasOwn('Workbook') || streams.hasOwn('Book'),
    load: async () => (await import('./xls/open-xls.ts')).openXls,
  },
  pptx: {
    isKind: streams => streams.hasOwn('PowerPoint Document'),
    load: async () => (await import('./ppt/open-ppt.ts')).openPpt,
  },
}

/** Programs save web pages under these names, too, and people name plain texts so. */
const plainText: Format<Uint8Array> = {
  isKind: isPlainText,
  load: async () => (await import('./text/open-plain-text.ts')).openPlainText,
}

/** Loads what opens files that are rightly named so. */
export async function loadOpener(extension: string): Promise<void> {
  const named = formatOfEnding(extension)
  if (named?.format === 'older') await olderFormats[named.kind].load()
  if (named?.format === 'open' || named?.format === 'rtf') await otherFormats[named.format].load()
}

/** Throws for a file that is of no known kind. What a text is for only the ending of its name tells. */
export async function openOfficeFile(
  content: Uint8Array | StreamFile,
  budget: ReadingBudget,
  extension = '',
): Promise<OfficePackage> {
  if (!(content instanceof Uint8Array)) return openOlderFile(content, budget)
  if (isCompoundFile(content)) return openOlderFile(new CompoundFile(content), budget)
  const formats: Format<Uint8Array>[] = Object.values(otherFormats)
  if (isOlderText(extension)) formats.push(plainText)
  const format = formats.find(({ isKind }) => isKind(content))
  const open = format ? await format.load() : openPackage
  return open(content, budget)
}

function isOlderText(extension: string): boolean {
  const named = formatOfEnding(extension)
  return named?.kind === 'docx' && (named.format === 'older' || named.format === 'rtf')
}

async function openOlderFile(streams: StreamFile, budget: ReadingBudget): Promise<OfficePackage> {
  const format = Object.values(olderFormats).find(({ isKind }) => isKind(streams))
  if (!format) throw new Error('The file holds no document.')
  const open = await format.load()
  return open(streams, budget)
}
