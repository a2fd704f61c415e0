import { readJsonLines } from '#common/files/json-lines.ts'
import { learnFonts } from '#common/fonts/drawn-font.ts'
import { isUsualLatinText } from '#common/text/characters/latin-pairs.ts'
import { alignmentKeysByShort, renameKeys } from '#sheet/model/style/short-keys.ts'
import type { StyleSnapshot, WorkbookSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { getBrowserLocale } from './browser-locale.ts'

export interface ReadWorkbook {
  readonly objectId: string | undefined
  readonly snapshot: WorkbookSnapshot
}

/** Excel files come with their language, or without any; a text file is a workbook and nothing else. */
type Payload =
  | {
      readonly object_id: string
      readonly content: WorkbookSnapshot
      /** of fonts that its cells have beside the usual ones */
      readonly fontRows?: readonly string[]
    }
  | (WorkbookSnapshot & {
      readonly object_id?: undefined
      readonly content?: undefined
      readonly fontRows?: undefined
    })

/**
 * Reads the JSON text {"data":…}, and has the rules for other than Latin letters loaded where its cells take them.
 * Undefined once nobody wants it any more.
 */
export async function readWorkbook(
  blob: Blob,
  isWanted: () => boolean,
  loadScripts: () => Promise<unknown>,
): Promise<ReadWorkbook | undefined> {
  let scripts: Promise<unknown> | undefined
  const json = await readJsonLines(blob, isWanted, line => {
    // Once is enough: there may be a hundred thousand such lines.
    if (!scripts && !isUsualLatinText(line)) scripts = loadScripts()
  })
  if (json === undefined) return undefined
  const { data } = json as { readonly data: Payload }
  if (data.fontRows) await learnFonts(data.fontRows)
  // A workbook without a language is shown by the browser's, by which text files were read, too.
  const snapshot = { ...getBrowserLocale(), ...(data.content ?? data) }
  // From right to left, Latin letters and numbers need the rules of order, too.
  if (snapshot.style.alignments.some(isRightToLeft)) scripts ??= loadScripts()
  await scripts
  return { objectId: data.object_id, snapshot }
}

/** As workbooks store it; 1 is from left to right. */
const rightToLeft = 2

function isRightToLeft(alignment: StyleSnapshot['alignments'][number]): boolean {
  return renameKeys(alignmentKeysByShort, alignment).readingOrder === rightToLeft
}
