import type { Size } from '#common/size.ts'
import { fullTurn } from '../drawing/box.ts'
import { angleFromDegrees, shareUnit } from '../drawing/units.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { option } from './option-numbers.ts'
import { shapeParts } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'

/*
 * Shapes store numbers for what a person can adjust of their form, such as how round corners are. They count in `shapeParts` of the
 * shape's width or height. Here they become those of the preset with the same outline, which has other units, and often measures
 * from another side.
 */

const middle = shapeParts / 2
/** Where a smiling face has the middle of its mouth when that is a straight line */
const straightMouth = 16_515

interface Adjustment {
  /** the stored values that hold where the shape says nothing */
  readonly usual: readonly number[]
  convert(values: readonly number[], size: Size): readonly number[]
}

/** Presets count in `shareUnit` of a whole, mostly of the shape's shorter side. */
const share = (part: number) => (part / shapeParts) * shareUnit
/** For a stored part of the width, of which the preset wants to know the share of the shorter side. */
const ofWidth = (part: number, { width, height }: Size) =>
  share(part) * Math.max(1, width / (height || 1))
const ofHeight = (part: number, { width, height }: Size) =>
  share(part) * Math.max(1, height / (width || 1))

/** Shape and preset measure the same, from the same side. */
const alike = (...usual: number[]): Adjustment => ({
  usual,
  convert: values => values.map(share),
})

/** Shapes measure it from the edge, presets from the middle. */
const fromMiddle = (usual: number): Adjustment => ({
  usual: [usual],
  convert: ([value]) => [share(middle - value!)],
})

/** of a shaft in the middle, by where its upper or left edge is */
const thickness = (edge: number) => share(2 * (middle - edge))

/**
 * Shapes store where the head of an arrow meets its shaft, and where the shaft has its edge. Presets have the thickness of the
 * shaft and the length of the head.
 */
const arrow = (
  usual: readonly [head: number, edge: number],
  headOf: (head: number, size: Size) => number,
): Adjustment => ({
  usual,
  convert: ([head, edge], size) => [thickness(edge!), headOf(head!, size)],
})

const toRight = arrow([16_200, 5400], (head, size) => ofWidth(shapeParts - head, size))

const pointedRight: Adjustment = {
  usual: [16_200],
  convert: ([tip], size) => [ofWidth(shapeParts - tip!, size)],
}

/** An arrow that leaves a box: where the box ends, the edge and the foot of the arrow's head, the edge of its shaft. */
const boxed = (
  usual: readonly [box: number, edge: number, foot: number, shaft: number],
  isUpright: boolean,
  boxLength: (box: number) => number,
): Adjustment => ({
  usual,
  convert: ([box, edge, foot, shaft], size) => {
    const [along, across] = isUpright ? [ofHeight, ofWidth] : [ofWidth, ofHeight]
    const head = foot! > middle ? shapeParts - foot! : foot!
    return [
      across(shapeParts - 2 * shaft!, size),
      across(middle - edge!, size),
      along(head, size),
      share(boxLength(box!)),
    ]
  },
})

const speech: Adjustment = {
  usual: [1350, 25_920],
  convert: values => values.map(value => share(value - middle)),
}

/** A text with a line to what it explains. Presets name the line's corners from its other end, and of each y before x. */
const labelled = (...usual: number[]): Adjustment => ({
  usual,
  convert: values => values.map(share).reverse(),
})

const oneLine = labelled(-8280, 24_300, -1800, 4050)
const twoLines = labelled(-10_080, 24_300, -3600, 4050, -1800, 4050)
const threeLines = labelled(23_400, 24_400, 25_200, 21_600, 25_200, 4050, 23_400, 4050)

const wavy = (usual: number): Adjustment => ({
  usual: [usual, middle],
  convert: ([height, slant]) => [share(height!), share(slant! - middle)],
})

const brace: Adjustment = {
  usual: [1800, middle],
  convert: ([corner, tip], size) => [ofHeight(corner!, size), share(tip!)],
}

const bracket: Adjustment = {
  usual: [1800],
  convert: ([corner], size) => [ofHeight(corner!, size)],
}

/** Angles of presets are positive. */
const angle = (stored: number) => angleFromDegrees(fullTurn(stored / fixedUnit))

/** The folds of a ribbon, then its middle. `heightOf` is how high the folds are. */
const ribbon = (fold: number, heightOf: (fold: number) => number): Adjustment => ({
  usual: [5400, fold],
  convert: ([side, fold]) => [share(heightOf(fold!)), share(shapeParts - 2 * side!)],
})

/** By the name of the preset. The others have their usual form, whatever is stored. */
const adjustments: ReadonlyMap<string, Adjustment> = new Map<string, Adjustment>([
  ['roundRect', alike(3600)],
  ['triangle', alike(10_800)],
  ['octagon', alike(6326)],
  ['plus', alike(5400)],
  ['cube', alike(5400)],
  ['donut', alike(5400)],
  ['noSmoking', alike(2700)],
  ['plaque', alike(3600)],
  ['bevel', alike(2700)],
  ['bracketPair', alike(3700)],
  ['bracePair', alike(1800)],
  ['sun', alike(5400)],
  ['moon', alike(10_800)],
  ['horizontalScroll', alike(2700)],
  ['verticalScroll', alike(2700)],
  ...['bentConnector', 'curvedConnector'].flatMap((name): [string, Adjustment][] => [
    [`${name}3`, alike(middle)],
    [`${name}4`, alike(middle, middle)],
    [`${name}5`, alike(middle, middle, middle)],
  ]),
  ['parallelogram', { usual: [5400], convert: ([slant], size) => [ofWidth(slant!, size)] }],
  ['hexagon', { usual: [5400], convert: ([corner], size) => [ofWidth(corner!, size)] }],
  ['can', { usual: [5400], convert: ([top], size) => [ofHeight(top!, size)] }],
  ['foldedCorner', { usual: [18_900], convert: ([fold]) => [share(shapeParts - fold!)] }],
  ['smileyFace', { usual: [17_520], convert: ([smile]) => [share(smile! - straightMouth)] }],
  ['star4', fromMiddle(8100)],
  ['star8', fromMiddle(2538)],
  ['star16', fromMiddle(2700)],
  ['star24', fromMiddle(2700)],
  ['star32', fromMiddle(2700)],
  ['rightArrow', toRight],
  ['notchedRightArrow', toRight],
  ['stripedRightArrow', toRight],
  ['leftArrow', arrow([5400, 5400], ofWidth)],
  ['leftRightArrow', arrow([4320, 5400], ofWidth)],
  ['upArrow', arrow([5400, 5400], ofHeight)],
  ['downArrow', arrow([16_200, 5400], (head, size) => ofHeight(shapeParts - head, size))],
  [
    'upDownArrow',
    {
      usual: [5400, 4320],
      convert: ([edge, head], size) => [thickness(edge!), ofHeight(head!, size)],
    },
  ],
  ['leftArrowCallout', boxed([7200, 5400, 3600, 8100], false, box => shapeParts - box)],
  ['rightArrowCallout', boxed([14_400, 5400, 18_000, 8100], false, box => box)],
  ['upArrowCallout', boxed([7200, 5400, 3600, 8100], true, box => shapeParts - box)],
  ['downArrowCallout', boxed([14_400, 5400, 18_000, 8100], true, box => box)],
  ['leftRightArrowCallout', boxed([5400, 5400, 2700, 8100], false, box => shapeParts - 2 * box)],
  ['upDownArrowCallout', boxed([5400, 5400, 2700, 8100], true, box => shapeParts - 2 * box)],
  ['homePlate', pointedRight],
  ['chevron', pointedRight],
  ['wedgeRectCallout', speech],
  ['wedgeRoundRectCallout', speech],
  ['wedgeEllipseCallout', speech],
  ['cloudCallout', speech],
  ['leftBracket', bracket],
  ['rightBracket', bracket],
  ['leftBrace', brace],
  ['rightBrace', brace],
  ['ribbon', ribbon(2700, fold => fold)],
  ['ribbon2', ribbon(18_900, fold => shapeParts - fold)],
  ['wave', wavy(2809)],
  ['doubleWave', wavy(1404)],
  ['arc', { usual: [-90 * fixedUnit, 0], convert: values => values.map(angle) }],
  [
    'blockArc',
    {
      usual: [180 * fixedUnit, 5400],
      convert: ([start, ring]) => [
        angle(start!),
        angle(180 * fixedUnit - start!),
        share(middle - ring!),
      ],
    },
  ],
  ...['callout', 'accentCallout', 'borderCallout', 'accentBorderCallout'].flatMap(
    (name): [string, Adjustment][] => [
      [`${name}1`, oneLine],
      [`${name}2`, twoLines],
      [`${name}3`, threeLines],
    ],
  ),
])

/** What a preset of this name gets to look like the stored shape; none where it looks so by itself. */
export function readAdjustments(
  preset: string,
  options: ShapeOptions,
  size: Size,
): readonly number[] {
  const adjustment = adjustments.get(preset)
  if (!adjustment) return []
  const values = adjustment.usual.map(
    (usual, at) => options.number(option.firstAdjustment + at) ?? usual,
  )
  return adjustment.convert(values, size).map(Math.round)
}
