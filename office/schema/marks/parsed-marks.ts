import { Mark } from '#office/model/marks/mark.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import { type MarkSet, mergeSet, noMarks } from '#office/model/marks/mark-set.ts'
import type { RunningParse } from '#office/model/schema/parse-context.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { withoutLinks } from './link.ts'

// The marks that paragraphs and list items take over from the elements that they are read from.

/** Sorted, one of each type. Any page may have written the list: nothing if the schema can't read it. */
export function readMarksJson(list: unknown, schema: Schema): MarkJsonSet | undefined {
  const marks = readMarks(list, schema)
  return marks && Mark.setToJSON(marks)
}

function readMarks(list: unknown, schema: Schema): MarkSet | undefined {
  try {
    return Array.isArray(list) ? schema.marksFromJSON(list) : undefined
  } catch {
    return undefined
  }
}

/**
 * Adds the marks of the elements around a parsed element to `list`, the element's own. Where both have a mark of one type,
 * that of the surroundings counts.
 */
export function addActiveMarks(list: unknown, { schema, marks }: RunningParse): MarkJsonSet {
  const given = readMarks(list, schema) ?? noMarks
  return Mark.setToJSON(mergeSet(given, withoutLinks(marks, schema)))
}
