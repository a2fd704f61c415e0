/*
 * Turns the modifiers that place a paragraph's frame into attributes of `w:framePr`. The table
 * pairs each code with a reader, which takes the modifier's bytes and sets what it finds on the
 * draft's `properties`. Readers keep no state between calls, and each knows only its own value.
 * Some values set nothing.
 */
import type { BinaryView } from '../container/binary-view.ts'
import { paragraphCodes } from './modifier-codes.ts'
import type { ModifierReader } from './modifiers.ts'
import { horizontalOrigins, sidesAcross, sidesDown, verticalOrigins } from './place-values.ts'
import type { PropertySet } from './property-set.ts'

interface FrameDraft {
  readonly properties: PropertySet
}

type Reader = ModifierReader<FrameDraft>

/**
 * Has to stand above `frameReaders`, whose entries call it while the module loads. `frameSides`
 * can stand below, as it is looked up only when a reader runs.
 */
const length =
  (attribute: string): Reader =>
  ({ properties }, value) =>
    properties.set('w:framePr', { [attribute]: value.i16(0) })

/** What a paragraph says of the frame that it stands in (`w:framePr`), by the codes of modifiers. */
export const frameReaders: readonly (readonly [code: number, read: Reader])[] = [
  [paragraphCodes.frameOrigin, readFrameOrigin],
  [
    paragraphCodes.frameX,
    ({ properties }, value) => readFramePlace(properties, value, 'x', frameSides),
  ],
  [
    paragraphCodes.frameY,
    ({ properties }, value) => readFramePlace(properties, value, 'y', sidesDown),
  ],
  [paragraphCodes.frameWidth, length('w:w')],
  [paragraphCodes.frameGapAcross, length('w:hSpace')],
  [paragraphCodes.frameGapDown, length('w:vSpace')],
  [
    paragraphCodes.frameHeight,
    ({ properties }, value) => {
      const height = value.u16(0)
      // The top bit chooses the rule and the other 15 are the height: 0x81e0 gives 480 with
      // `atLeast`, 0x01e0 gives 480 with `exact`.
      const rule = height & 0x8000 ? 'atLeast' : 'exact'
      if (height) properties.set('w:framePr', { 'w:h': height & 0x7fff, 'w:hRule': rule })
    },
  ],
  [
    paragraphCodes.frameWrap,
    ({ properties }, value) => {
      const wrap = ['auto', 'notBeside', 'around', 'none', 'tight', 'through'][value.u8(0)]
      // Numbers from 6 on have no name and set nothing, while 0 does write `auto`.
      if (wrap) properties.set('w:framePr', { 'w:wrap': wrap })
    },
  ],
  [
    paragraphCodes.dropCap,
    ({ properties }, value) => {
      const bits = value.u16(0)
      // The low three bits are the kind, the rest the lines: 0x19 gives `drop` over 3 lines. Kinds
      // from 3 on count as `none`.
      const kind = ['none', 'drop', 'margin'][bits & 7] ?? 'none'
      properties.set('w:framePr', { 'w:dropCap': kind, 'w:lines': bits >> 3 })
    },
  ],
]

/** What its place counts from */
function readFrameOrigin({ properties }: FrameDraft, value: BinaryView): void {
  const bits = value.u8(0)
  const vAnchor = verticalOrigins[(bits >> 4) & 3]
  // Needs no mask, as only two bits of the byte are left. For 0x90 the vertical index is 1 and
  // this one 2.
  const hAnchor = horizontalOrigins[bits >> 6]
  if (vAnchor && hAnchor) {
    properties.set('w:framePr', { 'w:vAnchor': vAnchor, 'w:hAnchor': hAnchor })
  }
}

/** 0 stands for the left side of a frame, too. */
const frameSides: ReadonlyMap<number, string> = new Map([[0, 'left'], ...sidesAcross])

function readFramePlace(
  properties: PropertySet,
  value: BinaryView,
  axis: 'x' | 'y',
  sides: ReadonlyMap<number, string>,
): void {
  const length = value.i16(0)
  // Numbers listed in `sides` are names of sides, not distances, so a frame with 0 across gets
  // `w:xAlign` and no `w:x`.
  const side = sides.get(length)
  properties.set('w:framePr', side ? { [`w:${axis}Align`]: side } : { [`w:${axis}`]: length })
}
