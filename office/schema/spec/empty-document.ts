import type { Node } from '#office/model/nodes/node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { headingConfigs } from '../paragraph/heading-configs.ts'

/** A multiple of single spacing */
const lineHeight = 1.15

/** A new document: styles, and one empty paragraph in each place for text. */
export function createEmptyDocument(schema: Schema): Node {
  return schema.nodeType('doc').createFilled(null, createStyleEditor(schema))
}

/** The styles of a new document. */
export function createStyleEditor(schema: Schema): Node {
  const styles = headingConfigs.map(({ id, level }) =>
    schema
      .nodeType('style_paragraph')
      .createFilled({ lineHeight, ...(id && { headingId: id, headingLevel: level }) }),
  )
  return schema.nodeType('style_editor').createFilled(null, styles)
}
