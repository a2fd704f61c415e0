/*
 * Draws small documents in a real view and compares the resulting elements, their offsets and the
 * calls of listeners with what is expected. Most tests open a view with `draw`, which flushes
 * once, then change the document or its marked ranges and flush again, since the page follows only
 * with a flush. The numbers in them are document positions: a paragraph takes one at its start,
 * one per character and one at its end. The tests of slices call `flushProgressive` until nothing
 * is left to draw.
 */
import { describe, expect, it, vi } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { openView, replaceText } from '../../testing/test-view.ts'
import { logger } from '../logger.ts'
import { PluginSpec } from '../plugin-host/plugin-spec.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import type { EditorView } from '../view/editor-view.ts'
import type { ViewOptions } from '../view/view-options.ts'
import { DrawPlugin, type DrawPluginOptions } from './draw-plugin.ts'

/** Draws the blocks of a quote one by one. */
class QuoteDrawPlugin extends DrawPlugin {
  /**
   * The tests of slices put their paragraphs into a quote for this.
   */
  override filterContentProgressiveRenderable(node: Node): boolean {
    return node.is('quote')
  }
}

interface Drawn {
  readonly view: EditorView
  readonly plugin: DrawPlugin
}

function draw(
  blocks: readonly NodeJson[],
  options?: DrawPluginOptions,
  viewOptions?: ViewOptions,
): Drawn {
  const plugins = [new PluginSpec(QuoteDrawPlugin, options)]
  // The view options come last, so a test can replace even the document or the plugins.
  const view = openView({ doc: testDocument(...blocks), plugins, ...viewOptions })
  const plugin = view.getPlugin('draw')!
  view.flush()
  return { view, plugin }
}

const paragraphsOf = ({ content }: EditorView) => [...content.querySelectorAll('p')]
const textsOf = (view: EditorView) => paragraphsOf(view).map(p => p.textContent)
/**
 * Offset and size of each top block: "0+4" is a block at 0 that takes 4 positions, as a paragraph
 * with "ab" does, so that the next one starts at 4.
 */
const blockOffsets = ({ content }: EditorView) =>
  [...content.children].map(
    block => `${block.getAttribute('pm-offset')}+${block.getAttribute('pm-size')}`,
  )

it('draws blocks that know their place in the document', () => {
  const { view, plugin } = draw([paragraph('ab'), paragraph('c')])
  expect(textsOf(view)).toEqual(['ab', 'c'])
  expect(blockOffsets(view)).toEqual(['0+4', '4+3'])
  const node = view.doc.child(1)
  expect(plugin.getPmElement(node)?.getNode()).toBe(node)
  expect(plugin.getDrawnDom(view.doc)).toBeUndefined()
  const text = paragraphsOf(view)[0]!.firstElementChild!
  expect(text.outerHTML).toBe(
    '<span data-orli-inline-wrapper="text" pm-offset="0" pm-size="2"><span data-orli-inline="true">ab</span></span>',
  )
})

describe('redrawing', () => {
  it('draws only the paragraph that changed, in place, and moves those after it', () => {
    const { view } = draw([paragraph('ab'), paragraph('cd'), paragraph('ef')])
    const before = paragraphsOf(view)
    const redrawn = vi.fn()
    view.addEventListener('draw', (_doc, _old, nodes) => {
      redrawn([...nodes].map(([node, pos]) => `${node.name} ${pos}`))
    })
    // The second paragraph starts at 4 and its text at 5, so this replaces the "c". A changed text
    // never fits its old element and is drawn anew, while the paragraph around it is reused. It
    // grows from 4 to 6 positions, which moves the third from 8 to 10.
    replaceText(view, 5, 6, 'xyz')
    view.flush()
    expect(textsOf(view)).toEqual(['ab', 'xyzd', 'ef'])
    expect(paragraphsOf(view)).toEqual(before)
    expect(redrawn.mock.calls).toEqual([[['text 5']]])
    expect(blockOffsets(view)).toEqual(['0+4', '4+6', '10+4'])
  })

  // The first list has the new order as indexes into "abcde", where 4 is a paragraph that wasn't
  // there before. The second has those that must keep their elements. When 3 moves up, the scan
  // skips 1 and 2 to reach it and gives up their elements. It only searches forwards, so both are
  // drawn anew when their turn comes.
  it.each([
    ['a new one at the start', [4, 0, 1, 2, 3], [0, 1, 2, 3]],
    ['one that is gone', [0, 2, 3], [0, 2, 3]],
    ['one that moved up', [0, 3, 1, 2], [0, 3]],
    ['everything at the end gone', [0], [0]],
  ])('keeps the elements of all others: %s', (_, order, kept) => {
    const blocks = ['a', 'b', 'c', 'd', 'e'].map(text => paragraph(text))
    const { view } = draw(blocks.slice(0, 4))
    const before = paragraphsOf(view)
    const children = [...view.doc.getContent(), testDocument(blocks[4]!).child(0)]
    // The old nodes go into the new document as the same objects, which is how the scan finds them
    // again. Equal copies wouldn't be found by it.
    const doc = view.doc.duplicate(order.map(index => children[index]!))
    view.setState(doc)
    view.flush()
    expect(textsOf(view)).toEqual(order.map(index => 'abcde'[index]))
    const stayed = paragraphsOf(view).flatMap((p, i) => (before.includes(p) ? [order[i]] : []))
    // More elements may stay than the listed ones, but none of these may be missing.
    expect(stayed).toEqual(expect.arrayContaining(kept))
    expect(blockOffsets(view)).toEqual(order.map((_block, i) => `${i * 3}+3`))
  })

  it('catches up on a change that a flush failed to draw', () => {
    const { view } = draw([paragraph('a'), paragraph('b'), paragraph('c')])
    const [first, , last] = view.doc.getContent()
    view.setState(view.doc.duplicate([first!, last!]))
    const fail = () => {
      throw new Error('no paper')
    }
    view.addEventListener('flushing', fail, { once: true })
    expect(() => view.flush()).toThrow('no paper')
    // The document doesn't change again. This flush has to get from the three paragraphs on the
    // page to the two of the state, although the flush that was meant to do it threw.
    view.ensureOperation()
    view.flush()
    expect(textsOf(view)).toEqual(['a', 'c'])
  })

  it('tells of each change down to the block around it', () => {
    const { view, plugin } = draw([{ type: 'quote', content: [paragraph('ab'), paragraph()] }])
    const changes: string[] = []
    plugin.addEventListener(
      'change',
      (node: Node, _element: Element, changed: readonly Element[]) => {
        // In the first drawing the third argument is a position, so only redraws are noted, each
        // with the number of segments that changed.
        if (Array.isArray(changed)) changes.push(`${node.name} ${changed.length}`)
      },
      { checker: () => true },
    )
    replaceText(view, 2, 2, 'x')
    view.flush()
    // The innermost comes first, because a scan reports its node only after it has been through
    // the children. The empty paragraph beside the changed one isn't reported.
    expect(changes).toEqual(['paragraph 1', 'quote 1', 'doc 1'])
  })
})

it('has an empty paragraph stand as high as a line', () => {
  const { view } = draw([paragraph()])
  const breaks = () => view.content.querySelectorAll('span[linebreak] > br').length
  expect(breaks()).toBe(1)
  replaceText(view, 1, 1, 'a')
  view.flush()
  expect(breaks()).toBe(0)
  replaceText(view, 1, 2, '')
  view.flush()
  expect(breaks()).toBe(1)

  // A paragraph type that says it is a default paragraph gets no break, even when empty. The check
  // for "<p" makes sure that a paragraph was drawn at all, as otherwise the missing break would
  // prove nothing.
  const schema = testSchema.copy({
    nodes: {
      paragraph: {
        type: Paragraph =>
          class extends Paragraph {
            get isDefaultParagraph(): boolean {
              return true
            }
          },
      },
    },
  })
  const filler = openView({ schema, plugins: [new PluginSpec(DrawPlugin)] })
  filler.flush()
  expect(filler.content.innerHTML).toContain('<p')
  expect(filler.content.querySelector('[linebreak]')).toBeNull()
})

it('draws a long document slice by slice', () => {
  // Ten paragraphs of 10 positions each.
  const content = Array.from({ length: 10 }, () => paragraph('12345678'))
  const { view } = draw([paragraph()], { progressiveStopThreshold: { preset: 'size', value: 40 } })
  view.setState(testDocument({ type: 'quote', content }))
  view.markAllDirty()
  view.ensureOperation().progressiveFlush = true
  const counts: number[] = []
  view.addEventListener('drawProgressive', () => counts.push(paragraphsOf(view).length))
  const flushed = vi.fn()
  view.addEventListener('flush', flushed)
  while (flushed.mock.calls.length === 0) view.flushProgressive()
  // A slice ends at 40 positions, which is four paragraphs, and the last one has the two that
  // remain.
  expect(counts).toEqual([4, 8, 10])
  expect(textsOf(view)).toHaveLength(10)
})

it('draws no slice longer than its time, which is 50 ms for the first one', () => {
  // 20 paragraphs that take 7 ms each, on a page that shows a frame every 16 ms.
  let now = 0
  // Time stands still except where the test moves it on, so a slice lasts exactly as long as its
  // paragraphs take.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  const { view, plugin } = draw([paragraph()])
  const work = () => {
    now += 7
  }
  plugin.addEventListener('afterChildRender', work, { checker: 'Paragraph' })
  const content = Array.from({ length: 20 }, () => paragraph('text'))
  view.setState(testDocument({ type: 'quote', content }))
  view.markAllDirty()
  view.ensureOperation().progressiveFlush = true
  const slices: number[] = []
  // An operation waits before the first slice, and a generator is kept between slices, so either
  // means that there is more to draw.
  while (view.operation || view.flushing.flushGenerator) {
    const start = now
    view.flushProgressive()
    slices.push(now - start)
    now += 16
  }
  clock.mockRestore()
  // These are 7, 12 and 1 paragraphs, 20 together. An eighth in the first slice would have made it
  // 56 ms, beyond its 50.
  expect(slices).toEqual([49, 84, 7])
  expect(textsOf(view)).toHaveLength(20)
})

describe('hooks', () => {
  it('run for the types they ask for, in the order of the drawing', () => {
    const log: string[] = []
    const note = (hook: string) => () => {
      log.push(hook)
      // For `render`, returning nothing keeps the node's own element.
      return undefined
    }
    const checker = 'Paragraph'
    draw([{ type: 'quote', content: [paragraph('a')] }], {
      hooks: {
        event: [{ checker, handler: note('event') }],
        change: [{ checker, handler: note('change') }],
        afterChildRender: [{ checker, handler: note('afterChildRender') }],
        afterRender: [{ checker, handler: note('afterRender') }],
        render: [{ checker, handler: note('render') }],
        redraw: [{ checker, handler: note('redraw') }],
      },
    })
    expect(log).toEqual(['render', 'afterRender', 'change', 'afterChildRender', 'redraw', 'event'])
  })

  it('may give another element, or another place for the children', () => {
    const { view } = draw([paragraph('a')], {
      hooks: {
        render: [
          {
            checker: 'Text',
            handler: element => {
              const link = document.createElement('a')
              link.append(element)
              return link
            },
          },
        ],
        childContainer: [
          {
            checker: 'Paragraph',
            handler: (_node, _element, container) =>
              container.appendChild(document.createElement('b')),
          },
        ],
      },
    })
    expect(view.content.querySelector('p > b > span > a')?.textContent).toBe('a')
  })

  it('get the element of a mark before the mark', () => {
    const marks = [{ _: 'strong' }]
    const { plugin } = draw([paragraph()])
    const handler = vi.fn()
    plugin.addEventListener('markRender', handler, { checker: 'strong' })
    const drawn = plugin.renderText('a', plugin.pm.schema.marksFromJSON(marks))
    expect(handler.mock.calls[0]![0]).toBe(drawn.firstElementChild)
    expect(handler.mock.calls[0]![1].name).toBe('strong')
    // A text drawn by itself has no place in a document, and so no size until `applyOffsetSize`
    // gives it one.
    expect(drawn.hasAttribute('pm-size')).toBe(false)
  })

  it('that nobody knows are reported', () => {
    const report = vi.spyOn(logger, 'error').mockImplementation(() => {})
    const { plugin } = draw([paragraph()])
    // Every plain object inherits a `toString`, so looking the name up in a table without care
    // would find something.
    plugin.addEventListener('toString', () => {}, { checker: 'Text' })
    plugin.addEventListener('render', () => {})
    expect(report.mock.calls.flat()).toEqual([
      'Given draw hook type is invalid: toString',
      'Given draw hook checker is invalid: undefined',
    ])
    report.mockRestore()
  })
})

it('leads from nodes to their elements and back', () => {
  const { view } = draw([paragraph('ab')])
  const block = view.doc.child(0)
  expect(block.dom_node?.dom).toBe(block.dom)
  expect(block.dom!.$node.getNode()).toBe(block)
})

it('cuts a text element in two', () => {
  const { plugin } = draw([paragraph()])
  const element = plugin.renderText('abcdef')
  plugin.applyOffsetSize(element, 4, 6)
  // A cut at either end would leave an empty piece, so nothing is cut and the element stays whole
  // for the next call.
  expect([0, 6].map(offset => plugin.splitTextDOM(element, offset))).toEqual([undefined, undefined])
  // The cut counts from the start of the text, not of its parent: 2 characters stay at offset 4,
  // and the other 4 start at 4 + 2 = 6.
  const rest = plugin.splitTextDOM(element, 2)!
  const [first, second] = [new PmElement(element), new PmElement(rest)]
  expect([element.textContent, first.getOffset(), first.getSize()]).toEqual(['ab', 4, 2])
  expect([rest.textContent, second.getOffset(), second.getSize()]).toEqual(['cdef', 6, 4])
  expect(first.getNextSegment()).toBe(rest)
})

it('shows marked ranges in the text, and goes on drawing it right', () => {
  const { view } = draw([paragraph('abcdef')])
  const elementBefore = document.createElement('i')
  const range = view.markRange(3, 5, { className: 'found', elementBefore })
  view.flush()
  const pieces = () =>
    [...paragraphsOf(view)[0]!.children].map(piece => `${piece.className}:${piece.textContent}`)
  // The text starts at 1, so 3 to 5 is "cd". The piece with neither class nor text is the element
  // before the range.
  expect(pieces()).toEqual([':ab', ':', 'found:cd', ':ef'])
  replaceText(view, 7, 7, 'g')
  view.flush()
  expect(pieces()).toEqual([':ab', ':', 'found:cd', ':efg'])
  view.removeRange(range)
  view.flush()
  expect(textsOf(view)).toEqual(['abcdefg'])
})

it('shows what belongs behind a marked range there, also at the end of a paragraph', () => {
  const { view } = draw([paragraph('abcdef'), paragraph('other')])
  const markWith = (from: number, to: number, tag: string) =>
    view.markRange(from, to, { elementAfter: document.createElement(tag) })
  // The ranges overlap: "bc" and "cdef". Their starts don't cut the text, as nothing is shown
  // there. The first ends at 4, behind "abc", and the second at 7, where the paragraph's text
  // ends.
  const ranges = [markWith(2, 4, 'i'), markWith(3, 7, 'b')]
  view.flush()
  const pieces = () => [
    ...paragraphsOf(view)[0]!.querySelectorAll('i, b, [data-orli-inline-wrapper="text"]'),
  ]
  const shown = () => pieces().map(piece => piece.textContent || piece.localName)
  expect(shown()).toEqual(['abc', 'i', 'def', 'b'])
  for (const range of ranges) view.removeRange(range)
  view.flush()
  expect(shown()).toEqual(['abcdef'])
})

// Position 1 is the very start of the text, where no piece comes before the element, and 3 lies
// within it.
it.each([1, 3])('takes an empty range’s element away with it, at %d', at => {
  const { view } = draw([paragraph('abcdef'), paragraph('other')])
  const count = () => view.content.querySelectorAll('i').length
  const markEmpty = () => view.markRange(at, at, { elementBefore: document.createElement('i') })
  const range = markEmpty()
  view.flush()
  expect(count()).toBe(1)
  view.removeRange(range)
  view.flush()
  expect(count()).toBe(0)

  // Any change drops it, as it covers nothing.
  markEmpty()
  view.flush()
  // The first paragraph takes 8 positions, so 9 is the start of "other". The change is in a
  // different paragraph from the range, and its element goes all the same.
  replaceText(view, 9, 9, 'x')
  view.flush()
  expect([count(), ...textsOf(view)]).toEqual([0, 'abcdef', 'xother'])
})
