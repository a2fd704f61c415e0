import { expect, it } from 'vitest'
import { readRecords } from '../../art/records.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { deckRecord } from '../record-types.ts'
import { record, u16, u32 } from '../testing/build-ppt.ts'
import { readNumberings } from './numberings.ts'

it('finds the numbers behind a paragraph whose words are tagged', () => {
  const tagged = [...u32(0), ...u32(0), ...u32(0x200), ...u32(2), ...u32(7), ...u32(8)]
  const numbered = [...u32(0x300_0000), ...u16(1), ...u16(3), ...u16(5), ...u32(0), ...u32(0)]
  const bytes = record(deckRecord.numbering, 0, tagged, numbered)
  const records = readRecords(new BinaryView(Uint8Array.from(bytes)))
  expect(readNumberings(records)).toEqual([undefined, { scheme: 3, start: 5 }])
})
