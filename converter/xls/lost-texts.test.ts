/*
 * Damages the shared texts of small workbook streams and checks which of them readGlobals still
 * gives. The streams are joined from records, and offsets are computed from the sizes of those
 * before, so that the damage hits chosen texts or the head of a record. A lost text is expected as
 * an empty one, because cells know the others by their numbers.
 */
import { describe, expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import { readGlobals } from './read-globals.ts'
import { RecordType } from './records.ts'
import { end, latin, record, start, u16, u32 } from './testing/build-xls.ts'

describe('shared texts with a damaged place', () => {
  const step = 8
  // All have 15 letters and so take 18 bytes, which lets the tests compute where each one begins.
  const texts = Array.from({ length: 40 }, (_, index) => `This is text ${index + 10}`)
  const stored = texts.map(text => [...u16(text.length), 0, ...latin(text)])
  const textSize = stored[0]!.length
  /** The others stand in the next record, which begins between two places of the list. */
  const inFirst = 20
  const records = [
    record(RecordType.sharedTexts, ...u32(40), ...u32(40), ...stored.slice(0, inFirst).flat()),
    record(RecordType.continuation, ...stored.slice(inFirst).flat()),
  ]
  const from = start(5).length
  const next = from + records[0]!.length
  // The 12 bytes are the head of the record and its two counts. Text 24 is the fifth in the second
  // record, so it begins at next + 4 + 4 * 18.
  const places = [0, 8, 16, 24, 32].flatMap(index => {
    const isInFirst = index < inFirst
    const at = isInFirst ? from + 12 + index * textSize : next + 4 + (index - inFirst) * textSize
    return [...u32(at), ...u16(at - (isInFirst ? from : next)), ...u16(0)]
  })
  const index = record(RecordType.textPlaces, ...u16(step), ...places)

  const readDamaged = (at: number, byte: number, last: readonly number[]) => {
    const stream = Uint8Array.from([...start(5), ...records.flat(), ...last, ...end])
    const { texts: read } = readGlobals(stream.fill(byte, at, at + 30), new ReadingBudget())
    return read.map(({ text }) => text)
  }
  const without = (...lost: number[]) =>
    texts.map((text, place) => (lost.includes(place) ? '' : text))

  // Zeros read as empty texts, and two of those in a row show the damage. Bytes of 0xa5 give a
  // length of 42405 letters, which swallows the texts behind.
  it.each([0, 0xa5])('keeps the others with their numbers (%i)', byte => {
    expect(readDamaged(from + 12 + 10 * textSize, byte, index)).toEqual(without(10, 11))
    // The head of a record, and the texts on both of its sides
    expect(readDamaged(next - textSize, byte, index)).toEqual(without(19, 20))
  })

  it.each([
    ['is missing', record(RecordType.dateMode, ...u16(0))],
    ['is cut off', record(RecordType.textPlaces)],
  ])('tells the others from their end where the list of their places %s', (_, last) => {
    // Texts 12 to 39 are found because their sizes add up to the end of the record.
    expect(readDamaged(from + 12 + 10 * textSize, 0xa5, last)).toEqual(without(10, 11))
    // Where the head of a record is lost, so is the way to the end.
    expect(readDamaged(next - textSize, 0xa5, last)).toEqual(texts.slice(0, 19))
  })

  it('keeps those behind a text that goes on in the next record, with letters of another size', () => {
    // Behind the whole text "A", four bytes claim 0x0909 letters, so the second text is the lost
    // one.
    const damaged = [...u16(1), 0, 65, 9, 9, 9, 9]
    // Four of its eight letters follow in the next record, whose first byte gives them two bytes
    // each.
    const long = [...u16(8), 0, ...latin('long')]
    const stream = [
      ...start(5),
      ...record(RecordType.sharedTexts, ...u32(4), ...u32(4), ...damaged, ...long),
      ...record(RecordType.continuation, 1, ...[108, 0, 111, 0, 110, 0, 103, 0], ...u16(1), 0, 66),
      ...record(RecordType.textPlaces),
      ...end,
    ]
    const read = readGlobals(Uint8Array.from(stream), new ReadingBudget()).texts
    expect(read.map(({ text }) => text)).toEqual(['A', '', 'longlong', 'B'])
  })

  it.each([9, 0xffff_ffff])(
    'keeps an empty text and those behind it where only their count is wrong (%i)',
    count => {
      // These take 11 bytes, in a record of 23. Nine texts need at least 36, so mendTexts keeps
      // what was read from the front.
      const three = ['a', '', 'b'].flatMap(text => [...u16(text.length), 0, ...latin(text)])
      const shared = record(RecordType.sharedTexts, ...u32(3), ...u32(count), ...three)
      const places = record(RecordType.textPlaces)
      const stream = Uint8Array.from([...start(5), ...shared, ...places, ...end])
      const read = readGlobals(stream, new ReadingBudget()).texts
      expect(read.map(({ text }) => text)).toEqual(['a', '', 'b'])
    },
  )
})
