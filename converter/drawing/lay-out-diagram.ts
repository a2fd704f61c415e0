import { makeElement } from '../xml/make-element.ts'
import { childElement, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import type { ColorSource } from './color/read-color.ts'
import type { Box, Figure, Line } from './figure.ts'

/** A text of a diagram, with those below it. */
export interface DiagramPoint {
  readonly paragraphs: readonly XmlElement[]
  readonly points: readonly DiagramPoint[]
}

type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

interface PlacedPoint {
  readonly paragraphs: readonly XmlElement[]
  readonly place: Place
}

/** How much of its room a box leaves free between itself and the next ones. */
const gap = 0.12
/** Boxes are so many times as wide as high, where there is room. */
const form = 1.8
const inset = 4

/** Boxes for a diagram that a file stores without its shapes: levels below each other, lines between them. */
export function layOutLevels(
  points: readonly DiagramPoint[],
  box: Box,
  source: ColorSource,
): Figure[] {
  const [leaves, levels] = [countLeaves(points), countLevels(points)]
  const [across, down] = [box.width / leaves, box.height / levels]
  const width = across * (1 - gap)
  const height = Math.min(down * (levels > 1 ? 0.6 : 1), width / form)
  const placed: PlacedPoint[] = []
  const lines: Place[] = []
  const placeRow = (row: readonly DiagramPoint[], left: number, top: number): number[] => {
    let start = left
    return row.map(({ paragraphs, points: below }) => {
      const room = countLeaves([{ paragraphs, points: below }]) * across
      const center = start + room / 2
      placed.push({ paragraphs, place: { left: center - width / 2, top, width, height } })
      const next = top + down
      const centers = placeRow(below, start, next)
      if (centers.length > 0) {
        const middle = (top + height + next) / 2
        const [first, last] = [Math.min(center, ...centers), Math.max(center, ...centers)]
        lines.push(
          { left: center, top: top + height, width: 0, height: middle - top - height },
          { left: first, top: middle, width: last - first, height: 0 },
          ...centers.map(at => ({ left: at, top: middle, width: 0, height: next - middle })),
        )
      }
      start += room
      return center
    })
  }
  placeRow(points, box.left, box.top + (down - height) / (levels > 1 ? 4 : 2))
  return [...lines.map(place => lineFigure(place, source)), ...boxFigures(placed, source)]
}

/** The same for one whose points stand side by side: each has those below it in its own box. */
export function layOutRows(
  points: readonly DiagramPoint[],
  box: Box,
  source: ColorSource,
): Figure[] {
  const wished = Math.sqrt((points.length * box.width) / (form * Math.max(1, box.height)))
  const columns = Math.min(points.length, Math.max(1, Math.round(wished)))
  const rows = Math.ceil(points.length / columns)
  const [across, down] = [box.width / columns, box.height / rows]
  const placed = points.map((point, at): PlacedPoint => {
    const left = box.left + ((at % columns) + gap / 2) * across
    const top = box.top + (Math.floor(at / columns) + gap / 2) * down
    const place = { left, top, width: across * (1 - gap), height: down * (1 - gap) }
    return { paragraphs: allParagraphs(point), place }
  })
  return boxFigures(placed, source)
}

const allParagraphs = ({ paragraphs, points }: DiagramPoint): XmlElement[] => [
  ...paragraphs,
  ...points.flatMap(allParagraphs),
]

const countLeaves = (points: readonly DiagramPoint[]): number =>
  points.reduce((sum, { points: below }) => sum + Math.max(1, countLeaves(below)), 0)

const countLevels = (points: readonly DiagramPoint[]): number =>
  points.reduce((most, { points: below }) => Math.max(most, 1 + countLevels(below)), 0)

const themeColor = ({ theme }: ColorSource, name: string) => theme.colors.get(name) ?? '#4f81bd'

function lineFigure(place: Place, source: ColorSource): Figure {
  const line: Line = {
    color: themeColor(source, 'accent1'),
    opacity: 1,
    width: 1.5,
    start: 'none',
    end: 'none',
  }
  const box = { ...place, deg: 0, flipH: false, flipV: false }
  return { kind: 'shape', box, outline: { type: 'line' }, fill: undefined, line }
}

function boxFigures(placed: readonly PlacedPoint[], source: ColorSource): Figure[] {
  const size = Math.min(...placed.map(fittingSize))
  const accent = { color: themeColor(source, 'accent1'), opacity: 1 }
  // Links and words in colours of their own were chosen for another ground than the usual one.
  const isLight = placed.some(({ paragraphs }) => paragraphs.some(hasColors))
  const fill = isLight ? { ...accent, opacity: lightOpacity } : accent
  const line: Line = { ...accent, width: 1, start: 'none', end: 'none' }
  const insets = { left: inset, top: inset, right: inset, bottom: inset }
  return placed.map(({ paragraphs, place }): Figure => {
    const content = makeElement(
      'a:txBody',
      {},
      paragraphs.map(paragraph => centred(paragraph, size)),
    )
    return {
      kind: 'shape',
      box: { ...place, deg: 0, flipH: false, flipV: false },
      outline: { type: 'rect' },
      fill,
      ...(isLight && { line }),
      text: { content, anchor: 'ctr', insets, color: themeColor(source, isLight ? 'dk1' : 'lt1') },
    }
  })
}

const lightOpacity = 0.1

function hasColors(element: XmlElement): boolean {
  if (element.name === 'a:rPr') return elements(element).some(({ name }) => colors.has(name))
  return elements(element).some(hasColors)
}

/** what gives a word a colour of its own */
const colors: ReadonlySet<string> = new Set(['a:solidFill', 'a:gradFill', 'a:hlinkClick'])

/** pt */
const largest = 24
const smallest = 6
/** of a letter and a line, in sizes of the text */
const letterWidth = 0.55
const lineHeight = 1.2

function fittingSize({ paragraphs, place }: PlacedPoint): number {
  const texts = paragraphs.map(textOf)
  const longest = Math.max(1, ...texts.flatMap(text => text.split(/\s+/)).map(word => word.length))
  const [width, height] = [place.width - 2 * inset, place.height - 2 * inset]
  const fits = (size: number) => {
    const letter = (size / 0.75) * letterWidth
    const lines = texts.reduce(
      (sum, text) => sum + Math.max(1, Math.ceil((text.length * letter) / width)),
      0,
    )
    return longest * letter <= width && (lines * lineHeight * size) / 0.75 <= height
  }
  let size = largest
  while (size > smallest && !fits(size)) size--
  return size
}

function textOf(element: XmlElement): string {
  return element.name === 'a:t' ? ownText(element) : elements(element).map(textOf).join('')
}

function centred(paragraph: XmlElement, size: number): XmlElement {
  const runs = elements(paragraph).filter(({ name }) => name !== 'a:pPr')
  const sized = runs.map(run => {
    const look = childElement(run, 'a:rPr')
    const others = elements(run).filter(child => child !== look)
    const attributes = { ...look?.attributes, sz: size * 100 }
    const marks = look && elements(look).filter(({ name }) => !/Fill$/.test(name))
    return { ...run, children: [makeElement('a:rPr', attributes, marks), ...others] }
  })
  const rtl = childElement(paragraph, 'a:pPr')?.attributes.rtl
  return makeElement('a:p', {}, [makeElement('a:pPr', { algn: 'ctr', rtl }), ...sized])
}
