import { attempt } from '../attempt.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { DocumentHead } from './document-head.ts'
import { findFormatPages, rangeOfFormats } from './lost-lists.ts'
import { characterCodes } from './modifier-codes.ts'
import { forEachModifier } from './modifiers.ts'
import { OrderedRanges } from './ordered-ranges.ts'
import { PlaceTable } from './place-table.ts'

/** Characters that stand together in the file and have one format. */
export interface FormatRun {
  /** bytes from the file's beginning */
  readonly from: number
  readonly to: number
  /** The same object for equal formats on one page, so that each is read once. */
  readonly format: BinaryView
}

const pageSize = 512
/** of a page's number: nobody needs the other bits */
const pageNumberBits = 0x3f_ffff

/** Finds the format of a character by its place in the file. */
export class FormatRuns {
  readonly #runs: OrderedRanges<FormatRun>
  readonly #between: BinaryView

  /** `runs` are in order, without overlaps. What lies `between` them has that format. */
  constructor(runs: readonly FormatRun[], between = nothing) {
    this.#runs = new OrderedRanges(runs)
    this.#between = between
  }

  at(place: number): FormatRun {
    const run = this.#runs.from(place)
    if (run && run.from <= place) return run
    return { from: place, to: run?.from ?? Number.MAX_SAFE_INTEGER, format: this.#between }
  }
}

/** The formats of all characters and paragraphs of a file */
export interface TextRuns {
  readonly characters: FormatRuns
  readonly paragraphs: FormatRuns
}

export function readTextRuns(head: DocumentHead, budget: ReadingBudget): TextRuns {
  return {
    characters: readCharacterRuns(head, budget),
    paragraphs: readParagraphRuns(head, budget),
  }
}

/** Their formats begin after a length in bytes. */
function readCharacterRuns(head: DocumentHead, budget: ReadingBudget): FormatRuns {
  const runs = readPages(head, 'characterPages', characterEntrySize, budget, (page, at) => {
    return head.modernList(partOf(page, at + 1, page.u8(at)))
  })
  if (!head.hasChanges) return new FormatRuns(runs)
  // All text has a format, unless that is lost, and nothing else tells what was deleted.
  if (runs.length === 0) throw new Error('Nothing tells which text was deleted.')
  return new FormatRuns(runs, runs.some(({ format }) => isDeleted(format)) ? deleted : nothing)
}

const deleted = new BinaryView(
  Uint8Array.of(characterCodes.deleted & 0xff, characterCodes.deleted >> 8, 1),
)

function isDeleted(format: BinaryView): boolean {
  let isFound = false
  forEachModifier(format, code => {
    isFound ||= code === characterCodes.deleted
  })
  return isFound
}

/** Bytes that a page has for a run: where its format is, and for paragraphs, how high their lines were */
const characterEntrySize = 1
const paragraphEntrySize = 13
const olderParagraphEntrySize = 7

/** Their formats begin after a length in words, with the number of a style. */
function readParagraphRuns(head: DocumentHead, budget: ReadingBudget): FormatRuns {
  const entrySize = head.isOlder ? olderParagraphEntrySize : paragraphEntrySize
  const runs = readPages(head, 'paragraphPages', entrySize, budget, (page, at) => {
    const words = page.u8(at)
    if (head.isOlder) return head.modernFormat(partOf(page, at + 1, words * 2))
    // The length counts its own byte, too. A length of 0 stands for one that follows in the next byte, and doesn't.
    return words ? partOf(page, at + 1, words * 2 - 1) : partOf(page, at + 2, page.u8(at + 1) * 2)
  })
  return new FormatRuns(runs)
}

/** A format ends with its page, whatever its length says. */
function partOf(page: BinaryView, at: number, length: number): BinaryView {
  return page.part(at, Math.min(length, page.length - at))
}

type PagesTable = 'characterPages' | 'paragraphPages'

/** Each page has the places of its runs in front, then one entry a run, and the formats at its end. */
function readPages(
  head: DocumentHead,
  table: PagesTable,
  entrySize: number,
  budget: ReadingBudget,
  readFormat: (page: BinaryView, at: number) => BinaryView,
): FormatRun[] {
  const { main } = head
  const runs: FormatRun[] = []
  let end = 0
  const readPage = (number: number) => {
    const page = main.part(number * pageSize, pageSize)
    const count = page.u8(pageSize - 1)
    const formats = new Map([[0, nothing]])
    for (let run = 0; run < count; run++) {
      const from = page.u32(run * 4)
      const to = page.u32(run * 4 + 4)
      // Formats begin at even places, which are stored halved. 0 stands for no format.
      const at = page.u8((count + 1) * 4 + run * entrySize) * 2
      // With a damaged end, a run would give its format to all text behind it.
      if (from < end || to <= from || to > main.length) continue
      let format = formats.get(at)
      if (!format) {
        format = readFormat(page, at)
        formats.set(at, format)
      }
      runs.push({ from, to, format })
      end = to
    }
  }
  for (const number of numbersOfPages(head, table)) {
    budget.goOn()
    attempt('A page of formats', () => readPage(number))
  }
  return runs
}

/** Of the pages that are listed, or else of those that look like it and aren't listed for the other kind of formats. */
function numbersOfPages(head: DocumentHead, table: PagesTable): readonly number[] {
  const listed = readListedPages(head, table)
  if (listed.isSound) return listed.numbers
  const isForCharacters = table === 'characterPages'
  const others = readListedPages(head, isForCharacters ? 'paragraphPages' : 'characterPages')
  const taken = new Set(others.isSound ? others.numbers : [])
  const [characters, paragraphs] = findFormatPages(head.main, rangeOfFormats(head))
  const found = (isForCharacters ? characters : paragraphs).numbers.filter(page => !taken.has(page))
  return found.length > 0 ? found : listed.numbers
}

/** A damaged table names no page that is for its part of the text. */
function readListedPages(
  head: DocumentHead,
  table: PagesTable,
): { readonly numbers: readonly number[]; readonly isSound: boolean } {
  const { main, isOlder } = head
  const places = new PlaceTable(head.table(table), isOlder ? 2 : 4)
  // A damaged table may name the same page over and over.
  const count = Math.min(places.count, Math.floor(main.length / pageSize))
  const numbers = Array.from({ length: count }, (_, index) => {
    const record = places.record(index)
    return isOlder ? record.u16(0) : record.u32(0) & pageNumberBits
  })
  const isListed = (number: number, index: number) => {
    const at = number * pageSize
    return at + pageSize <= main.length && main.u32(at) === places.place(index)
  }
  return { numbers, isSound: numbers.some(isListed) }
}
