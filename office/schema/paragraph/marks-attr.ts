import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { type MarkJsonSet, trimSetJSON } from '#office/model/marks/mark-json.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { wantsEffectiveValues } from '../effective-values.ts'

/** The attributes of a paragraph that hold marks as JSON. */
type MarksAttr = 'textMarks' | 'listMarks'

/** The paragraph without the marks that it inherits anyway. */
export function trimMarksAttr(
  node: Node,
  name: MarksAttr,
  own: MarkJsonSet,
  inherited: MarkJsonSet,
): Node {
  const rest = trimSetJSON(own, inherited)
  return rest ? node.duplicateWithAttrs({ [name]: rest.length > 0 ? rest : null }) : node
}

/** The attributes as a conversion wants them: with the marks in effect or the paragraph's own. */
export function convertMarksAttr(
  attrs: AttrValues,
  name: MarksAttr,
  own: MarkJsonSet,
  effective: MarkJsonSet,
  options: JsonConversionOptions,
): AttrValues {
  const marks = wantsEffectiveValues(options) ? effective : own
  if (marks.length === 0) return attrs
  return { ...attrs, [name]: options.markFilter ? marks.filter(options.markFilter) : marks }
}
