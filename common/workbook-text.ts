/*
 * A workbook as JSON text. Its cells may take a hundred megabytes, which nobody can write or read in one go
 * without a pause that is felt, and what is said of a million rows almost as much. So the rows of both stand
 * in lines of their own, many in each, and no other line begins with a quotation mark:
 *
 *     {"index":{…},"sh_1":{"rowCount":3,"rows":{
 *     "0":{…}
 *     },"cells":{
 *     "0":{…},"1":{…},
 *     "2":{…}
 *     }},"sh_2":{"rows":{
 *     },"cells":{
 *     }}}
 *
 * For anybody else it is JSON like any other: the strings in it hold no line ends.
 */

type ByRow = Readonly<Record<string, unknown>>

interface SheetJson {
  readonly rows?: ByRow | null
  readonly cells?: ByRow | null
}

/** Characters: a line takes a millisecond to read, and no memory of its own as a very long text does. */
const lineLength = 50_000

const isSheet = (key: string): boolean => key.startsWith('sh_')

/** Gives the text in pieces. */
export function* writeWorkbook(workbook: object): Generator<string> {
  let separator = '{'
  for (const [key, value] of Object.entries(workbook)) {
    if (value === undefined) continue
    yield `${separator}${JSON.stringify(key)}:`
    if (isSheet(key)) yield* writeSheet(value)
    else yield JSON.stringify(value)
    separator = ','
  }
  yield '}'
}

function* writeSheet({ rows, cells, ...others }: SheetJson): Generator<string> {
  yield `${JSON.stringify({ ...others, rows: {} }).slice(0, -2)}\n`
  yield* writeLines(rows)
  yield '},"cells":{\n'
  yield* writeLines(cells)
  yield '}}'
}

function* writeLines(byRow: ByRow | null | undefined): Generator<string> {
  let line = ''
  for (const row in byRow) {
    if (line.length > lineLength) {
      yield `${line},\n`
      line = ''
    }
    line += `${line && ','}"${row}":${JSON.stringify(byRow[row])}`
  }
  if (line) yield `${line}\n`
}

const lineEnd = 0x0a

/** Bytes that are read and parsed in less than a frame. */
const pieceSize = 500_000

/** What such a text holds, perhaps with more around the workbook. */
export interface WorkbookText {
  /** All but the rows. */
  readonly json: unknown
  /** in the order of the text */
  readonly sheets: readonly SheetRows[]
}

interface SheetRows {
  readonly rows: ByRow
  readonly cells: ByRow
}

/**
 * Reads the text without holding up the page; `onLine` hears each of its lines. Undefined once nobody wants
 * it any more.
 */
export async function readWorkbookText(
  text: Blob,
  isWanted: () => boolean,
  onLine?: (line: string) => void,
): Promise<WorkbookText | undefined> {
  const tables: Record<string, unknown>[] = []
  let others = ''
  for await (const lines of readLines(text)) {
    if (!isWanted()) return undefined
    for (const line of lines) {
      onLine?.(line)
      if (line.startsWith('"')) {
        const rows = line.slice(0, line.endsWith(',\n') ? -2 : -1)
        Object.assign(tables.at(-1) ?? {}, JSON.parse(`{${rows}}`))
      } else {
        others += line
        if (line.endsWith('\n')) tables.push({})
      }
    }
  }
  const sheets: SheetRows[] = []
  for (let at = 0; at + 1 < tables.length; at += 2) {
    sheets.push({ rows: tables[at]!, cells: tables[at + 1]! })
  }
  return { json: JSON.parse(others), sheets }
}

/** Gives some lines at a time, each with its end. */
async function* readLines(text: Blob): AsyncGenerator<Iterable<string>> {
  let size = pieceSize
  for (let from = 0; from < text.size; ) {
    const bytes = new Uint8Array(await text.slice(from, from + size).arrayBuffer())
    const isLast = from + size >= text.size
    const end = isLast ? bytes.length : bytes.lastIndexOf(lineEnd) + 1
    if (end > 0) yield cutLines(bytes.subarray(0, end))
    from += end
    size = end > 0 ? pieceSize : size * 2
  }
}

function* cutLines(bytes: Uint8Array): Generator<string> {
  for (let from = 0; from < bytes.length; ) {
    const end = bytes.indexOf(lineEnd, from) + 1 || bytes.length
    yield new TextDecoder().decode(bytes.subarray(from, end))
    from = end
  }
}
