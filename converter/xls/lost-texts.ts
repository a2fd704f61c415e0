import { viewOf } from '#common/view-of.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { endOfRecord, isRecordHead, recordHeadSize } from './record-heads.ts'
import { endOfText, type FontedText, RecordReader, type TextFormat } from './record-reader.ts'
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
  record.skip(countsSize - 4)
  const count = record.u32()
  const texts = readWhile(record, count)
  return { texts, count, areWhole: texts.length === count && record.rest().length === 0 }
}

/** Where texts stand in the stream of their workbook. */
export interface TextRange {
  /** their record. Undefined where its head is damaged */
  readonly start: number | undefined
  /** the record behind them */
  readonly end: number
  /** what says where every so-manieth of them is */
  readonly places: RecordReader | undefined
}

/**
 * Damaged texts without those that may be others than they seem. Behind the damage they are read from the next place on that is
 * known, and before that and without any places, from the end back.
 */
export function mendTexts(
  { texts, count }: SharedTexts,
  stream: Uint8Array,
  format: TextFormat,
  range: TextRange | undefined,
): readonly FontedText[] {
  if (!range) return beforeDamage(texts)
  const { start, end, places } = range
  const { step, starts } = readPlaces(places, end)
  const endPlace = { at: end, inRecord: 0 }
  if (starts.size === 0) {
    const before = beforeDamage(texts)
    // Their count stands before the first one: where that is whole, it is, too, unless there is no room for so many.
    if (before.length === 0 || start === undefined || count * leastText > end - start) return before
    const inRecord = recordHeadSize + countsSize
    const content = partsBetween(stream, { at: start + inRecord, inRecord }, endPlace)
    return readBetween(content, count, format)
  }
  const mended: FontedText[] = []
  const known = [...starts]
  const last = known.at(-1)![0]
  const isCountKnown = count > last && count <= last + step
  for (const [index, [first, place]] of known.entries()) {
    while (mended.length < first) mended.push(lostText)
    const next = known[index + 1]
    const wanted = (next?.[0] ?? (isCountKnown ? count : last + step)) - first
    const content = partsBetween(stream, place, next?.[1] ?? endPlace)
    for (const text of readBetween(content, wanted, format)) mended.push(text)
  }
  return mended
}

interface TextPlace {
  /** in the stream */
  readonly at: number
  /** in its record, whose head counts */
  readonly inRecord: number
}

/** Bytes before the texts: how often cells have one of them, and how many there are */
const countsSize = 8
/** bytes of the shortest text */
const leastText = 4

/** By the number of the text. They come in order, and lie before `end`. */
function readPlaces(
  record: RecordReader | undefined,
  end: number,
): { readonly step: number; readonly starts: Map<number, TextPlace> } {
  const starts = new Map<number, TextPlace>()
  if (!record) return { step: 0, starts }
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

/** The content of records between two places. */
interface Content {
  readonly parts: readonly Uint8Array[]
  /** Whether they lead to the second place. If not, the head of one is damaged. */
  readonly areAll: boolean
}

function partsBetween(stream: Uint8Array, { at, inRecord }: TextPlace, to: TextPlace): Content {
  const view = viewOf(stream)
  const parts: Uint8Array[] = []
  const lastHead = to.at - to.inRecord
  let head = at - inRecord
  let from = at
  while (from < to.at) {
    const next = head < lastHead ? lastHead : to.at
    const stored = isRecordHead(view, head) ? endOfRecord(view, head) : next
    // A damaged size may end before the text.
    const end = stored < from ? next : stored
    parts.push(stream.subarray(from, Math.min(end, to.at)))
    if (end + recordHeadSize > to.at) break
    const isKnown = end === lastHead || view.getUint16(end, true) === RecordType.continuation
    if (!isKnown) return { parts, areAll: false }
    head = end
    from = head + recordHeadSize
  }
  return { parts, areAll: true }
}

/** So many texts. Where some are damaged, those at the end are told by their sizes, which add up to it. */
function readBetween(
  { parts, areAll }: Content,
  count: number,
  format: TextFormat,
): readonly FontedText[] {
  const reader = new RecordReader(parts, format)
  const texts = readWhile(reader, count)
  if (texts.length === count && reader.rest().length === 0) return texts
  const before = beforeDamage(texts)
  if (!areAll) return before
  const behind = readLast(parts, before.length, count, format)
  const lost = Array.from({ length: count - before.length - behind.length }, () => lostText)
  return [...before, ...lost, ...behind]
}

/** The texts that lead to the end of these parts, which hold `count` of them. The first ones are known. */
function readLast(
  parts: readonly Uint8Array[],
  knownCount: number,
  count: number,
  format: TextFormat,
): readonly FontedText[] {
  const view = viewOf(joinBytes(parts))
  const length = view.byteLength
  const ends: number[] = []
  for (const part of parts) ends.push((ends.at(-1) ?? 0) + part.length)
  let part = 0
  let from = 0
  for (let known = 0; known < knownCount; known++) {
    from = endOfText(view, from, ends, part)
    while (ends[part]! <= from && part < ends.length - 1) part++
  }
  const isEmpty = (at: number) => view.getUint16(at, true) === 0
  // How many texts fit in between each place and the end; 0 where they don't
  const counts = new Uint32Array(length + 1)
  let start = length
  part = ends.length - 1
  for (let at = length - 1; at >= from; at--) {
    while (part > 0 && at < ends[part - 1]!) part--
    const end = endOfText(view, at, ends, part)
    if (end !== length && (!counts[end] || (isEmpty(at) && isEmpty(end)))) continue
    counts[at] = counts[end]! + 1
    if (counts[at]! <= count - knownCount && counts[at]! > counts[start]!) start = at
  }
  const reader = new RecordReader(parts, format)
  reader.skip(start)
  return readWhile(reader, counts[start]!)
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
