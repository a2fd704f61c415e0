import { viewOf } from '#common/view-of.ts'
import { endOfRecord, isRecordHead, recordHeadSize } from './record-heads.ts'
import { type FontedText, RecordReader, sizeOfText, type TextFormat } from './record-reader.ts'
import { RecordType } from './records.ts'

/** The texts that cells share, as far as they are read. */
export interface SharedTexts {
  readonly texts: readonly FontedText[]
  /** how many there are, unless that is damaged itself */
  readonly count: number
  /** Whether they end where their record does. If not, some of them may be others than they seem. */
  readonly areWhole: boolean
}

/** A text that is lost: cells know the others by their numbers. */
const lostText: FontedText = { text: '', runs: [] }

export function readTexts(record: RecordReader): SharedTexts {
  // how often cells have one of them
  record.skip(4)
  const count = record.u32()
  const texts = readWhile(record, count)
  return { texts, count, areWhole: texts.length === count && record.rest().length === 0 }
}

/**
 * Damaged texts without those that may be others than they seem. `places` is the record behind them, which says where every
 * so-manieth of them is in the stream: those behind the damage are read from there on.
 */
export function mendTexts(
  { texts, count }: SharedTexts,
  stream: Uint8Array,
  format: TextFormat,
  places: { readonly at: number; readonly record: RecordReader } | undefined,
): readonly FontedText[] {
  if (!places) return beforeDamage(texts)
  const { step, starts } = readPlaces(places.record, places.at)
  if (starts.size === 0) return beforeDamage(texts)
  const mended: FontedText[] = []
  const known = [...starts]
  const last = known.at(-1)![0]
  const isCountKnown = count > last && count <= last + step
  for (const [index, [first, place]] of known.entries()) {
    while (mended.length < first) mended.push(lostText)
    const next = known[index + 1]
    const end = next?.[1].at ?? places.at
    const wanted = (next?.[0] ?? (isCountKnown ? count : last + step)) - first
    for (const text of readBetween(partsBetween(stream, place, end), wanted, format)) {
      mended.push(text)
    }
  }
  return mended
}

interface TextPlace {
  /** in the stream */
  readonly at: number
  /** in its record, whose head counts */
  readonly inRecord: number
}

/** bytes of the shortest text */
const leastText = 4

/** By the number of the text. They come in order, and lie before `end`. */
function readPlaces(
  record: RecordReader,
  end: number,
): { readonly step: number; readonly starts: Map<number, TextPlace> } {
  const starts = new Map<number, TextPlace>()
  const placeSize = 8
  const step = record.leftInPart > 2 ? record.u16() : 0
  let last = 0
  const most = end / leastText
  for (let first = 0; step > 0 && first < most && record.leftInPart >= placeSize; first += step) {
    const place = { at: record.u32(), inRecord: record.u16() }
    // unused
    record.skip(2)
    if (place.at <= last || place.at >= end || place.inRecord > place.at) continue
    starts.set(first, place)
    last = place.at
  }
  return { step, starts }
}

/** The content of records from a place on. */
function partsBetween(stream: Uint8Array, { at, inRecord }: TextPlace, to: number): Uint8Array[] {
  const view = viewOf(stream)
  const parts: Uint8Array[] = []
  let head = at - inRecord
  let from = at
  while (from < to) {
    const stored = isRecordHead(view, head) ? endOfRecord(view, head) : to
    // A damaged size may end before the text.
    const end = stored < from ? to : stored
    parts.push(stream.subarray(from, Math.min(end, to)))
    if (end + recordHeadSize > to || view.getUint16(end, true) !== RecordType.continuation) break
    head = end
    from = head + recordHeadSize
  }
  return parts
}

/** So many texts. Where some are damaged, those at the end are told by their sizes, which add up to it. */
function readBetween(
  parts: readonly Uint8Array[],
  count: number,
  format: TextFormat,
): readonly FontedText[] {
  const reader = new RecordReader(parts, format)
  const texts = readWhile(reader, count)
  if (texts.length === count && reader.rest().length === 0) return texts
  const before = beforeDamage(texts)
  const last = parts.findLast(part => part.length > 0) ?? new Uint8Array()
  const behind = readLast(last, count - before.length, format)
  const lost = Array.from({ length: count - before.length - behind.length }, () => lostText)
  return [...before, ...lost, ...behind]
}

function readLast(part: Uint8Array, most: number, format: TextFormat): readonly FontedText[] {
  const view = viewOf(part)
  // How many texts fit in between each place and the end; 0 where they don't
  const counts = new Uint32Array(part.length + 1)
  let start = part.length
  for (let at = part.length - 1; at >= 0; at--) {
    const end = at + sizeOfText(view, at)
    if (end !== part.length && !counts[end]) continue
    counts[at] = (counts[end] ?? 0) + 1
    if (counts[at]! <= most && counts[at]! > counts[start]!) start = at
  }
  return readWhile(new RecordReader([part.subarray(start)], format), counts[start]!)
}

/** Up to so many texts, as far as there are any. */
function readWhile(record: RecordReader, count: number): FontedText[] {
  const texts: FontedText[] = []
  try {
    while (texts.length < count) texts.push(record.richText())
  } catch (error) {
    console.warn(`Only ${texts.length} of ${count} texts can be read.`, error)
  }
  return texts
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what damaged texts have
const meaningless = /[\0-\x08\x0e-\x1f]/

/** Up to signs without a meaning. One of the texts may be empty, but no two are the same. */
function beforeDamage(texts: readonly FontedText[]): readonly FontedText[] {
  const end = texts.findIndex(
    ({ text }, at) => meaningless.test(text) || (text === '' && texts[at + 1]?.text === ''),
  )
  return end === -1 ? texts : texts.slice(0, end)
}
