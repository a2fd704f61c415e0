/*
 * Turns the XML of an outline into plain data without working anything out: numbers become
 * numbers, and names of guides stay as text until the outline is evaluated for a size. Coordinates
 * and angles pass through `operand`, wherever they stand. Much of what may be missing gets a
 * default, and path commands that aren't known are left out.
 */
import type { GuideOperand } from '#office/drawing/geometry/guides.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  NamedFormula,
  PathDefinition,
  PathFill,
} from '#office/drawing/geometry/stored-outline.ts'
import { localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'

export function readFormulas(list: XmlElement | undefined): NamedFormula[] {
  return childrenNamed(list, 'a:gd').map(({ attributes }) => ({
    name: attributes.name ?? '',
    fmla: attributes.fmla ?? 'val 0',
  }))
}

/** Reads an outline that the file describes (`a:custGeom`). */
export function readDefinition(geometry: XmlElement): GeometryDefinition {
  // Without `a:rect` the result has no rectangle either. A side that is missing falls back to the
  // guide of the same name, which is the shape's own edge.
  const rect = childElement(geometry, 'a:rect')?.attributes
  return {
    adjustValueList: readFormulas(childElement(geometry, 'a:avLst')),
    shapeGuideList: readFormulas(childElement(geometry, 'a:gdLst')),
    connectionList: childrenNamed(childElement(geometry, 'a:cxnLst'), 'a:cxn').map(site => ({
      ang: operand(site.attributes.ang),
      pos: point(childElement(site, 'a:pos')),
    })),
    rect: rect && {
      l: operand(rect.l ?? 'l'),
      t: operand(rect.t ?? 't'),
      r: operand(rect.r ?? 'r'),
      b: operand(rect.b ?? 'b'),
    },
    pathList: childrenNamed(childElement(geometry, 'a:pathLst'), 'a:path').map(readPath),
  }
}

const fills: readonly PathFill[] = ['none', 'darken', 'darkenLess', 'lighten', 'lightenLess']

function readPath(path: XmlElement): PathDefinition {
  const { w, h, fill, stroke } = path.attributes
  return {
    w: readInteger(w),
    h: readInteger(h),
    fill: fills.find(one => one === fill) ?? 'norm',
    stroke: stroke !== '0' && stroke !== 'false',
    paths: elements(path).flatMap(readCommand),
  }
}

/**
 * Returns a list so that `flatMap` drops an element that gives no command: an unknown one, or a
 * move or line without a point.
 */
function readCommand(element: XmlElement): CommandDefinition[] {
  const action = localName(element)
  const points = childrenNamed(element, 'a:pt').map(point)
  switch (action) {
    case 'moveTo':
    case 'lnTo':
      return points[0] ? [{ action, point: points[0] }] : []
    case 'quadBezTo':
    case 'cubicBezTo':
      return [{ action, points }]
    case 'arcTo': {
      const { wR, hR, stAng, swAng } = element.attributes
      const arcAttrs = {
        wR: operand(wR),
        hR: operand(hR),
        stAng: operand(stAng),
        swAng: operand(swAng),
      }
      return [{ action, arcAttrs }]
    }
    case 'close':
      return [{ action }]
    default:
      return []
  }
}

/**
 * "21600" becomes the number 21600, while "hc" isn't a number and stays as the name of a guide. A
 * missing attribute counts as 0.
 */
function operand(text = '0'): GuideOperand {
  const number = Number(text)
  return Number.isNaN(number) ? text : number
}

const point = (element: XmlElement | undefined): OperandPoint => ({
  x: operand(element?.attributes.x),
  y: operand(element?.attributes.y),
})
