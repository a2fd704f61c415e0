import type { LineBox } from '#common/text/lines/line-box.ts'
import type { DrawingJson, EquationJson, NodeJson, TransformJson } from './document-json.ts'

/*
 * Attributes that the converter reads again after it has written them. Nodes have all attributes as unknown values;
 * these functions name their types.
 */

type Attrs = Pick<NodeJson, 'attrs'>

/** Of a drawing in a text */
export const configOf = ({ attrs }: Attrs): DrawingJson | undefined =>
  attrs?.config as DrawingJson | undefined

/** Of a paragraph whose lines have a height of their own */
export const lineBoxOf = ({ attrs }: Attrs): LineBox | undefined =>
  attrs?.lineBox as LineBox | undefined

/** Of a paragraph: from 0; undefined for what isn't a heading */
export const headingLevelOf = ({ attrs }: Attrs): number | undefined =>
  attrs?.headingLevel as number | undefined

/** Of a paragraph: how many letters of it stand before each page that its author saw begin, 0 for one at its top */
export const pageStartsOf = ({ attrs }: Attrs): readonly number[] | undefined =>
  attrs?.pageStarts as readonly number[] | undefined

/** Of a box on a slide: its place there */
export const transformOf = ({ attrs }: Attrs): TransformJson | undefined =>
  attrs?.transform as TransformJson | undefined

/** Of an equation, all of whose attributes the converter has written */
export const equationOf = ({ attrs }: Attrs): EquationJson => attrs as EquationJson
