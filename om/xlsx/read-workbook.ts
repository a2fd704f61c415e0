import { readJsonLines } from '#common/json-lines.ts'
import { isUsualLatinText } from '#office/text/characters/latin-pairs.ts'
import { loadScripts } from '#office/text/characters/load-scripts.ts'
import { loadOrMiss } from '#sheet/grid/engine/load-or-miss.ts'
import { alignmentKeysByShort, renameKeys } from '#sheet/model/style/short-keys.ts'
import type { StyleSnapshot, WorkbookSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { getBrowserLocale } from './browser-locale.ts'

export interface ReadWorkbook {
  readonly objectId: string | undefined
  readonly snapshot: WorkbookSnapshot
}

/** Excel files come with their language, or without any; a text file is a workbook and nothing else. */
type Payload =
  | { readonly object_id: string; readonly content: WorkbookSnapshot }
  | (WorkbookSnapshot & { readonly object_id?: undefined; readonly content?: undefined })

/** Loads what drawing this text takes beyond Latin letters, if it has any others. */
export function prepareText(text: string): Promise<void> | undefined {
  return isUsualLatinText(text) ? undefined : prepareScripts()
}

function prepareScripts(): Promise<void> {
  return loadOrMiss('rules of scripts', loadScripts)
}

/** Reads the JSON text {"data":…}. Undefined once nobody wants it any more. */
export async function readWorkbook(
  blob: Blob,
  isWanted: () => boolean,
): Promise<ReadWorkbook | undefined> {
  let scripts: Promise<void> | undefined
  const json = await readJsonLines(blob, isWanted, line => {
    // Once is enough: there may be a hundred thousand such lines.
    scripts ??= prepareText(line)
  })
  if (json === undefined) return undefined
  const { data } = json as { readonly data: Payload }
  // By which text files were read, too.
  const snapshot = { ...getBrowserLocale(), ...(data.content ?? data) }
  // There Latin letters and numbers have an order of their own, too.
  if (snapshot.style.alignments.some(isRightToLeft)) scripts ??= prepareScripts()
  await scripts
  return { objectId: data.object_id, snapshot }
}

function isRightToLeft(alignment: StyleSnapshot['alignments'][number]): boolean {
  return renameKeys(alignmentKeysByShort, alignment).readingOrder === 2
}
