/*
 * Checks parsed content by the strings that nodes print, such as `doc(paragraph("a"))`, with a
 * small schema that has its own rules for quotes, images and strong text. The first import is
 * there for its effect: it gives schemas `getDomParser`. The cases go from plain parsing through
 * options, editing aids and custom parsers to slices for a position and the way back from
 * clipboard output. Each builds its own DOM, since parsing may change what it is given.
 */
import '#office/editing/parsing/schema-parser.ts'
import { describe, expect, it } from 'vitest'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import { paragraph, testSchema } from '#office/model/testing/test-schema.ts'
import type { ParseOptions } from './parse-options.ts'

/**
 * The test schema with ways to read it from DOM. Quotes keep to themselves what is put into them.
 */
const schema = testSchema.copy({
  groups: { basic_block: ['paragraph'] },
  nodes: {
    quote: {
      type: Base =>
        class extends Base {
          override get unbreakable() {
            return true
          }
          override get matchDOMTag(): Record<string, NodeMatcher> {
            return { blockquote: null }
          }
        },
    },
    image: {
      type: Base =>
        class extends Base {
          override get matchDOMTag(): Record<string, NodeMatcher> {
            return {
              // False means that the rule doesn't match. An `img` without `src` then stands for no
              // node and is left out, as a case below expects.
              img: dom => (dom.hasAttribute('src') ? { src: dom.getAttribute('src') } : false),
            }
          }
        },
    },
  },
  marks: {
    strong: Base =>
      class extends Base {
        override get matchDOMTag(): Record<string, MarkMatcher<[Element, object]>> {
          return { b: null }
        }
        override get matchDOMStyle(): Record<string, MarkMatcher<[string, Element, object]>> {
          // Gives null, a match without a value, for "bold" and false for other weights.
          return { 'font-weight': css => css === 'bold' && null }
        }
      },
  },
})

function element(html: string): Element {
  // Only the children of `body` are parsed, not `body` itself. HTML parsing moves a `style` at the
  // very start into the head, where it would be missing from this result.
  return new DOMParser().parseFromString(html, 'text/html').body
}

describe('parsing DOM', () => {
  const parse = (html: string, options?: ParseOptions) =>
    String(schema.getDomParser().parse(element(html), null, options).node)

  // In the first case the texts come as "a", " b " and " c". The last loses its blank because the
  // content before it already ends in one.
  it.each([
    [
      'collapses blanks across texts',
      '<p>a<b> b </b> c</p>',
      'doc(paragraph("a", strong(" b "), "c"))',
    ],
    ['drops a blank at the end', '<p><img src="x"> </p>', 'doc(paragraph(image))'],
    ['ignores blanks between blocks', '<p>a</p>\n <p>b</p>', 'doc(paragraph("a"), paragraph("b"))'],
    ['puts loose text into a paragraph', 'a<div>b</div>', 'doc(paragraph("a"), paragraph("b"))'],
    ['reads styles', '<p><i style="font-weight: bold">a</i></p>', 'doc(paragraph(strong("a")))'],
    ['leaves out what does not say what it is', '<p>a<img>b</p>', 'doc(paragraph("ab"))'],
    [
      'skips what is marked to be ignored',
      '<p>a<i pm-ignore="self">b</i><i pm-ignore="trailing-break">c</i></p>',
      'doc(paragraph("ab"))',
    ],
    [
      'never reads scripts and styles',
      '<p>a</p><style>p {}</style><script>b</script>',
      'doc(paragraph("a"))',
    ],
    ['completes a document without content', '', 'doc(paragraph)'],
    [
      'surrounds special blocks with room for text',
      '<blockquote><p>a</p></blockquote><p>b</p>',
      'doc(paragraph, quote(paragraph("a")), paragraph("b"))',
    ],
  ])('%s', (_, html, expected) => {
    expect(parse(html)).toBe(expected)
  })

  it('keeps blanks, and breaks blocks at line breaks, when asked', () => {
    // The tab gives four spaces and the blank after it a fifth.
    expect(parse('<p>a\t b</p>', { preserveWhitespace: true })).toBe('doc(paragraph("a     b"))')
    expect(parse('<h1>a<br>b</h1>', { breakTextblockWithBr: true })).toBe(
      'doc(paragraph("a"), paragraph("b"))',
    )
  })

  it('passes over the line break that an edited block ends in', () => {
    const options = { breakTextblockWithBr: true, editableContent: true }
    // The first `br` splits the paragraph. The last one has no sibling after it and is passed
    // over, or a third, empty paragraph would follow.
    expect(parse('<p>a<br>b<br></p>', options)).toBe('doc(paragraph("a"), paragraph("b"))')
    // With `orlibr` on its parent the break counts as content, so it does open an empty paragraph.
    const ownBreak = '<p>a<span orlibr="true"><br></span></p>'
    expect(parse(ownBreak, options)).toBe('doc(paragraph("a"), paragraph)')
  })

  it('lets custom parsers watch and report', () => {
    const seen: string[] = []
    const watcher = {
      add: (dom: Element) => void seen.push(dom.localName),
      remove: (dom: Element) => void seen.push(`/${dom.localName}`),
      finishCustom: () => seen.length,
    }
    const { custom } = schema
      .getDomParser()
      .parse(element('<p><b>a</b></p>'), null, { parsers: { watcher } })
    // Neither the body nor the text is reported, only the elements inside.
    expect(seen).toEqual(['p', 'b', '/b', '/p'])
    expect(custom).toEqual({ watcher: 4 })
  })

  it('opens both ends for a position inside a paragraph', () => {
    const quote: NodeJson = { type: 'quote', content: [paragraph('xy')] }
    const doc = schema.nodeFromJSON({ type: 'doc', content: [quote] })
    // Position 3 lies between "x" and "y": 0 is before the quote, 1 before the paragraph and 2
    // before "x".
    const { slice } = schema
      .getDomParser()
      .parseContext(element('<p>abc</p><p>def</p>'), doc.resolve(3))
    // One level is open at each end, so "abc" joins "x" and "def" joins "y", both in the same
    // quote.
    expect(String(slice)).toBe('<paragraph("abc"), paragraph("def")>(1,1)')
    expect(String(doc.replace(3, 3, slice))).toBe(
      'doc(quote(paragraph("xabc"), paragraph("defy")))',
    )
  })

  it('reads back what it wrote for the clipboard', () => {
    const doc = schema.nodeFromJSON({
      type: 'doc',
      content: [
        paragraph('a', { align: 'center' }),
        { type: 'quote', content: [paragraph('b')] },
        paragraph('c'),
      ],
    })
    const box = document.createElement('div')
    box.append(doc.content.render({ target: 'clipboard' }))
    // Looked at before the parser runs, as that may change the DOM.
    expect(box.querySelector('p')?.getAttribute('data-orli-attrs')).toBe('{"align":"center"}')
    expect(schema.getDomParser().parse(box).node.child(0).attrs).toEqual({ align: 'center' })
  })
})
