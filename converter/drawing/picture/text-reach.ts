import type { Point } from '#common/point.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { turnedAbout } from '../box.ts'
import type { Sides } from '../figure.ts'
import { areaAround, type DrawnArea } from './drawn-area.ts'
import type { PlacedText } from './place-text.ts'

/** px beyond each side of its room in which a text is still seen */
const mostReach = 1000

/** Upright letters in a column are measured as if each were this one: all are about equally far apart. */
const uprightLetter = 'W'
/** from one such letter to the next, in widths of `uprightLetter` */
const uprightDistance = 1.2

/** A word that is longer than its shape by a smaller factor may only be so because our fonts are wider. */
const tolerance = 1.15

/** The area that a text covers where it runs out of its shape. Empty for one that stays inside. */
export function reachOfText(text: PlacedText): readonly DrawnArea[] {
  const { center, columns, padding, size, turn, isCut } = text
  if (isCut) return []
  const width = Math.max(size.width - padding.left - padding.right, 0)
  const height = Math.max(size.height - padding.top - padding.bottom, 0)
  const excess = columns ? findExcess(text, height, width) : findExcess(text, width, height)
  if (!Object.values(excess).some(Boolean)) return []
  const { left, top, right, bottom } = sidesOf(excess, columns)
  const across = [padding.left - left, padding.left + width + right]
  const down = [padding.top - top, padding.top + height + bottom]
  const corners = across.flatMap(x =>
    down.map(y => turnedAbout(center, { x: x - size.width / 2, y: y - size.height / 2 }, turn)),
  )
  return [areaAround(corners)]
}

/** Lines run from left to right, and columns from top to bottom. */
function sidesOf({ start, end, above, below }: Excess, columns: PlacedText['columns']): Sides {
  if (!columns) return { left: start, top: above, right: end, bottom: below }
  const [left, right] = columns.from === 'right' ? [below, above] : [above, below]
  return { left, top: start, right, bottom: end }
}

/** px beyond its box in which a text is seen: as many at the left as at the right, and above as below */
export function spaceAround(
  text: Omit<PlacedText, 'center' | 'turn' | 'isInMiddle' | 'isCut'>,
): Point {
  const { width, height } = text.size
  const placed = { ...text, center: { x: 0, y: 0 }, turn: 0, isInMiddle: false, isCut: false }
  const [area] = reachOfText(placed)
  if (!area) return { x: 0, y: 0 }
  return {
    x: Math.max(0, -area.left - width / 2, area.right - width / 2),
    y: Math.max(0, -area.top - height / 2, area.bottom - height / 2),
  }
}

/** px by which text runs out of its room, as its lines see it */
interface Excess {
  readonly start: number
  readonly end: number
  readonly above: number
  readonly below: number
}

/** For a room in which lines may be `length` px long, and all of them together `depth` px high. */
function findExcess(text: PlacedText, length: number, depth: number): Excess {
  const { paragraphs, wraps, anchor, columns } = text
  // Some fonts have East Asian letters further apart in columns than in lines.
  const spread = columns?.letters === 'mixed' ? uprightDistance : 1
  const { lines, height, scale } = layOut(text, wraps ? length / spread : Number.POSITIVE_INFINITY)
  let [start, end] = [0, 0]
  for (const line of lines) {
    const excess = Math.min(line.width * scale * spread - length, mostReach)
    const align = paragraphs[line.paragraph]?.attrs?.textAlign
    const before = align === 'right' ? 1 : align === 'center' ? 0.5 : 0
    start = Math.max(start, before * excess)
    end = Math.max(end, (1 - before) * excess)
  }
  const excess = Math.max(0, Math.min(height - depth, mostReach))
  const before = { t: 0, ctr: 0.5, b: 1 }[anchor]
  return { start, end, above: before * excess, below: (1 - before) * excess }
}

/**
 * The lines of a text that are `length` px long in the shape, and by which factor they are longer there than measured.
 */
function layOut({ paragraphs, columns }: PlacedText, length: number) {
  if (columns?.letters !== 'upright') {
    return { ...layOutText(paragraphs, Math.max(length, 1)), scale: 1 }
  }
  const upright = paragraphs.map(paragraph => ({
    ...paragraph,
    content: paragraph.content?.map(node => ({
      ...node,
      ...(node.text && { text: node.text.replace(/\S/gu, uprightLetter) }),
    })),
  }))
  return {
    ...layOutText(upright, Math.max(length / uprightDistance, 1)),
    scale: uprightDistance,
  }
}

/** A word or number that browsers end no line in */
const loneWord = /^[\p{L}\p{N}]+$/u

/** Whether the text is a word or number that is too wide for its room. */
export function isWideWord({ wraps, columns, size, padding, paragraphs }: PlacedText): boolean {
  if (!wraps || columns) return false
  const [first, ...others] = paragraphs
  const word = first?.content?.map(({ text = ' ' }) => text).join('') ?? ''
  if (others.length > 0 || !loneWord.test(word)) return false
  const { lines } = layOutText(paragraphs, Number.POSITIVE_INFINITY)
  return lines.some(({ width }) => width > size.width - padding.left - padding.right)
}

/** Whether a word is so much longer than its shape that it has to be broken. */
export function tearsWords(text: PlacedText): boolean {
  if (!text.wraps) return false
  const { size, padding, columns, paragraphs } = text
  const length = columns
    ? size.height - padding.top - padding.bottom
    : size.width - padding.left - padding.right
  return layOut(text, length * tolerance).lines.some(({ paragraph, node, offset }) => {
    const { text = '' } = paragraphs[paragraph]?.content?.[node] ?? {}
    return offset > 0 && /^\p{Alphabetic}{2}$/u.test(text.slice(offset - 1, offset + 1))
  })
}
