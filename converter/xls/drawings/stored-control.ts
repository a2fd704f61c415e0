import { hexDigits } from '#common/hex-digits.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { type Fields, readFields } from './control-fields.ts'
import type { ControlPlace } from './sheet-object.ts'

/** A control for macros. The workbook has no picture of it, but all that it says. */
export interface StoredControl {
  /** as modern files call it */
  readonly kind: string
  readonly text: string
  readonly isChecked: boolean
  /**
   * "#rrggbb". Undefined where the cells show through, and for a control that names no ground of its own: both are drawn as
   * controls of their kind usually are (`drawControl`).
   */
  readonly ground: string | undefined
  /** "#rrggbb" */
  readonly color: string
  readonly font: {
    /** Empty for the usual one. */
    readonly name: string
    /** twentieths of a point */
    readonly size: number
    readonly isBold: boolean
  }
}

const labelBegin: Fields = [
  ['color', 4],
  ['ground', 4],
  ['flags', 4],
  ['title', 'text'],
  ['picturePlace', 4],
  ['size', 'size'],
  ['pointer', 1],
]
const labelEnd: Fields = [
  ['picture', 2],
  ['key', 2],
]
const buttonFields: Fields = [...labelBegin, ...labelEnd, ['takesFocus', 0], ['pointerPicture', 2]]
const labelFields: Fields = [
  ...labelBegin,
  ['lineColor', 4],
  ['line', 2],
  ['effect', 2],
  ...labelEnd,
  ['pointerPicture', 2],
]
/** What people choose or write something in */
const inputFields: Fields = [
  ['flags', 4],
  ['ground', 4],
  ['color', 4],
  ['longest', 4],
  ['line', 1],
  ['scrollBars', 1],
  ['style', 1],
  ['pointer', 1],
  ['size', 'size'],
  ['secretSign', 2],
  ['listWidth', 4],
  ['valueColumn', 2],
  ['textColumn', 2],
  ['columns', 2],
  ['rows', 2],
  ['columnWidths', 2],
  ['search', 1],
  ['listStyle', 1],
  ['arrowTime', 1],
  ['unused', 0],
  ['arrow', 1],
  ['choice', 1],
  ['value', 'text'],
  ['title', 'text'],
  ['picturePlace', 4],
  ['lineColor', 4],
  ['effect', 4],
  ['pointerPicture', 2],
  ['picture', 2],
  ['key', 2],
  ['unused', 0],
  ['unused', 0],
  ['group', 'text'],
]
const fontFields: Fields = [
  ['name', 'text'],
  ['effects', 4],
  ['size', 4],
  ['unused', 0],
  ['charset', 1],
  ['pitch', 1],
  ['align', 1],
  ['weight', 2],
]

interface Kind {
  /** as modern files call it */
  readonly name: string
  readonly fields: Fields
  /** whether its value says what is written in it, not whether it is chosen */
  readonly hasText?: boolean
}

const kinds: ReadonlyMap<string, Kind> = new Map([
  ['CommandButton', { name: 'Button', fields: buttonFields }],
  ['Label', { name: 'Label', fields: labelFields }],
  ['CheckBox', { name: 'Checkbox', fields: inputFields }],
  ['OptionButton', { name: 'Radio', fields: inputFields }],
  ['ToggleButton', { name: 'Button', fields: inputFields }],
  ['TextBox', { name: 'Edit', fields: inputFields, hasText: true }],
  ['ComboBox', { name: 'Drop', fields: inputFields, hasText: true }],
])

/** bytes of its class, which comes first */
const classSize = 16
/** among the flags */
const opaque = 8
/** among the effects of a font */
const bold = 1
/** twentieths of a point */
const usualSize = 160
const hasPicture = 0xffff
/** bytes of a picture's class and a mark, before its length */
const pictureHead = 20
const lengthSize = 4

/** Undefined for kinds that show no text. Throws where the workbook holds something else there. */
export function readStoredControl(
  controls: Uint8Array,
  { name, start, size }: ControlPlace,
): StoredControl | undefined {
  const kind = kinds.get(/^Forms\.(\w+)\./.exec(name)?.[1] ?? '')
  if (!kind) return undefined
  const control = new BinaryView(controls).part(start, size).from(classSize)
  const { numbers, texts, end } = readFields(control, kind.fields)
  const value = texts.get('value') ?? ''
  let fontStart = end
  for (const picture of ['picture', 'pointerPicture']) {
    if (numbers.get(picture) !== hasPicture) continue
    fontStart += pictureHead + lengthSize + control.u32(fontStart + pictureHead)
  }
  const font = readFields(control.from(fontStart), fontFields)
  return {
    kind: kind.name,
    text: kind.hasText ? value : (texts.get('title') ?? ''),
    isChecked: !kind.hasText && value === '1',
    ground: (numbers.get('flags') ?? opaque) & opaque ? colorOf(numbers.get('ground')) : undefined,
    color: colorOf(numbers.get('color')) ?? '#000000',
    font: {
      name: font.texts.get('name') ?? '',
      size: font.numbers.get('size') ?? usualSize,
      isBold: ((font.numbers.get('effects') ?? 0) & bold) !== 0,
    },
  }
}

/** in a colour that is a number of `systemColors` */
const systemFlag = 0x8000_0000
/** The system's colours that controls usually have */
const systemColors: ReadonlyMap<number, string> = new Map([
  [5, '#ffffff'],
  [13, '#0078d7'],
  [14, '#ffffff'],
  [15, '#f0f0f0'],
  [24, '#ffffe1'],
])

/** Undefined where none is named, and for those of the system that controls rarely have. */
function colorOf(color: number | undefined): string | undefined {
  if (color === undefined) return undefined
  if (color >= systemFlag) return systemColors.get(color & 0xff)
  // Red is the lowest byte.
  return `#${hexDigits([color & 0xff, (color >> 8) & 0xff, (color >> 16) & 0xff])}`
}
