import { expect, it } from 'vitest'
import { recordType } from '../../art/records.ts'
import { readShape } from '../../art/shape.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { deckRecord } from '../record-types.ts'
import { type Bytes, record, u16, u32 } from '../testing/build-ppt.ts'
import { readPictureColors } from './picture-colors.ts'

const black = [0, 0, 0]
const white = [255, 255, 255]
const red = [255, 0, 0]
const ownColor = 8

const wide = (color: Bytes): Bytes => color.flatMap(part => u16(part << 8))

function change(from: Bytes, to: Bytes, index: number): Bytes {
  return [...u16(1), ...wide(to), ...u16(index), ...u16(0), ...wide(from), ...new Array(26).fill(0)]
}

it.each([
  ['in a colour of its own', [change(black, white, ownColor)], ['ffffff', 'ffffff']],
  ['in one of the slide', [change(black, black, 1)], ['00ffcc', 'ffffff']],
  [
    'as it comes if it has colours',
    [change(black, white, ownColor), change(red, red, 1)],
    undefined,
  ],
])('shows a black formula %s', (_way, changes, colors) => {
  const head = [...u16(1), ...u16(changes.length), ...new Array(8).fill(0)]
  const role = record(recordType.role, 0, record(deckRecord.newColors, 0, head, ...changes))
  const content = new BinaryView(
    Uint8Array.from([...record(recordType.shapeHead, 75, u32(1), u32(0)), ...role]),
  )
  const shape = readShape({ type: recordType.shape, instance: 0, content })!
  const element = readPictureColors(shape, ['000000', '00ffcc'])
  const shown = element?.children.map(color => typeof color === 'object' && color.attributes.val)
  expect(shown).toEqual(colors)
})
