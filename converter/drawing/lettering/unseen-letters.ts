import type { MarkJson, NodeJson } from '../../document-json.ts'

/** Makes letters transparent by a gradient, so that copied text keeps its own colour. */
export const unseen: MarkJson = { _: 'text_gradient', value: '#00000000 0%,#00000000 100%' }

/** Marks that would still be seen around transparent letters, and the gradient that `unseen` replaces */
const seenMarks = new Set([
  'text_gradient',
  'text_outline',
  'text_shadow',
  'underline',
  'strike',
  'background_color',
  'emphasis_marks',
  'text_frame',
])

/** A text to select and find, where a picture shows its letters. */
export function withoutLook(paragraph: NodeJson): NodeJson {
  const content = paragraph.content?.map(node => {
    const marks = node.marks?.filter(({ _ }) => !seenMarks.has(_)) ?? []
    return { ...node, marks: [...marks, unseen] }
  })
  return content ? { ...paragraph, content } : paragraph
}
