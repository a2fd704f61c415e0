import type { MarkJson } from './document-json.ts'

/** Whether a text looks so. A mark with the value false says that it doesn't, unlike the text around it. */
export const hasMark = (marks: readonly MarkJson[], name: MarkJson['_']): boolean =>
  marks.some(({ _, value }) => _ === name && value !== false)
