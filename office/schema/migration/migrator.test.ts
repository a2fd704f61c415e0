/*
 * Tests how `SchemaMigrator` raises stored documents to the current schema, version 13, and which
 * ones it refuses. A current document comes back as it was given, or with its pending steps
 * applied. For older ones, the tests set up a version 12 of their own with one extra node type and
 * one step, and follow a document through loading, that step and the change of schema. Refusals
 * are told apart mainly by their messages.
 */
import { describe, expect, it, vi } from 'vitest'
import { Transform } from '#office/editing/transforms/transform.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { HorizontalRuleType } from '../objects/horizontal-rule.ts'
import { documentSchema } from '../spec/document.ts'
import { documentJson } from '../testing/document-of.ts'
import { legacySchemaConfigs } from './legacy/legacy-schema-configs.ts'
import type { LegacySchemaConfig } from './legacy-schemas.ts'
import { MigrationError } from './migration-error.ts'
import { SchemaMigrator } from './migrator.ts'
import { MigrationStep } from './steps/migration-step.ts'

const text = (value: string): NodeJson => ({
  type: 'paragraph',
  content: [{ type: 'text', text: value }],
})
const stored = (schema?: unknown) => documentJson([text('a')], { schema })

const migrator = new SchemaMigrator(documentSchema, legacySchemaConfigs)

describe('a document of the current version', () => {
  it.each([13, undefined, null])('is read as it is, with the version %s', version => {
    const json = stored(version)
    const comment = { id: 'c', author: 1, text: 'b', type: 0, status: 0, timestamp: 1 }
    const result = migrator.migrate(json, [{ ...comment, replies: [] }])
    expect(result.isMigrated()).toBe(false)
    // No step runs, so no node is made on the way and the very same JSON object comes back.
    // `getDoc` reads it only when asked.
    expect(result.getJsonDoc()).toBe(json)
    expect(result.getDoc().child(3).textDescendants()).toBe('a')
    expect(result.getCommentStore().toJSON()).toMatchObject([comment])
  })

  it('takes the steps that were pending', () => {
    const result = migrator.migrate(stored(13), [], {
      apply_steps: (doc, comments) =>
        new Transform(doc, comments).insertNode(20, documentSchema.nodeFromJSON(text('b'))),
    })
    expect(result.getDoc().child(3).childCount).toBe(2)
    expect(result.getJsonSteps()).toHaveLength(1)
    // The new paragraph takes 3 positions, one for its letter and two for its ends. It went in at
    // 20, so what stood at 22 is now at 25.
    expect(result.getRemapping().map(22)).toBe(25)
  })
})

// The first is refused by comparison with the schema, the next two by the check for whole numbers
// from 1. The last names no version, which counts as 1 and passes that check, but no JSON migrator
// is found for its type.
it.each<[string, NodeJson, string]>([
  ['newer', stored(14), 'Json version (14) is newer than schema version (13).'],
  ['of version 0', stored(0), 'Json version (0) is no whole number from 1.'],
  ['between versions', stored(6.5), 'Json version (6.5) is no whole number from 1.'],
  ['of another type', { type: 'doc', attrs: {} }, 'Can not migrate file of Invalid type'],
])('refuses a document that is %s', (_case, json, message) => {
  expect(() => migrator.migrate(json)).toThrow(message)
})

describe('a document of an older version', () => {
  /** Version 12 of this test has notes, which became paragraphs. */
  class RemoveNotesStep extends MigrationStep {
    override applyMigration(doc: RootNode): RootNode {
      const paragraph = doc.schema.nodeType('paragraph')
      // The replacement keeps the content of the note, so only the type around it changes.
      return this.performReplacement(doc, doc.queryAll('note'), (_doc, { node, offset }) => ({
        from: offset,
        to: offset + node.nodeSize,
        slice: Slice.from(paragraph.create(null, node.content)),
      }))
    }
  }
  // The configuration below names its step by this text, so it has to be registered before a
  // document is migrated.
  RemoveNotesStep.register('removeTestNotes')

  const version12: LegacySchemaConfig = {
    diff: {
      nodes: { note: { type: HorizontalRuleType, content: 'inline<_>*' } },
      groups: { block: blocks => [...blocks, 'note'] },
    },
    steps: [{ stepType: 'removeTestNotes' }],
  }
  // The index is the version: twelve empty entries stand for 0 to 11, then comes 12. The
  // constructor wants exactly 13 entries, as many as the schema's version.
  const configs = [...Array.from({ length: 12 }, () => null), version12]
  const withNotes = new SchemaMigrator(documentSchema, configs)

  // From five replacements on, the derived state is worked out once.
  it.each([4, 5])('is raised through its own schema, with %d replacements', count => {
    const notes = Array.from({ length: count }, (_, i) => ({ ...text(`${i}`), type: 'note' }))
    const json = documentJson([text('a'), ...notes], { schema: 12 })
    const result = withNotes.migrate(json)
    expect(result.isMigrated()).toBe(true)
    // Notes have to be gone before the schema changes, since the current one doesn't know them.
    expect(result.getJsonMigrationSteps()).toEqual([
      { stepType: 'removeTestNotes', version: 12 },
      { stepType: 'migrateSchema', version: 12 },
    ])
    const doc = result.getDoc()
    expect(doc.attrs.schema).toBe(13)
    expect(doc.schema).toBe(documentSchema)
    expect(doc.child(3).childs.map(block => [block.type.name, block.textDescendants()])).toEqual([
      ['paragraph', 'a'],
      ...notes.map((_, i) => ['paragraph', `${i}`]),
    ])
  })

  it('is refused when it does not fit the version that it names', () => {
    // The migrator logs the cause before it throws its own error.
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const json = documentJson([{ type: 'unknown' }], { schema: 12 })
    expect(() => withNotes.migrate(json)).toThrow(
      new MigrationError('Migration failed when loading doc in schema 12.', 1),
    )
  })

  it('is refused when nothing reads the version any more', () => {
    expect(() => withNotes.migrate(stored(11))).toThrow(MigrationError)
  })

  it('has one schema for all versions before the first that differs', () => {
    expect(withNotes.fetch(3)).toBe(withNotes.fetch(12))
    expect(withNotes.fetch(12)).not.toBe(documentSchema)
    // Versions beyond the list get the current schema, though `migrate` refuses documents that
    // name them.
    expect(withNotes.fetch(20)).toBe(documentSchema)
  })
})
