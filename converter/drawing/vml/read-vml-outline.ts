import type { Size } from '#common/size.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import type { PathDefinition } from '#office/drawing/geometry/stored-outline.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Outline } from '../figure.ts'
import { customOutline, presetOutline, rectangle } from '../geometry/read-outline.ts'
import { angleFromDegrees, shareUnit } from '../units.ts'
import { readFormulas } from './formulas.ts'
import { readVmlPaths } from './path.ts'
import { pathThrough } from './points.ts'
import { readFraction, readPair, readVmlDegrees } from './read-vml-values.ts'
import { presetOfNumber } from './shape-numbers.ts'

/** of the shorter side */
const usualCorner = 0.2
/** Presets have up to eight. */
const mostAdjustValues = 64

/** `definition` is the `v:shapetype` that the shape names, if the file brings it along; `lineWidth` is px. */
export function readVmlOutline(
  shape: XmlElement,
  definition: XmlElement | undefined,
  size: Size,
  lineWidth: number,
): Outline {
  const { attributes } = shape
  switch (shape.name) {
    case 'v:oval':
      return { type: 'ellipse' }
    case 'v:roundrect': {
      const corner = Math.max(0, Math.min(0.5, readFraction(attributes.arcsize, usualCorner)))
      return presetOutline('roundRect', size, { adj: Math.round(corner * shareUnit) })
    }
    case 'v:line':
      return { type: 'line' }
    case 'v:arc':
      return presetOutline('arc', size, {
        // measured from the top, where presets measure from the right
        adj1: angleFromDegrees((readVmlDegrees(attributes.startangle ?? '0') + 270) % 360),
        adj2: angleFromDegrees((readVmlDegrees(attributes.endangle ?? '90') + 270) % 360),
      })
    case 'v:polyline':
    case 'v:curve': {
      const path = pathThrough(shape)
      return path ? customOutline({ pathList: [path] }, size) : rectangle
    }
    case 'v:shape':
      return readFreeOutline(shape, definition, size, lineWidth)
    default:
      return rectangle
  }
}

/** The preset that a shape is one of: named by its type or, failing that, by the type's id. */
export function shapeNumber(shape: XmlElement, definition?: XmlElement): number {
  const number = shape.attributes['o:spt'] ?? definition?.attributes['o:spt']
  const id = /_x0000_t(\d+)$/.exec(shape.attributes.type ?? '')?.[1]
  return Number(number ?? id) || 0
}

function readFreeOutline(
  shape: XmlElement,
  definition: XmlElement | undefined,
  size: Size,
  lineWidth: number,
): Outline {
  const { attributes } = shape
  const preset = presetOfNumber.get(shapeNumber(shape, definition))
  const path = attributes.path ?? definition?.attributes.path
  // An outline that the shape changes is drawn from its formulas, which count unlike the preset's.
  const isOwn = attributes.path !== undefined || (attributes.adj && path)
  if (preset && !isOwn) return presetOutline(preset, size, olderPoint(preset, size))
  if (!path) return rectangle
  const [w, h] = readPair(attributes.coordsize ?? definition?.attributes.coordsize, 1000)
  const [left, top] = readPair(attributes.coordorigin ?? definition?.attributes.coordorigin, 0)
  const resolve = readFormulas(definition ?? shape, readAdjustValues(shape, definition), {
    space: { width: w, height: h },
    size,
    lineWidth,
  })
  const pathList = readVmlPaths(path, w, h, resolve)
  if (!pathList.length) return rectangle
  return customOutline(
    { pathList: left || top ? movePaths(pathList, -left, -top) : pathList },
    size,
  )
}

/**
 * How long the points of arrows are in old files, as a share of the given side. Presets count them by the shorter
 * side.
 */
const olderPoints: ReadonlyMap<string, readonly [side: keyof Size, share: number]> = new Map([
  ['rightArrow', ['width', 0.25]],
  ['leftArrow', ['width', 0.25]],
  ['upArrow', ['height', 0.25]],
  ['downArrow', ['height', 0.25]],
  ['leftRightArrow', ['width', 0.2]],
  ['upDownArrow', ['height', 0.2]],
])

function olderPoint(preset: string, size: Size): Record<string, number> | undefined {
  const [side, share] = olderPoints.get(preset) ?? []
  const shorter = Math.min(size.width, size.height)
  if (!side || !share || shorter <= 0) return undefined
  return { adj2: Math.round((shareUnit * share * size[side]) / shorter) }
}

/** Values that the shape leaves out between two commas are its type's. */
function readAdjustValues(shape: XmlElement, definition: XmlElement | undefined): number[] {
  const own = (shape.attributes.adj ?? '').split(',')
  const usual = (definition?.attributes.adj ?? '').split(',')
  const count = Math.min(mostAdjustValues, Math.max(own.length, usual.length))
  return Array.from({ length: count }, (_, at) => {
    return Number.parseFloat(own[at]?.trim() || usual[at] || '0') || 0
  })
}

/** For paths of `readVmlPaths`, in which all places are numbers: formulas have been worked out. */
function movePaths(paths: readonly PathDefinition[], dx: number, dy: number): PathDefinition[] {
  const move = ({ x, y }: OperandPoint) => ({ x: Number(x) + dx, y: Number(y) + dy })
  return paths.map(path => ({
    ...path,
    paths: path.paths.map(command => ({
      ...command,
      ...(command.point && { point: move(command.point) }),
      ...(command.points && { points: command.points.map(move) }),
    })),
  }))
}
