import type { Size } from '#common/size.ts'
import type { Sides } from '../../drawing/figure.ts'
import { emuFromPx } from '../../drawing/units.ts'
import { belongsToText, growingSides, staysInText } from '../../own-attributes.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Where a box begins, counted from something of its page or paragraph. */
export interface BoxStart {
  readonly from: string
  /** It wins over the offset. */
  readonly align?: string
  /** px */
  readonly offset?: number
}

export interface BoxAside extends Size {
  readonly content: readonly XmlElement[]
  readonly across: BoxStart
  readonly down: BoxStart
  /** that text keeps from it */
  readonly distance: Sides
  /** Text stands at its sides, too. */
  readonly flowsBeside: boolean
  /** It lies over the text, which keeps no distance. */
  readonly liesOver?: boolean
  /** Its height is the least that it has. */
  readonly growsDown?: boolean
  readonly staysInText?: boolean
  /** which way its lines run, as `wps:bodyPr` names them */
  readonly vert?: string
}

/** A run with a text box, as newer files have them, without anything around the text. */
export function boxAside(box: BoxAside): XmlElement {
  const { distance, flowsBeside, width, height } = box
  // The line below a table reaches beyond it.
  const below = box.growsDown ? emuFromPx(1) : 0
  const growth = box.growsDown ? [makeElement('a:spAutoFit', { [growingSides]: 'down' })] : []
  const shape = makeElement('wps:wsp', {}, [
    makeElement('wps:spPr', {}, [makeElement('a:prstGeom', { prst: 'rect' })]),
    makeElement('wps:txbx', {}, [
      makeElement('w:txbxContent', { [belongsToText]: 1 }, box.content),
    ]),
    makeElement('wps:bodyPr', { lIns: 0, tIns: 0, rIns: 0, bIns: below, vert: box.vert }, growth),
  ])
  const sides = {
    distL: emuFromPx(distance.left),
    distR: emuFromPx(distance.right),
    distT: emuFromPx(distance.top),
    distB: emuFromPx(distance.bottom),
    ...(box.staysInText && { [staysInText]: 1 }),
  }
  const wrap = flowsBeside ? 'wp:wrapSquare' : 'wp:wrapTopAndBottom'
  const anchor = makeElement('wp:anchor', sides, [
    startOf('wp:positionH', box.across),
    startOf('wp:positionV', box.down),
    makeElement('wp:extent', { cx: emuFromPx(width), cy: emuFromPx(height) }),
    makeElement(box.liesOver ? 'wp:wrapNone' : wrap),
    makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [shape])]),
  ])
  return makeElement('w:r', {}, [makeElement('w:drawing', {}, [anchor])])
}

function startOf(name: string, { from, align, offset = 0 }: BoxStart): XmlElement {
  const place = align
    ? makeElement('wp:align', {}, [align])
    : makeElement('wp:posOffset', {}, [String(emuFromPx(offset))])
  return makeElement(name, { relativeFrom: from }, [place])
}
