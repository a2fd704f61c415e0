import { mixColors } from '../../drawing/color/paint-color.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { SheetColors } from './sheet-colors.ts'

/** How much of a pattern is its first colour. */
const patternShares: ReadonlyMap<string, number> = new Map([
  ['gray0625', 0.0625],
  ['gray125', 0.125],
  ['lightGray', 0.25],
  ['mediumGray', 0.5],
  ['darkGray', 0.75],
])

/** Six hex digits: patterns and gradients become the colour that they look like from afar. */
export function readFill(fill: XmlElement, colors: SheetColors): string | undefined {
  const gradient = childElement(fill, 's:gradientFill')
  if (gradient) {
    const stops = childrenNamed(gradient, 's:stop').flatMap(
      stop => colors.readIn(stop, 's:color') ?? [],
    )
    return stops.length ? mix(stops.map(color => [color, 1])) : undefined
  }
  const pattern = childElement(fill, 's:patternFill')
  const type = pattern?.attributes.patternType ?? 'none'
  if (type === 'none') return undefined
  const ink = colors.readIn(pattern, 's:fgColor')
  if (type === 'solid') return ink?.slice(1)
  // The others are hatched: with wide lines, as in "darkUp", or with thin ones, as in "lightUp".
  const share = patternShares.get(type) ?? (type.startsWith('dark') ? 0.5 : 0.25)
  const ground = colors.readIn(pattern, 's:bgColor') ?? '#ffffff'
  return mix([
    [ink ?? '#000000', share],
    [ground, 1 - share],
  ])
}

/** For tables and conditional formats, whose plain fills have their colour as the pattern's ground, unlike those of cells. */
export function readOverlayFill(fill: XmlElement, colors: SheetColors): string | undefined {
  const pattern = childElement(fill, 's:patternFill')
  const type = pattern?.attributes.patternType ?? 'solid'
  if (!pattern || type !== 'solid') return readFill(fill, colors)
  return (colors.readIn(pattern, 's:bgColor') ?? colors.readIn(pattern, 's:fgColor'))?.slice(1)
}

function mix(parts: readonly (readonly [color: string, weight: number])[]): string {
  const weighted = parts.map(([color, weight]) => ({ color, opacity: 1, weight }))
  return mixColors(weighted).color.slice(1)
}
