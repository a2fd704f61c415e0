import type { Size } from '#common/size.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { parseHex, toHex, toShare } from '../color/paint-color.ts'
import type { CastCopy } from '../figure.ts'
import { readVmlColor } from './read-vml-color.ts'
import { readFraction, readVmlFlag, readVmlLength } from './read-vml-values.ts'

const usualColor = '#808080'
const usualOffset = '2pt'
/** px; further shadows come from damaged files */
const furthest = 200
/** how many times as large as its shape a shadow may be */
const largest = 3

/** The shadows of a shape of this size, whose colour is `own`: the one furthest behind comes first. */
export function readVmlShadows(shape: XmlElement, size: Size, own: string): CastCopy[] {
  const shadow = childElement(shape, 'v:shadow')?.attributes
  if (!shadow || !readVmlFlag(shadow.on, false)) return []
  const color = readShadowColor(shadow.color, own, usualColor)
  const opacity = toShare(readFraction(shadow.opacity, 1))
  const [right, down] = readOffset(shadow.offset)
  const first: CastCopy = {
    color,
    opacity,
    matrix:
      shadow.type === 'perspective'
        ? readLean(shadow, size, [right, down])
        : [1, 0, 0, 1, right, down],
  }
  if (shadow.type !== 'double' && shadow.type !== 'emboss') return [first]
  // The second one of raised letters is the light on their other side.
  const [otherRight, otherDown] = shadow.offset2 ? readOffset(shadow.offset2) : [-right, -down]
  const second = readShadowColor(shadow.color2, color, color)
  return [{ color: second, opacity, matrix: [1, 0, 0, 1, otherRight, otherDown] }, first]
}

const within = (most: number, value: number) => Math.max(-most, Math.min(most, value))

function readOffset(text: string | undefined): [right: number, down: number] {
  const [right, down] = (text ?? '').split(',')
  const read = (length: string | undefined) =>
    within(furthest, readVmlLength(length?.trim() || usualOffset))
  return [read(right), read(down)]
}

/** The matrix of a shadow that leans or is of another size. It stays where it touches the shape (`origin`). */
function readLean(
  { matrix = '', origin = '' }: XmlElement['attributes'],
  { width, height }: Size,
  [right, down]: readonly [number, number],
): CastCopy['matrix'] {
  const parts = matrix.split(',')
  const part = (at: number, missing: number) => within(largest, readFraction(parts[at], missing))
  // The file has the matrix row by row, SVG column by column.
  const [a, c, b, d] = [part(0, 1), part(1, 0), part(2, 0), part(3, 1)]
  const [across, along] = origin.split(',')
  // Counted from the middle of the shape
  const x = (0.5 + within(1, readFraction(across, 0))) * width
  const y = (0.5 + within(1, readFraction(along, 0))) * height
  return [a, b, c, d, x - a * x - c * y + right, y - b * x - d * y + down]
}

const changed = /^(\w+)\s+(darken|lighten|add|subtract)\((\d+)\)$/

/** Some colours are given as a change of another one, which is `base`: "shadow add(102)". */
function readShadowColor(text: string | undefined, base: string, missing: string): string {
  const [, , change, number] = changed.exec(text?.trim().toLowerCase() ?? '') ?? []
  if (!change) return readVmlColor(text, missing)
  const amount = Math.min(255, Number(number)) / 255
  const [r, g, b] = parseHex(base).map(part => {
    if (change === 'darken') return part * amount
    if (change === 'lighten') return 1 - (1 - part) * amount
    return change === 'add' ? part + amount : part - amount
  })
  return toHex([r!, g!, b!])
}
