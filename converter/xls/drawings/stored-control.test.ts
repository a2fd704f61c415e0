/*
 * Checks `readStoredControl` against handwritten bytes, one row for each kind of control tried. A
 * row gives the kind, its bytes in hex and the properties expected; the test wraps the bytes as a
 * larger store would hold them and reads them back by place.
 */
import { expect, it } from 'vitest'
import { readStoredControl } from './stored-control.ts'

/**
 * Spaces and line breaks only part the pairs, so each run needs an even number of digits.
 */
const bytes = (hex: string) => hex.match(/\w\w/g)!.map(pair => Number.parseInt(pair, 16))
const usualFont = '00021400 57000000 00000000 00000000 a5000000 01010000'
/**
 * The effects 01000000 make it bold, and 1d010000 is 0x011d, a size of 285. Red comes from the
 * control's own ff000002, whose lowest byte is ff.
 */
const redBoldFont = '00021400 57000000 00000000 01000000 1d010000 01010000'

it.each([
  [
    'CheckBox',
    `00023400 4501c084 00000000 1b08002c ff000002 04000000 02000000 06000000 01000000
     9f0f0000e6030000 31000000 6f0066006600 0000 ${redBoldFont}`,
    { kind: 'Checkbox', text: 'off', isChecked: true, color: '#ff0000' },
  ],
  [
    'OptionButton',
    `00023000 4501c084 01000000 1b08002c 00000000 05000000 02000000 02000080 01000000 00000000
     9f0f0000e6030000 30000000 4f6e0000 ${usualFont}`,
    { kind: 'Radio', text: 'On', isChecked: false },
  ],
  [
    'Label',
    `00023400 af030000 ff000002 05000080 1b000000 0e000000 00000000 00000000
     410020007400690074006c006500 0000 9f0f0000e6030000 ${redBoldFont}`,
    { kind: 'Label', text: 'A title', ground: '#ffffff', font: { isBold: true, size: 285 } },
  ],
  [
    'TextBox',
    `00023000 47034082 00000000 1308002c 05000080 00000000 01000000 06000000 00000000
     9f0f0000e6030000 310032003300 0000 ${usualFont}`,
    { kind: 'Edit', text: '123', isChecked: false, ground: undefined },
  ],
  [
    'CommandButton',
    `00021400 28000000 02000080 476f309d 05100000 1a030000
     00021800 75000000 05000080 c3000000 00020300 417269616c000000`,
    { kind: 'Button', text: 'Go', font: { name: 'Arial', size: 195 } },
  ],
])('reads what a %s for macros says', (name, hex, control) => {
  const stored = bytes(hex)
  // The nines lie outside the place, and the 16 zeros fill the class that the reader steps over.
  const controls = Uint8Array.from([9, ...new Array<number>(16).fill(0), ...stored, 9])
  const place = { name: `Forms.${name}.1`, start: 1, size: 16 + stored.length }
  expect(readStoredControl(controls, place)).toMatchObject(control)
})
