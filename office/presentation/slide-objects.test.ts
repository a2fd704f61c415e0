/*
 * Checks three things: which object the start of a line is tied to, what slide objects look like
 * when rendered for the clipboard, and how a list of sections is normalized. The first two work on
 * nodes of a schema that merges the document's spec with three small object types declared here;
 * the last needs no schema.
 */
import { expect, it } from 'vitest'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { Schema } from '#office/model/schema/schema.ts'
import { documentSchemaSpec } from '#office/schema/spec/document.ts'
import { getLineConnectionEnd } from './connection-end.ts'
import { SlideBaseType } from './slide-base-type.ts'
import { sections } from './slide-sections.ts'

class BoxType extends SlideBaseType {
  get connectable(): boolean {
    return true
  }
}

class LineType extends SlideBaseType {
  static getSelfPropertyName(): string {
    return 'Line'
  }

  override get attrs(): AttrMap {
    // As these are all optional, a case below can give a line just the attributes that it is
    // about.
    const names = ['cxn_start_id', 'cxn_start_index', 'cxn_end_id', 'cxn_end_index']
    return Object.fromEntries(names.map(name => [name, AttrSpec.optional]))
  }
}

const schema = new Schema(
  Schema.mergeSpec(documentSchemaSpec, {
    nodes: {
      slide_box: { type: BoxType },
      slide_line: { type: LineType },
      line_box: { type: SlideBaseType, content: 'slide_line' },
    },
  }),
)

// An id without an index gives index 0. An end id doesn't count, as the start is asked for. The
// object "line" is in the map, but its type isn't the connectable one, and "gone" isn't in the
// map.
it.each([
  [{ cxn_start_id: 'box' }, { cxnId: 'box', cxnIndex: 0, pos: 5 }],
  [
    { cxn_start_id: 'box', cxn_start_index: 2 },
    { cxnId: 'box', cxnIndex: 2 },
  ],
  [{ cxn_end_id: 'box' }, undefined],
  [{ cxn_start_id: 'line' }, undefined],
  [{ cxn_start_id: 'gone' }, undefined],
])('finds what the start of a line with %o is tied to', (attrs, expected) => {
  const lineBox = schema.nodeFrom(['line_box', null, null, ['slide_line', attrs]])
  const objects = new Map([
    ['box', { node: schema.nodeFrom(['slide_box']), pos: 5 }],
    ['line', { node: lineBox, pos: 9 }],
  ])
  const end = getLineConnectionEnd(lineBox, objects, true)
  // Compares just the properties named, so the second case says nothing about `pos`.
  if (expected) expect(end).toMatchObject(expected)
  else expect(end).toBeUndefined()
})

it('copies slide objects as plain elements', () => {
  const lineBox = schema.nodeFrom(['line_box', null, null, ['slide_line']])
  const copy = document.createElement('div')
  copy.append(lineBox.render({ target: 'clipboard' }))
  expect(copy.innerHTML).toBe('<div><div></div></div>')
  expect(lineBox.type.className).toBe('orli-o-slide-line-box')
})

it('keeps of the sections of a presentation those that are records', () => {
  const list = [null, 'a', { id: 's', title: null, slideId: '1' }]
  // Null and the string are dropped, and the record loses its null title.
  expect(sections.normalizeValue(list)).toEqual([{ id: 's', slideId: '1' }])
  expect(sections.normalizeValue({})).toBeUndefined()
})
