/*
 * Tests drawing from the spec of a single element up to whole documents, drawn at once, in slices
 * or for the clipboard. Results are compared as HTML strings, texts, counts, or logs of the hooks
 * in the order of their calls. The tests of slices drive the generator by hand: they call `next`
 * and then look into the box, so they see what is shown at each pause. Where a type has to draw
 * something else, the test copies the schema and overrides the type in the copy.
 */
import { describe, expect, it, vi } from 'vitest'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import { largeDocument } from '../testing/large-document.ts'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'
import { renderDomSpec } from './render-dom-spec.ts'
import type { RenderPassOptions } from './render-pass-options.ts'
import type { RenderSpec } from './render-spec.ts'

/**
 * The renderer keeps nothing but its schema, and each drawing makes a pass of its own, so the
 * tests can share it.
 */
const renderer = testSchema.getDomRenderer()

/**
 * Appending moves the children out of `content` and leaves it empty, so a fragment can be read
 * this way only once.
 */
function html(content: DocumentFragment): string {
  const box = document.createElement('div')
  box.append(content)
  return box.innerHTML
}

describe('a render spec', () => {
  const render = (spec: RenderSpec) => html(fragmentOf(renderDomSpec(spec)))
  const fragmentOf = (node: globalThis.Node) => {
    const fragment = document.createDocumentFragment()
    fragment.append(node)
    return fragment
  }

  // Null is passed over both as attributes and as a child. Classes may nest: `x` and `['a', null,
  // ['b']]` flatten to `x a b`, and `classList` adds `c` after them.
  it.each([
    [['p', null, 'a', null, ['b', 'c']], '<p>a<b>c</b></p>'],
    [['p', { class: ['x', ['a', null, ['b']]], classList: 'c' }], '<p class="x a b c"></p>'],
    [
      ['p', { id: 7, title: null, inline_style: { 'font-size': '3px' } }],
      '<p style="font-size: 3px;" id="7"></p>',
    ],
    [
      ['p', { style: 'color: red', inline_style: { margin: '0px' } }],
      '<p style="color: red; margin: 0px;"></p>',
    ],
  ] as [RenderSpec, string][])('%j', (spec, expected) => {
    expect(render(spec)).toBe(expected)
  })

  it('keeps what would run as script out of the page', () => {
    const attrs = { onclick: 'x()', 'a b': 1, srcdoc: '<p>', title: 'a" onclick="x()' }
    expect(render(['p', attrs])).toBe('<p title="a&quot; onclick=&quot;x()"></p>')
    // URL parsing ignores the leading space and the line break, so the scheme has to be judged
    // without them, and the attribute name regardless of case.
    expect(render(['a', { HREF: ' java\nscript:x()' }])).toBe('<a></a>')
    expect(render(['a', { href: 'https://a.example/' }])).toBe('<a href="https://a.example/"></a>')
    expect(render(['img', { src: 'data:image/png;base64,AA' }])).toBe(
      '<img src="data:image/png;base64,AA">',
    )
    expect(render(['a', { href: 'tel:+49123' }])).toBe('<a href="tel:+49123"></a>')
    // The scheme alone doesn't decide: `data:` stays for a PNG in an image and goes for HTML in a
    // frame.
    expect(render(['iframe', { src: 'data:text/html,x' }])).toBe('<iframe></iframe>')
  })

  // The escape hides the function name from a search of the raw text, and the third row passes the
  // address through a custom property. In the first row the colour shares its declaration with the
  // image, so dropping the whole declaration would fail.
  it.each([
    ['background: u\\72l(https://a.example/x.png) red', 'red'],
    ['color: red; background-image: image-set("https://a.example/x.png" 1x)', 'red'],
    ['--x: u\\72l(https://a.example/x.png); background: var(--x); color: red', 'red'],
    ['position: fixed; color: red', 'red'],
  ])('loads nothing and covers nothing by its style: %s', (style, kept) => {
    const { cssText } = (renderDomSpec(['p', { style }]) as HTMLElement).style
    expect(cssText).toContain(kept)
    expect(cssText).not.toMatch(/example.*url|url|image-set|var|fixed/)
    // Under the upper-case name the style is dropped altogether, even the colour that is kept
    // above.
    expect(render(['p', { STYLE: style }])).toBe('<p></p>')
  })

  it('makes SVG elements, in which links are those of the page', () => {
    const svg = renderDomSpec(['svg', ['a', ['path', { 'xlink:href': '#x' }]]]) as Element
    const [link, path] = svg.querySelectorAll('*')
    expect(svg.namespaceURI).toBe('http://www.w3.org/2000/svg')
    // A link made in the SVG namespace would be an `SVGAElement` and fail here.
    expect(link).toBeInstanceOf(HTMLAnchorElement)
    expect(path!.getAttributeNS('http://www.w3.org/1999/xlink', 'href')).toBe('#x')
  })

  it('has one place for content, alone in its element', () => {
    // Gives a function that draws an empty paragraph whose type returns `spec`, so that `toThrow`
    // can call it and catch the error.
    const pass = (spec: unknown) => () =>
      testSchema
        .copy({
          nodes: {
            paragraph: {
              type: Base =>
                class extends Base {
                  override toDOM() {
                    return spec as RenderSpec
                  }
                },
            },
          },
        })
        .nodeFromJSON(paragraph())
        .render()
    expect(html(pass(['td', {}, ['div', 0]])())).toBe('<td><div></div></td>')
    expect(pass(['p', 0, 'x'])).toThrow('Content hole must be the only child of its parent node.')
    expect(pass(['p', ['b', 0], ['b', 0]])).toThrow(
      'Each structure must have at most one content hole.',
    )
    expect(pass(['p', true])).toThrow('Invalid structure [true]')
    // Null is an error only for targets that display; on the clipboard it means that the node has
    // no element.
    expect(pass(null)).toThrow('Given render structure should exist.')
    // A paragraph can have content, so a spec without a place for it is refused even while the
    // paragraph is empty.
    expect(pass(['p'])).toThrow('must match the content expression in node paragraph.')
  })
})

describe('drawing', () => {
  // `strong` with the value false draws no element, so `c` gets just the two plain spans: one
  // around its characters and one from `wrapInline`.
  const styled: NodeJson = {
    type: 'paragraph',
    content: [
      { type: 'text', text: 'a', marks: [{ _: 'font_size', value: 9 }, { _: 'strong' }] },
      { type: 'text', text: 'b', marks: [{ _: 'font_size', value: 9 }] },
      { type: 'text', text: 'c', marks: [{ _: 'strong', value: false }] },
    ],
  }
  const content = (options: RenderPassOptions) =>
    html(renderer.renderFragment(testDocument(styled).child(0).content, options))

  it('puts the elements of the marks around each text, the first outermost', () => {
    expect(content({})).toBe(
      '<span><span style="font-size: 9pt;"><span style="font-weight: bold;"><span>a</span></span></span></span>' +
        '<span><span style="font-size: 9pt;"><span>b</span></span></span>' +
        '<span><span>c</span></span>',
    )
  })

  // `wrapInline` adds no marks here, so both plain spans lie within the mark elements. The 9pt
  // span opened for `a` takes in `b` too, while the bold one ends with `a`.
  it('has neighbours share them when it is not flat', () => {
    expect(content({ renderInlineFlat: false })).toBe(
      '<span style="font-size: 9pt;"><span style="font-weight: bold;"><span><span>a</span></span></span>' +
        '<span><span>b</span></span></span>' +
        '<span><span>c</span></span>',
    )
  })

  it('completes children before their parent is attached', () => {
    const log: string[] = []
    const doc = testDocument(paragraph('ab'))
    // Content begins one position after the start of its node, so with the document at -1 the
    // paragraph is at 0 and the text at 1.
    renderer.renderNode(doc, {
      pos: -1,
      onRender: (node, element, pos) => {
        log.push(`made ${node.name} ${pos}`)
        return element
      },
      onChange: (node, element) => {
        log.push(`attached ${node.name}: ${element.textContent}`)
      },
      onAfterChildRender: node => log.push(`finished ${node.name}`),
    })
    // Elements are made from the outside in and attached from the inside out. With nothing put
    // off, a node is finished right after it is attached.
    expect(log).toEqual([
      'made doc -1',
      'made paragraph 0',
      'made text 1',
      'attached text: ab',
      'finished text',
      'attached paragraph: ab',
      'finished paragraph',
      'attached doc: ab',
      'finished doc',
    ])
  })
})

describe('drawing in slices', () => {
  const quote = (...texts: string[]): NodeJson => ({
    type: 'quote',
    content: texts.map(text => paragraph(text)),
  })

  it('lets the content of some nodes come later, and tells the nodes around it', () => {
    const doc = testDocument(quote('ab', 'cd'), quote('ef'))
    const changes: string[] = []
    const box = document.createElement('div')
    const task = renderer.getNodeGenerator(doc, box, {
      pos: -1,
      filterContentProgressiveRenderable: node => node.is('quote'),
      onChange: (node, _element, pos, _offset, change) => {
        if (change)
          changes.push(`${node.name} ${pos}: ${change.node.name} ${change.pos}, ${change.offset}`)
      },
      onAfterChildRender: node => changes.push(`finished ${node.name}`),
    })
    // The loop leaves out the last `next`, which only reports the end. The first text is empty
    // because the document is attached with both quotes before their content is drawn.
    const texts = []
    while (!task.next().done) texts.push(box.textContent)
    expect(texts).toEqual(['', 'ab', 'abcd', 'abcdef'])
    // Each paragraph is reported to its quote and then to the document, with `record.pos - pos -
    // 1` as the offset: 5 - 0 - 1 = 4 in the quote, 5 + 1 - 1 = 5 in the document. A quote is
    // finished once the sizes add up to its own, 2 + 4 + 4 = 10. That comes before the document
    // hears of the last paragraph, since the inner generator calls its hooks before it passes the
    // record on.
    expect(changes.filter(change => !/text|finished para/.test(change))).toEqual([
      'quote 0: paragraph 1, 0',
      'doc -1: paragraph 1, 1',
      'quote 0: paragraph 5, 4',
      'finished quote',
      'doc -1: paragraph 5, 5',
      'quote 10: paragraph 11, 0',
      'finished quote',
      'doc -1: paragraph 11, 11',
      'finished doc',
    ])
  })

  // A pause follows the record of the document in any case, hence the leading 0. By size, three
  // paragraphs make 12, the first sum to reach 10, so the pauses come after 3 and 6. The function
  // picks the second paragraph, at 1 + 4 = 5.
  it.each([
    ['by size', { preset: 'size' as const, value: 10 }, [0, 3, 6, 6]],
    ['by a function', (record: { pos: number }) => record.pos === 5, [0, 2, 6]],
    ['after every record', null, [0, 1, 2, 3, 4, 5, 6, 6]],
  ])('pauses %s', (_, progressiveStopThreshold, counts) => {
    // Six paragraphs of 4 positions each.
    const doc = testDocument(quote('ab', 'ab', 'ab', 'ab', 'ab', 'ab'))
    const box = document.createElement('div')
    const task = renderer.getNodeGenerator(doc, box, {
      pos: -1,
      filterContentProgressiveRenderable: 'quote',
      progressiveStopThreshold,
    })
    const drawn = []
    // Counts after the last `next` as well: the 6 is repeated where a pause fell right after the
    // last paragraph and nothing was left to draw.
    for (let done = false; !done; ) {
      done = task.next().done ?? false
      drawn.push(box.querySelectorAll('p').length)
    }
    expect(drawn).toEqual(counts)
  })

  it('may pause within a long block, which shows as far as it is drawn', () => {
    const inner = quote('ab', 'cd')
    const doc = testDocument({ type: 'quote', content: [inner, paragraph('ef')] }, inner)
    const box = document.createElement('div')
    const task = renderer.getNodeGenerator(doc, box, {
      pos: -1,
      filterContentProgressiveRenderable: node => node === doc.child(0),
      // Inside a node whose content comes later, a steppable child is attached empty and filled
      // before its next sibling, hence the second `abcd`. Without this, `inner` has only 10
      // positions, too few to count as large, and would come as one record.
      filterSteppable: node => node.is('quote'),
    })
    const texts = []
    while (!task.next().done) texts.push(box.textContent)
    // The second one comes whole with the document.
    expect(texts).toEqual(['abcd', 'abcd', 'ababcd', 'abcdabcd', 'abcdefabcd'])
  })

  const thousand = Array.from({ length: 1000 }, () => 'ab')
  // Every second text is bold, so no two neighbours have the same marks. For even indexes,
  // spreading 0 adds nothing.
  const marked = thousand.map((text, at): NodeJson => {
    return { type: 'text', text, ...(at % 2 && { marks: [{ _: 'strong', value: true }] }) }
  })

  // Both have more than 100 positions, and the paragraph counts as large because its field has
  // content of its own. Mere text of that length would be drawn in one go.
  it.each<[string, NodeJson]>([
    ['block', quote(...thousand)],
    ['object in a line', { type: 'paragraph', content: [{ type: 'field', content: marked }] }],
  ])('pauses within a large %s, of which nothing shows before it is complete', (_, large) => {
    const doc = testDocument({ type: 'quote', content: [paragraph('cd'), large, paragraph('ef')] })
    const box = document.createElement('div')
    const finished: string[] = []
    const task = renderer.getNodeGenerator(doc, box, {
      pos: -1,
      filterContentProgressiveRenderable: node => node === doc.child(0),
      onAfterChildRender: node => void (node.is('quote') && finished.push(`${node.childCount}`)),
    })
    // Counts the pauses at which each text showed. A map keeps its keys in the order of their
    // first setting, so they also give the stages.
    const shown = new Map<string, number>()
    while (!task.next().done) {
      const text = box.textContent!
      shown.set(text, (shown.get(text) ?? 0) + 1)
    }
    const whole = `cd${'ab'.repeat(1000)}`
    expect([...shown.keys()]).toEqual(['', 'cd', whole, `${whole}ef`])
    // The thousand inner records pass as pauses without an element, on top of the record of `cd`
    // itself.
    expect(shown.get('cd')).toBeGreaterThan(1000)
    // Pauses have the size 0 and the large node reports its full size at the end, so the sum still
    // comes out even for the outer quote, the one with three children.
    expect(finished.at(-1)).toBe('3')
  })

  it('draws a document of thousands of nodes', () => {
    // 100 sections: 8,101 nodes.
    const doc = testDocument(...largeDocument(100).content!)
    const box = document.createElement('div')
    const task = renderer.getNodeGenerator(doc, box, {
      pos: -1,
      target: 'viewer',
      filterContentProgressiveRenderable: node => node.is('quote'),
      progressiveStopThreshold: { preset: 'time', value: 5 },
    })
    // Starts at 1 for the `next` that ends the loop without being counted.
    let slices = 1
    while (!task.next().done) slices++
    expect(slices).toBeGreaterThan(3)
    expect(box.querySelectorAll('p')).toHaveLength(2000)
    expect(box.textContent).toBe(doc.textDescendants())
  })
})

describe('for the clipboard', () => {
  it('leaves out what renders as nothing, and still counts it', () => {
    const schema = testSchema.copy({
      nodes: {
        image: {
          type: Base =>
            class extends Base {
              override toCopyDOM() {
                return null
              }
            },
        },
      },
    })
    const doc = schema.nodeFromJSON({
      type: 'doc',
      content: [{ type: 'paragraph', content: [{ type: 'image' }, { type: 'text', text: 'a' }] }],
    })
    const finished = vi.fn()
    const copied = doc.render({
      target: 'clipboard',
      onAfterChildRender: finished,
    } as RenderOptions)
    expect(html(copied)).toContain('<span><span>a</span></span></p>')
    // The image has no element but reports its full size. If it counted as 0, the sum for the
    // paragraph would never reach its `nodeSize`, and neither the paragraph nor the document would
    // be finished.
    expect(finished.mock.lastCall?.[0]).toBe(doc)
  })

  it('puts list paragraphs into lists by level, and goes on counting', () => {
    const starts: string[] = []
    const schema = listSchema((level, index) => starts.push(`${level}:${index}`))
    const item = (listLevel: number, listId = 'a') => ({
      type: 'paragraph',
      attrs: { listLevel, listId },
    })
    const doc = schema.nodeFromJSON({
      type: 'doc',
      content: [item(0), item(1), item(1), item(0), paragraph(), item(1), item(0, 'b')],
    })
    const copied = doc.content.render({ target: 'clipboard' })
    // Cuts the attributes out of the tags, so that only the nesting is compared.
    const outline = html(copied).replace(/ [^>]*/g, '')
    expect(outline).toBe(
      '<ul><p></p><ul><p></p><p></p></ul><p></p></ul><p></p><ul><ul><p></p></ul></ul><ul><p></p></ul>',
    )
    // One entry for each list element made, as level and number of items copied before. Going back
    // to level 0 reuses the open list, so it adds no entry. The plain paragraph ends the lists;
    // the next item of `a` then needs new ones for both levels, which go on at 2, as two items
    // were copied at each. List `b` has counts of its own and starts at 0.
    expect(starts).toEqual(['0:0', '1:0', '0:2', '1:2', '0:0'])
  })
})

function listSchema(onList: (level: unknown, index: unknown) => void) {
  return testSchema.copy({
    nodes: {
      paragraph: {
        type: Base =>
          class extends Base {
            /**
             * Holds for plain paragraphs too; what tells the items from them is the `listId`
             * below.
             */
            get isListBlock() {
              return true
            }
            override get attrs() {
              return { ...super.attrs, listLevel: AttrSpec.optional, listId: AttrSpec.optional }
            }
            isValidListBlock(node: Node) {
              return node.hasAttrValue('listId')
            }
            getPseudoListType() {
              return {
                toDOM(_node: Node, options: RenderOptions): RenderSpec {
                  onList(options.list_level, options.list_index)
                  return ['ul', 0]
                },
              }
            }
          },
      },
    },
  })
}
