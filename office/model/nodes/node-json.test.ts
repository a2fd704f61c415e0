import { describe, expect, it } from 'vitest'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'
import type { NodeJson } from './node-json.ts'

const letter: NodeJson = {
  type: 'doc',
  attrs: { schema: 3, type: '' },
  content: [
    {
      type: 'paragraph',
      attrs: { align: 'center' },
      content: [
        { type: 'text', marks: [{ _: 'font_size', value: 12 }, { _: 'strong' }], text: 'Dear' },
        { type: 'image', attrs: { src: 'file-1' } },
      ],
    },
    { type: 'paragraph' },
  ],
}

async function stream(json: NodeJson) {
  const writer = {
    text: '',
    file: [] as string[],
    async write(text: string) {
      this.text += text
    },
  }
  await testSchema.nodeFromJSON(json).toJSONStream(writer)
  return writer
}

describe('the JSON of a document', () => {
  it('comes back as it was read, as object, text and stream', async () => {
    const root = testSchema.nodeFromJSON(letter)
    expect(root.toJSON()).toEqual(letter)
    expect(root.toJSONString()).toBe(JSON.stringify(letter))
    expect(await stream(letter)).toMatchObject({ text: JSON.stringify(letter), file: ['file-1'] })
  })

  it('writes a blank for what has no place in a text, one for one', () => {
    const text = testSchema.text('a\nb\ud800c\u007f😀')
    expect(text.toJSON()).toEqual({ type: 'text', text: 'a b c 😀' })
    expect(text.nodeSize).toBe(8)
  })

  it('sorts marks by rank, the later of two of one type staying', () => {
    const text = testSchema.nodeFromJSON({
      type: 'text',
      marks: [{ _: 'strong' }, { _: 'font_size', value: 12 }, { _: 'font_size', value: 14 }],
      text: 'x',
    })
    expect(text.toJSON().marks).toEqual([{ _: 'font_size', value: 14 }, { _: 'strong' }])
  })

  it('gives equal marks as the same objects, alone and in sets', () => {
    const size = { _: 'font_size', value: 12 }
    const set = testSchema.marksFromJSON([size])
    expect(testSchema.marksFromJSON([{ ...size }])).toBe(set)
    expect(testSchema.marksFromJSON([{ ...size }, { _: 'strong' }])[0]).toBe(set[0])
  })

  it('may hold texts without a letter, which are left out', () => {
    const texts = ['', 'a', '', 'b', ''].map(text => ({ type: 'text', text }))
    const content = [{ type: 'paragraph', content: texts }, paragraph(), { type: 'text' }]
    expect(String(testSchema.nodeFromJSON({ type: 'doc', content }))).toBe(
      'doc(paragraph("a", "b"), paragraph)',
    )
  })

  it('is read even where the content breaks its rule', () => {
    const row: NodeJson = { type: 'table_row', content: [{ type: 'paragraph' }] }
    expect(testSchema.nodeFromJSON(row).childCount).toBe(1)
    expect(() => testSchema.nodeFrom(row)).toThrow('Invalid content for node table_row')
  })

  it.each([
    [{ type: 'constructor' }, 'Unknown node type: constructor'],
    [{ type: 'text', text: 'x', marks: [{ _: 'toString' }] }, 'Unknown mark type: toString'],
    [{ type: 'text', text: '' }, 'Empty text nodes are not allowed'],
  ])('refuses %j', (json, message) => {
    expect(() => testSchema.nodeFromJSON(json)).toThrow(new RangeError(message))
  })
})

describe('a copy', () => {
  it('is due for an update where it gets a new place, and not where it stays', () => {
    const node = testDocument({ type: 'paragraph', attrs: { align: 'center' } }).child(0)
    expect(node.copy().state_rank).toBe(3)
    expect(node.copy(null, null, null).state_rank).toBe(0)
    expect(node.duplicateWithAttrs({ align: null })).toMatchObject({ attrs: {}, state_rank: 0 })
    expect(node.copyWithAttrs({ align: 'right' }).attrs).toEqual({ align: 'right' })
    expect(node.copy().node_id).not.toBe(node.node_id)
    expect(node.node_id).toMatch(/^[A-Za-z0-9]{10}$/)
  })

  it('of a text keeps its text', () => {
    const text = testSchema.text('hello', [testSchema.mark('strong')])
    expect(String(text.copyWithAttrs({}))).toBe('strong("hello")')
    expect(String(text.duplicate())).toBe('strong("hello")')
    expect(String(text.cut(1, 3))).toBe('strong("el")')
    expect(text.mark(text.marks)).toBe(text)
  })
})
