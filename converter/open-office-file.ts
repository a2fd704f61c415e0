import { formatOfEnding, type OfficeFormat, type OfficeKind } from '#common/files/office-endings.ts'
import { CompoundFile, isCompoundFile } from './container/compound-file.ts'
import type { OfficePackage } from './container/office-package.ts'
import { openPackage } from './container/open-package.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { isBrokenOdf, isOdf } from './odf/is-odf.ts'
import { isRtf } from './rtf/is-rtf.ts'
import { isPlainText } from './text/is-plain-text.ts'
import { isWordXml } from './word-xml/is-word-xml.ts'
import { isBareSheet } from './xls/is-bare-sheet.ts'
import { isXmlWorkbook } from './xml-workbook/is-xml-workbook.ts'

interface Format<Content> {
  /** Told by the content: the file's own name may lie. */
  isKind(content: Content): boolean
  /** Loads the function that opens such a file, and what only some files need, if `content` needs it. */
  load(content?: Content): Promise<(content: Content, budget: ReadingBudget) => OfficePackage>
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

/** Formats from before 2007. */
const olderFormats: Readonly<Record<OfficeKind, Format<StreamFile>>> = {
  docx: {
    isKind: streams => streams.hasOwn('WordDocument'),
    load: async streams => {
      // Another office program embeds its files under this name, charts among them (`doc/stored-charts.ts`).
      const hasCharts = streams?.folder('ObjectPool') && streams.read('package_stream')
      const [{ openDoc }, charts] = await Promise.all([
        import('./doc/open-doc.ts'),
        hasCharts ? import('./odf/chart/add-chart-file.ts') : undefined,
      ])
      return (content, budget) => openDoc(content, budget, charts?.addChartFile)
    },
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

/** Named .xls by those who write it. */
const xmlWorkbook: Format<Uint8Array> = {
  isKind: isXmlWorkbook,
  load: async () => (await import('./xml-workbook/open-xml-workbook.ts')).openXmlWorkbook,
}

/** Named .doc by those who write it. */
const wordXml: Format<Uint8Array> = {
  isKind: isWordXml,
  load: async () => (await import('./word-xml/open-word-xml.ts')).openWordXml,
}

/** The same records as in an older workbook, without the container around them. */
const bareSheet: Format<Uint8Array> = {
  isKind: isBareSheet,
  load: async () => (await import('./xls/open-xls.ts')).buildWorkbook,
}

/** Programs save web pages under these names, too, and people name plain texts so. */
const plainText: Format<Uint8Array> = {
  isKind: isPlainText,
  load: async () => (await import('./text/open-plain-text.ts')).openPlainText,
}

/** Asked last, as it looks through the whole file. */
const brokenOpen: Format<Uint8Array> = { ...otherFormats.open, isKind: isBrokenOdf }

/** Loads what opens files that are rightly named so, and what tells whether they need a password. */
export async function loadOpener(extension: string): Promise<void> {
  const named = formatOfEnding(extension)
  if (named?.format === 'older') {
    await Promise.all([olderFormats[named.kind].load(), import('./encrypted-package.ts')])
  } else if (named?.format === 'open') {
    await Promise.all([otherFormats.open.load(), import('./odf/encryption/encrypted-odf.ts')])
  } else if (named?.format === 'rtf') {
    await otherFormats.rtf.load()
  }
}

/** Throws for a file of no known kind. Any text could be a document, so one counts only if `extension` says so. */
export async function openOfficeFile(
  content: Uint8Array | StreamFile,
  budget: ReadingBudget,
  extension = '',
): Promise<OfficePackage> {
  if (!(content instanceof Uint8Array)) return openOlderFile(content, budget)
  if (isCompoundFile(content)) return openOlderFile(new CompoundFile(content), budget)
  const formats: Format<Uint8Array>[] = [
    ...Object.values(otherFormats),
    xmlWorkbook,
    wordXml,
    bareSheet,
  ]
  if (mayBePlain(extension)) formats.push(plainText)
  formats.push(brokenOpen)
  const format = formats.find(({ isKind }) => isKind(content))
  const open = format ? await format.load() : openPackage
  return open(content, budget)
}

function mayBePlain(extension: string): boolean {
  const named = formatOfEnding(extension)
  return named?.kind === 'docx' && named.format !== 'modern'
}

async function openOlderFile(streams: StreamFile, budget: ReadingBudget): Promise<OfficePackage> {
  const format = Object.values(olderFormats).find(({ isKind }) => isKind(streams))
  if (!format) throw new Error('The file holds no document.')
  const open = await format.load(streams)
  return open(streams, budget)
}
