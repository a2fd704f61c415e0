/*
 * Drops each mark whose type is flagged `isLegacyDummyMark`, from inline nodes and from the marks
 * held as JSON alike.
 */
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import { filterSet, type MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { MarksMigrationStep } from './marks-migration-step.ts'

/** Removes marks that mean nothing any more. */
export class EraseMarkStep extends MarksMigrationStep {
  protected override migrateMarks(marks: MarkSet): MarkSet {
    return filterSet(marks, ({ type }) => !type.is('isLegacyDummyMark'))
  }

  protected override migrateJsonMarks(marks: MarkJsonSet, { schema }: Node): MarkJsonSet {
    // Names that the schema doesn't know go too.
    const kept = marks.filter(({ _ }) => {
      const type = schema.maybeMarkType(_)
      return type !== undefined && !type.is('isLegacyDummyMark')
    })
    // Handing back the same array tells the base class that nothing changed, so it writes no
    // attribute.
    return kept.length === marks.length ? marks : kept
  }
}

EraseMarkStep.register('eraseMark')
