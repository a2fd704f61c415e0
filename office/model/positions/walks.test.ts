/*
 * Pins down how node walks, position walks and text extraction behave, using small documents whose
 * positions are counted by hand. Two helpers, `visited` and `steps`, turn the callbacks of a walk
 * into lists of strings, so that order and positions are compared together. Both read the one
 * shared `doc`, so a change to its content shifts the numbers expected in most walk tests. The
 * text tests build documents of their own.
 */
import { describe, expect, it } from 'vitest'
import type { NodeJson } from '../nodes/node-json.ts'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'

const quote = (...content: NodeJson[]): NodeJson => ({ type: 'quote', content })
const image: NodeJson = { type: 'image' }

//  0 <p> 1 hello 6 </p> 7 <quote> 8 <p> 9 ab 11 </p> 12 <p> 13 </p> 14 </quote> 15 <p> 16 x 17 </p> 18
const doc = testDocument(paragraph('hello'), quote(paragraph('ab'), paragraph()), paragraph('x'))

describe('a walk over the nodes of a range', () => {
  const visited = (
    from: number,
    to: number,
    options?: object,
    result?: (name: string) => unknown,
  ) => {
    const seen: string[] = []
    const end = doc.nodesInside(
      from,
      to,
      (node, pos, _index, parent, leaving) => {
        seen.push(
          `${leaving ? '/' : ''}${node.name} ${pos} in ${parent && 'name' in parent && parent.name}`,
        )
        // Without a `result` callback this is undefined, which lets the walk go on into the node.
        return result?.(node.name)
      },
      options,
    )
    return { seen, end }
  }

  // The empty paragraph at 12 starts where the range ends, so it is not visited. The text is a
  // leaf and gets no leaving visit.
  it('visits what overlaps the range, and nodes again on leaving them when asked', () => {
    expect(visited(8, 12, { enableLeaving: true }).seen).toEqual([
      'quote 7 in doc',
      'paragraph 8 in quote',
      'text 9 in paragraph',
      '/paragraph 8 in quote',
      '/quote 7 in doc',
    ])
  })

  it('skips the content of a node for false, and ends for true', () => {
    // The quote gives false, so its content is passed over. The paragraph at 15 then gives true,
    // which ends the walk before its text.
    const skipped = visited(7, 18, {}, name => name !== 'quote')
    expect(skipped).toEqual({ seen: ['quote 7 in doc', 'paragraph 15 in doc'], end: true })
    const ended = visited(7, 18, {}, name => name === 'text' || undefined)
    expect(ended.seen).toHaveLength(3)
    expect(ended.end).toBe(true)
  })

  it('starts at the node around the range when asked, with the same positions', () => {
    expect(visited(9, 13, { overrideRoot: true }).seen[0]).toBe('paragraph 8 in quote')
    // `start` is added to what is reported, not to the range: 100 + 8 gives 108.
    expect(visited(9, 10, { overrideRoot: 'quote', start: 100 }).seen[0]).toBe(
      'paragraph 108 in quote',
    )
    // Positions 3 and 9 have only the document in common, so the walk begins there.
    expect(visited(3, 9, { overrideRoot: true }).seen[0]).toBe('paragraph 0 in doc')
  })

  // The quote at 7 is left out but still entered, since a node left out counts as one that gave
  // undefined.
  it('leaves out nodes that start before the range when asked', () => {
    expect(visited(9, 16, { skipOutOfRange: true }).seen).toEqual([
      'text 9 in paragraph',
      'paragraph 12 in quote',
      'paragraph 15 in doc',
    ])
  })
})

it('rebuilds the nodes of a range, and refuses another size', () => {
  const bold = testSchema.marksFrom(['strong'])
  const marked = doc.mapNodesInside(8, 12, node => (node.isText ? node.mark(bold) : node))
  expect(String(marked.child(1))).toBe('quote(paragraph(strong("ab")), paragraph)')
  // Identity matters here: a child outside the range is kept as the same object, not copied.
  expect(marked.child(0)).toBe(doc.child(0))
  expect(() => doc.mapDescendants(() => testSchema.text('abc'))).toThrow(
    'Size of mapped node has changed from 7 to 3.',
  )
})

describe('a walk over positions', () => {
  const steps = (from: number, direction: number, skipped?: string) => {
    const seen: string[] = []
    doc.walkPos(from, direction, (node, pos) => {
      seen.push(`${node?.name ?? 'end'} ${pos}`)
      return node && node.name === skipped ? false : undefined
    })
    return seen
  }

  // Position 10 lies inside "ab". Going forward the cursor starts before that text and going back
  // behind it, so both directions report the text first, at 9.
  it('reports nodes and the ends of contents in the direction it goes', () => {
    expect(steps(10, 1)).toEqual([
      'text 9',
      'end 11',
      'paragraph 12',
      'end 13',
      'end 14',
      'paragraph 15',
      'text 16',
      'end 17',
      'end 18',
    ])
    expect(steps(10, -1)).toEqual([
      'text 9',
      'paragraph 8',
      'quote 7',
      'end 6',
      'text 1',
      'paragraph 0',
    ])
    expect(steps(0, 1, 'quote').slice(3)).toEqual([
      'quote 7',
      'paragraph 15',
      'text 16',
      'end 17',
      'end 18',
    ])
  })

  it('stops at the other end of a range', () => {
    // The end is exclusive: own positions 0 to 4 are visited and reported less 2.
    const seen: number[] = []
    const slice = doc.slice(10, 16)
    slice.posBetween(0, 5, (_node, pos) => void seen.push(pos), {})
    // Two levels of the slice are open, so its own positions start two before its first text.
    expect(seen).toEqual([-2, -1, 0, 1, 2])
  })
})

describe('the text of a range', () => {
  const lines = testDocument(paragraph('one'), paragraph(), {
    type: 'paragraph',
    content: [{ type: 'text', text: 'a' }, image, { type: 'text', text: 'b' }],
  })

  // The empty paragraph adds a second line break only when separators are forced. With
  // `keepInlineSize` the image takes one character: the first of "xyz", or a blank when no
  // separator is given.
  it.each([
    [{ blockSeparator: '\n' }, 'one\nab'],
    [{ blockSeparator: '\n', forceSeparateBlock: true }, 'one\n\nab'],
    [{ inlineSeparator: '*' }, 'onea*b'],
    [{ keepInlineSize: true, inlineSeparator: 'xyz' }, 'oneaxb'],
    [{ keepInlineSize: true }, 'onea b'],
  ])('with %j', (options, expected) => {
    expect(lines.textDescendants(options)).toBe(expected)
  })

  it('starts and ends within texts', () => {
    expect(lines.textBetween(2, 9)).toBe('nea')
    expect(lines.textBetween(2, 3, { inlineSeparator: '*' })).toBe('n')
    expect(lines.textBetween(2, 2, { inlineSeparator: '*' })).toBe('')
  })

  it('is tested without being built', () => {
    const blank = testDocument(paragraph('  '), paragraph(), {
      type: 'paragraph',
      content: [image],
    })
    expect(blank.containTextDescendants()).toBe(true)
    expect(blank.containTextDescendants({ ignoreWhiteSpace: true })).toBe(false)
    expect(blank.containTextBetween(4, 9, { includeInlineObject: true })).toBe(true)
    expect(blank.containTextBetween(4, 9)).toBe(false)
    // The range holds two paragraphs, and reaching the second one is enough.
    expect(blank.containTextBetween(4, 9, { includeBlockSeparator: true })).toBe(true)
  })
})
