import { ptFromTwips } from '../../drawing/units.ts'
import { isBoldWeight } from '../../is-bold-weight.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { colored, type ExactColor, readExactColors } from '../exact-colors.ts'
import type { RecordReader } from '../record-reader.ts'
import { makeBorder, makeColor, patternNames } from '../styles-part.ts'

/** Bits that tell which parts follow */
const part = {
  numberFormat: 1 << 25,
  font: 1 << 26,
  alignment: 1 << 27,
  borders: 1 << 28,
  fill: 1 << 29,
  protection: 1 << 30,
} as const
/** Bits that tell which values of a cell the rule leaves as they are */
const kept = {
  /** left, right, top, bottom */
  borders: [0x400, 0x800, 0x1000, 0x2000],
  pattern: 1 << 16,
  color: 1 << 17,
  ground: 1 << 18,
}
/** Set where a number format has its code in the rule, and not only a number. */
const ownNumberFormat = 1
/** bytes */
const alignmentSize = 8
const protectionSize = 2

/** `s:dxf`: what a rule changes of a cell's look. */
export function readCellOverlay(record: RecordReader): XmlElement {
  return readParts(record, record.u32())
}

/** Like `readCellOverlay`, with exact colours behind the overlay. `size` is that of both, in bytes. */
export function readExactOverlay(record: RecordReader, size: number): XmlElement {
  // The overlay and its colours end where only so much of the record is left.
  const sizeBehind = record.leftInPart - size
  const flags = record.u32()
  const overlay = readParts(record, flags)
  if (flags & part.protection) record.skip(protectionSize)
  if (record.leftInPart - sizeBehind < colorsHeadSize) return overlay
  const countSize = 2
  record.skip(colorsHeadSize - countSize)
  const colors = readExactColors(record)
  return withColors(overlay, [
    ['s:font', 's:color', colors.get(colored.text)],
    ['s:patternFill', 's:fgColor', colors.get(colored.pattern)],
    ['s:patternFill', 's:bgColor', colors.get(colored.ground)],
  ])
}

/** bytes before the colours, of which the last are their count */
const colorsHeadSize = 8

type PlacedColor = readonly [parent: string, name: string, color: ExactColor | undefined]

function withColors(element: XmlElement, colors: readonly PlacedColor[]): XmlElement {
  const own = colors.filter(([parent, _name, color]) => color && parent === element.name)
  const others = elements(element).filter(
    ({ name }) => !own.some(([_parent, other]) => other === name),
  )
  return {
    ...element,
    children: [
      ...others.map(child => withColors(child, colors)),
      ...own.map(([_parent, name, color]) => makeElement(name, color)),
    ],
  }
}

function readParts(record: RecordReader, flags: number): XmlElement {
  const more = record.u16()
  // Passed over, as the engine's rules don't change number formats: a code behind its size, or the number of a usual
  // one.
  if (flags & part.numberFormat) record.skip(more & ownNumberFormat ? record.u16() - 2 : 2)
  const font = flags & part.font ? readFont(record) : undefined
  if (flags & part.alignment) record.skip(alignmentSize)
  const borders = flags & part.borders ? readBorders(record, flags) : undefined
  const fill = flags & part.fill ? readFill(record, flags) : undefined
  return makeElement('s:dxf', {}, [font, fill, borders])
}

const noChange = 0xffff_ffff
const styleBit = { italic: 0x02, struck: 0x80 } as const

function readFont(record: RecordReader): XmlElement {
  // the font's name, which rules can't change
  record.skip(64)
  const size = record.u32()
  const style = record.u32()
  const weight = record.u16()
  // whether it is raised or lowered
  record.skip(2)
  const underline = record.u8()
  // the font's family and character set, and an unused byte
  record.skip(3)
  const color = record.u32()
  // unused
  record.skip(4)
  const unchanged = record.u32()
  // whether it keeps its place above the line
  record.skip(4)
  const keepsUnderline = record.u32() !== 0
  // whether it keeps its weight, and unused bytes
  record.skip(18)
  const flag = (name: string, isOn: boolean) => makeElement(name, { val: isOn ? 1 : 0 })
  // One bit tells it of the weight and the slant, which people choose together.
  const hasStyle = (unchanged & styleBit.italic) === 0
  return makeElement('s:font', {}, [
    hasStyle ? flag('s:b', isBoldWeight(weight)) : undefined,
    hasStyle ? flag('s:i', (style & styleBit.italic) !== 0) : undefined,
    unchanged & styleBit.struck ? undefined : flag('s:strike', (style & styleBit.struck) !== 0),
    keepsUnderline ? undefined : flag('s:u', underline !== 0),
    size === noChange ? undefined : makeElement('s:sz', { val: ptFromTwips(size) }),
    color === noChange ? undefined : makeColor('s:color', color),
  ])
}

function readBorders(record: RecordReader, flags: number): XmlElement {
  const styles = record.u16()
  const colors = record.u32()
  // the line from corner to corner
  record.skip(2)
  const colorShifts = [0, 7, 16, 23]
  const borders = colorShifts.map((shift, side) => ({
    style: flags & kept.borders[side]! ? 0 : (styles >> (side * 4)) & 15,
    color: (colors >> shift) & 127,
  }))
  return makeBorder({ borders })
}

function readFill(record: RecordReader, flags: number): XmlElement {
  const pattern = record.u16() >> 10
  const colors = record.u16()
  return makeElement('s:fill', {}, [
    makeElement(
      's:patternFill',
      { patternType: flags & kept.pattern ? undefined : patternNames[pattern] },
      [
        flags & kept.color ? undefined : makeColor('s:fgColor', colors & 127),
        flags & kept.ground ? undefined : makeColor('s:bgColor', (colors >> 7) & 127),
      ],
    ),
  ])
}
