/*
 * Checks how a spec is merged, how a schema is built from it, and how documents and nodes are made
 * with the result. Nearly every case starts from `testSpec`, changed by `derive`, so one call runs
 * both the merge and the constructor. Errors of either step therefore show up in the same place.
 */
import { describe, expect, it } from 'vitest'
import { CssMarkType } from '../marks/css-mark-type.ts'
import { paragraph, testSchema, testSpec } from '../testing/test-schema.ts'
import { ContainerBlockType } from './block-types.ts'
import { Schema } from './schema.ts'
import type { SchemaSpecOverride } from './schema-spec.ts'

const derive = (...overrides: SchemaSpecOverride[]) =>
  new Schema(Schema.mergeSpec(testSpec, ...overrides))
/**
 * Pairs each mark name with its rank, which shows order and numbering in one comparison.
 */
const ranks = (schema: Schema) => [...schema.markTypes()].map(({ name, rank }) => [name, rank])
/**
 * The type of the first mark in the spec, borrowed below wherever some valid mark type is needed.
 */
const [, sizeType] = testSpec.marks![0]!

describe('a schema spec', () => {
  it('is changed by name: what is there keeps its place, null removes, what is new comes last', () => {
    // "strong" gets another type but stays at rank 1, while the unknown "color" is added behind
    // "link" with rank 3.
    expect(ranks(derive({ marks: { strong: sizeType, color: sizeType } }))).toEqual([
      ['font_size', 0],
      ['strong', 1],
      ['link', 2],
      ['color', 3],
    ])
    // Ranks have no gaps: without "strong", "link" moves from 2 to 1.
    expect(ranks(derive({ marks: { strong: null } }))).toEqual([
      ['font_size', 0],
      ['link', 1],
    ])
    const schema = derive({
      nodes: {
        // The function gets the base item. An optional table is appended and `block+` becomes
        // `paragraph`, which leaves the two elements expected below.
        quote: item => ({ content: `${item?.content} table?`.replace('block+', 'paragraph') }),
      },
      groups: { block: names => [...names].reverse() },
    })
    expect(schema.groups.block?.map(({ name }) => name)).toEqual(['table', 'quote', 'paragraph'])
    expect(schema.nodeType('quote').contentExpr.elements).toHaveLength(2)
    expect(schema.nodeType('quote').group).toEqual(['block'])
  })

  it('names its schema by a flag, unless the name has more than one underscore', () => {
    // The flag is the name in camel case behind "is": "old_document" gives `isOldDocument`.
    expect(derive({ name: 'document' }).isDocument).toBe(true)
    expect(derive({ name: 'old_document' })).toHaveProperty('isOldDocument', true)
    expect(derive({ name: 'very_old_document' })).not.toHaveProperty('isVeryOld_document')
  })

  // `toThrow` looks for the message as a part of the error's text. Removing "doc" fails because
  // `transformSpec` overrides the type of "doc" with a function, which then has no base to work
  // on.
  it.each<[string, SchemaSpecOverride]>([
    [
      'Failed to merge type in node item spec by function without base spec.',
      { nodes: { doc: null } },
    ],
    ["Every schema needs a 'text' type", { nodes: { text: null } }],
    [
      'Type name (strong) can not be both a node and a mark',
      { nodes: { strong: { type: ContainerBlockType } } },
    ],
    ['Invalid schema node item spec without a node type.', { nodes: { box: { content: '' } } }],
    [
      'Failed to merge mark item spec by function without base spec: glow',
      { marks: { glow: () => CssMarkType as never } },
    ],
  ])('fails with "%s"', (message, override) => {
    expect(() => derive(override)).toThrow(message)
  })

  it('needs a version', () => {
    expect(() => new Schema({ ...testSpec, version: undefined as never })).toThrow(
      'No value in attribute.',
    )
  })
})

describe('a new document', () => {
  it('has the least content that is valid, and says its version', () => {
    expect(testSchema.getPresetJson()).toEqual({
      type: 'doc',
      attrs: { schema: 3, type: '' },
      content: [{ type: 'paragraph' }],
    })
  })

  it('is one of this version', () => {
    const preset = { type: 'doc', attrs: { schema: 3 }, content: [paragraph('Hello')] }
    expect(String(derive({ preset: JSON.stringify(preset) }).getPreset())).toBe(
      'doc(paragraph("Hello"))',
    )
    // The text is valid JSON, but a list is no record and so can't be a node.
    expect(() => derive({ preset: '[1]' }).getPreset()).toThrow('Given json string is invalid: [1]')
    // The preset says 3 and the schema is 4. The versions are compared before a node is made of
    // the JSON.
    expect(() => derive({ preset, version: 4 }).getPreset()).toThrow(
      'Mismatched schema version for preset data: 3, 4',
    )
    // `copy` starts from the raw spec, so the root gets the new version 2 as its default. With the
    // preset removed, the root is filled with the least content.
    const older = derive({ preset }).copy({ version: 2, preset: null })
    expect(older.getPreset().attrs.schema).toBe(2)
    expect(older.testVersion(preset)).toBe(false)
  })
})

describe('a description of nodes', () => {
  it('takes names, pairs and lists', () => {
    // Taking the method off the schema works because the constructor binds it.
    const { nodeFrom } = testSchema
    const quote = nodeFrom([
      'quote',
      null,
      null,
      [
        'paragraph',
        null,
        null,
        ['text', null, ['strong', ['font_size', { value: 8 }]], 'Hi'],
        null,
      ],
      { type: 'paragraph' },
    ])
    // "font_size" encloses "strong" although it was written second: marks follow their ranks. The
    // null child has left no trace.
    expect(String(quote)).toBe('quote(paragraph(font_size(strong("Hi"))), paragraph)')
  })

  it('is completed where that is asked for', () => {
    expect(String(testSchema.nodeFrom(['table'], 'fill'))).toBe(
      'table(table_row(table_cell(paragraph)))',
    )
    // Without a mode the content is checked, and a table without rows doesn't pass.
    expect(() => testSchema.nodeFrom(['table'])).toThrow('Invalid content for node table')
    expect(() => testSchema.node(derive().nodeType('quote'))).toThrow(
      'Node type from different schema used (quote)',
    )
  })
})
