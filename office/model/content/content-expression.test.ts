/*
 * Builds small schemas around a type "box" whose content text each case supplies, then checks what
 * that text lets the box hold. Texts that are refused, or only have to parse, are tested by
 * building the schema, since that is where errors surface. The others go through matchBox, whose
 * helpers turn type names into nodes and match them from the start of the content. The wrapping
 * cases use the shared test schema instead.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec } from '../attrs/attr-spec.ts'
import { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import { ContainerBlockType } from '../schema/block-types.ts'
import { Schema } from '../schema/schema.ts'
import { testSchema, testSpec } from '../testing/test-schema.ts'

/**
 * The preset makes {.count} mean two children when the box is given no count.
 */
class CountedType extends ContainerBlockType {
  override get attrs() {
    return { count: new AttrSpec({ default: 2 }), kind: AttrSpec.createOptional() }
  }
}

/**
 * Its id has no default, so no filler of this type can be made without being told one.
 */
class RequiringType extends ContainerBlockType {
  override get attrs() {
    return { id: AttrSpec.empty }
  }
}

/** A schema with one more type, "box", which holds `content`. */
function schemaWithBox(content: string): Schema {
  return new Schema(
    Schema.mergeSpec(testSpec, {
      nodes: {
        box: { type: CountedType, content },
        a: { type: CountedType, content: '' },
        b: { type: CountedType, content: '' },
        required: { type: RequiringType, content: '' },
      },
    }),
  )
}

function matchBox(content: string) {
  const schema = schemaWithBox(content)
  const type = schema.nodeType('box')
  return {
    schema,
    start: (attrs = {}) => type.contentExpr.start(attrs),
    // The attributes are the box's own. Dropping empty strings makes '' mean no children instead
    // of one node without a name.
    valid: (names: string, attrs = {}) =>
      type.validContent(
        Fragment.from(
          names
            .split(' ')
            .filter(Boolean)
            .map(name => schema.node(name)),
        ),
        attrs,
      ),
    nodes: (...names: string[]) => Fragment.from(names.map(name => schema.node(name))),
  }
}

const names = (nodes: Fragment | undefined) => nodes?.content.map((node: Node) => node.name)

describe('the text of a content expression', () => {
  // toThrow looks for a substring, so the ambiguity row can leave out the end of its message.
  // 'paragraph +' fails at 10 because a repeat sign must touch its element: after nine letters and
  // a space, '+' is read as the start of a new one. Plain objects inherit 'constructor', which
  // must not pass for a group.
  it.each([
    ['paragraph +', "Invalid content expression 'paragraph +' at 10"],
    [
      '(paragraph | table)* paragraph',
      'Possibly ambiguous overlapping adjacent content expressions',
    ],
    ['paragraph text', 'Mixing inline and block content in a single node'],
    ['nothing', "Node type or group 'nothing' does not exist"],
    ['constructor', "Node type or group 'constructor' does not exist"],
    ['a{0}', "Invalid repeat count in '{0}'"],
    ['a{3,2}', "Invalid repeat count in '{3,2}'"],
    ['text<bold>', "Unknown mark type: 'bold'"],
    ['a[kind]', 'Invalid attribute syntax: kind'],
    ['a[kind=.size]', 'Node type box has no attribute size'],
    ['required', 'Node type required in type box is required, but has non-optional attributes'],
  ])('%s is refused', (content, message) => {
    expect(() => schemaWithBox(content)).toThrow(message)
  })

  it('may have an optional part after a required one', () => {
    // The ? makes the minimum 0, so the type's missing id is no obstacle.
    expect(() => schemaWithBox('paragraph table* required?')).not.toThrow()
  })
})

describe('content', () => {
  it.each([
    ['a+ b?', ['a', 'a a b'], ['', 'b', 'a b b']],
    ['(a | b){2,}', ['a b', 'b b a'], ['a']],
    ['a{.count}', ['a a'], ['a', 'a a a']],
    ['', [''], ['a']],
  ])('follows %j', (content, valid, invalid) => {
    const box = matchBox(content)
    expect(valid.map(text => box.valid(text))).toEqual(valid.map(() => true))
    expect(invalid.map(text => box.valid(text))).toEqual(invalid.map(() => false))
  })

  it('may depend on the attributes of the node that holds it, and on its own', () => {
    expect(matchBox('a{.count}').valid('a a a', { count: 3 })).toBe(true)
    const { schema, start } = matchBox('a[kind=.kind,count=2]')
    const type = schema.nodeType('a')
    // Numbers are compared by their text, so '2' meets count=2.
    expect(start({ kind: 'x' }).matchType(type, { kind: 'x', count: '2' })).toBeTruthy()
    expect(start({ kind: 'x' }).matchType(type, { kind: 'y', count: 2 })).toBe(null)
  })

  it('tells what is missing from what is too much, and fills in the first', () => {
    const { start, nodes } = matchBox('a b')
    // Null means that the a before b is missing, which a filler can mend. False, for the second b,
    // means one too many, which no filler can.
    expect(start().matchFragment(nodes('b'))).toBe(null)
    expect(names(start().fillBefore(nodes('b')))).toEqual(['a'])
    expect(start().matchFragment(nodes('a', 'b', 'b'))).toBe(false)
    expect(start().fillBefore(nodes('a', 'b', 'b'))).toBe(undefined)
    expect(names(start().fillBefore(Fragment.empty, true))).toEqual(['a', 'b'])
  })

  it('carries only the marks that are named', () => {
    const { schema, start } = matchBox('text<strong link>*')
    const match = (...marks: string[]) =>
      start().matchNode(schema.text('x', schema.marksFrom(marks)))
    expect(match('strong')).toBeTruthy()
    expect(match('strong', 'font_size')).toBe(null)
    expect(start().allowsMark(schema.markType('link'))).toBe(true)
    expect(start().allowsMark(schema.markType('font_size'))).toBe(false)
  })

  it('is checked for what a replacement would leave', () => {
    const { schema, nodes } = matchBox('a b*')
    const box = schema.node('box', null, nodes('a', 'b', 'b'))
    // With two elements the order counts, not just the number: removing 1 to 3 leaves a, but
    // removing 0 to 1 leaves b b without its a.
    expect(box.canReplace(1, 3)).toBe(true)
    expect(box.canReplace(0, 1)).toBe(false)
    expect(box.canReplace(1, 2, nodes('a'))).toBe(false)
    expect(box.canReplaceWith(3, 3, schema.nodeType('b'))).toBe(true)
    expect(box.defaultContentType(1)?.name).toBe('b')
  })

  it('is wrapped in as little as makes it fit', () => {
    const wrapping = (name: string) =>
      testSchema
        .nodeType(name)
        .contentExpr.start({})
        .findWrapping(testSchema.nodeType('paragraph'))
        ?.map(({ type }) => type.name)
    expect(wrapping('table')).toEqual(['table_row', 'table_cell'])
    expect(wrapping('table_row')).toEqual(['table_cell'])
    // An empty list means that the paragraph fits unwrapped, undefined that no wrapping helps.
    expect(wrapping('table_cell')).toEqual([])
    expect(wrapping('paragraph')).toBe(undefined)
  })
})
