/*
 * Checks that a paragraph lying on two pages is redrawn as a whole while its neighbours keep their
 * elements. One small plugin cuts paragraphs into lines once their children are drawn; the other
 * puts the body's children onto a page and notes which pages are reported as changed. The test
 * draws, moves the end of a paragraph to a second page by hand, edits that paragraph and draws
 * again, then compares lines, pages, elements and offsets.
 */
import { expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { paragraph, testSchema } from '#office/model/testing/test-schema.ts'
import { DocumentDrawPlugin } from '../../plugins/draw.ts'
import { openView, replaceText } from '../../testing/test-view.ts'
import { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import { PluginSpec } from '../plugin-host/plugin-spec.ts'
import type { PluginName } from '../plugin-host/view-plugins.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import type { EditorView } from '../view/editor-view.ts'

/** Breaks each paragraph into lines of four characters, in the way of a real line breaker. */
class FourLetterLines extends EditorPlugin {
  static override readonly pluginName = 'lines'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly #draw = this.pm.getPlugin('draw')!

  override bindEvents(): void {
    const options = { checker: 'Paragraph', priority: 10 }
    this.bindEvent(this.#draw, 'afterChildRender', this.breakLines, this, options)
  }

  breakLines(_node: Node, element: Element): void {
    const texts = new PmElement(element).childContainer()!
    const lines = texts.parentElement!
    // The parent of the texts becomes the child container before their old one is removed, so that
    // later lookups through the paragraph find the lines.
    this.#draw.onChildContainer(lines, element)
    texts.remove()
    // The rest goes back behind its text, and the text then moves into a line, so the first child
    // is a new one each time and the loop ends when none is left. "two goes on" gives "two ",
    // "goes" and " on".
    for (let text = texts.firstElementChild; text; text = texts.firstElementChild) {
      const rest = this.#draw.splitTextDOM(text, 4)
      if (rest) text.after(rest)
      const line = document.createElement('div')
      line.className = 'orli-o-doc-pm-line'
      line.setAttribute('pm-container', 'true')
      line.append(text)
      lines.append(line)
    }
  }
}

/** Has the body drawn onto its last page. */
class Pages extends EditorPlugin {
  static override readonly pluginName = 'pages'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly pages: PmElement[] = []
  readonly changedPages: number[] = []

  override bindEvents(): void {
    const draw = this.pm.getPlugin('draw')!
    const options = { checker: 'EditArea' }
    this.bindEvent(draw, 'afterRender', this.addPage, this, options)
    // Relies on `addPage` having run for the area before its children get their container: without
    // a page there is no last one to give.
    this.bindEvent(draw, 'childContainer', () => this.pages.at(-1)!.dom, null, options)
    this.bindEvent(draw, 'change', this.noteChange, this, options)
  }

  addPage(_area: Node, element: Element): void {
    const page = document.createElement('section')
    page.className = 'orli-o-doc-pm-page'
    page.setAttribute('pm-container', 'true')
    new PmElement(element).childContainer()!.append(page)
    // Links the page to the one before it as its next segment; the first page has none before it.
    this.pages.at(-1)?.insertNextSegment(page)
    this.pages.push(new PmElement(page))
  }

  noteChange(_area: Node, _element: Element, changed: number | readonly Element[]): void {
    // A number here is a position, not a list of changed elements, so it names no page. In a list,
    // an element that is no page would be noted as -1.
    if (typeof changed === 'number') return
    this.changedPages.push(...changed.map(page => this.pages.findIndex(({ dom }) => dom === page)))
  }

  /** Ends a page in the middle of the paragraph: its last line and all that follows go to the next page. */
  turnPage(area: Node, node: Node): void {
    this.addPage(area, area.dom!)
    const paragraph = new PmElement(node.dom!)
    const next = this.pages.at(-1)!.dom
    const rest = paragraph.dom.cloneNode(false) as Element
    const following: Element[] = []
    // The blocks behind are gathered before any of them moves, since a moved block would no longer
    // lead to its old siblings.
    for (let at = paragraph.nextSibling(); at; at = new PmElement(at).nextSibling()) {
      following.push(at)
    }
    next.append(rest, ...following)
    const continued = new PmElement(rest)
    continued.setClonedInfo(paragraph.dom)
    paragraph.insertNextSegment(rest)
    continued.setChildContainer(rest)
    rest.append(paragraph.lastChild()!)
  }
}

const schema = testSchema.copy({
  nodes: {
    quote: {
      // Has the quote count as an edit area, so that it can play the body on which `Pages`
      // listens.
      type: Quote =>
        class extends Quote {
          get isEditArea(): boolean {
            return true
          }
        },
    },
  },
})

/** The texts of the lines on each page. */
declare module '../plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly pages: Pages
  }
}

const linesOf = ({ content }: EditorView) =>
  [...content.querySelectorAll('section')].map(page =>
    [...page.querySelectorAll('.orli-o-doc-pm-line')].map(line => line.textContent).join('|'),
  )

it('redraws a paragraph that lies on two pages, and leaves all others alone', () => {
  const texts = ['one', 'two goes on', 'three', 'four']
  const area = { type: 'quote', content: texts.map(text => paragraph(text)) }
  const doc = schema.nodeFromJSON({ type: 'doc', content: [area] }) as RootNode
  const plugins = [DocumentDrawPlugin, FourLetterLines, Pages].map(spec => new PluginSpec(spec))
  const view = openView({ doc, plugins })
  const pages = view.getPlugin('pages')!
  view.flush()
  expect(linesOf(view)).toEqual(['one|two |goes| on|thre|e|four'])
  const blocks = view.doc.child(0).getContent()
  const before = blocks.map(block => block.dom)
  // Only elements move here, the document stays as it is, so `before` still holds the elements to
  // compare with.
  pages.turnPage(view.doc.child(0), blocks[1]!)
  expect(linesOf(view)).toEqual(['one|two |goes', ' on|thre|e|four'])

  // "two" stands at 7 to 10. It has become two positions shorter.
  replaceText(view, 7, 10, '2')
  view.flush()
  expect(linesOf(view)).toEqual(['one|2 go|es o|n', 'thre|e|four'])
  // The paragraph had a part on both pages, so both are reported, though the second one only loses
  // the line " on".
  expect(pages.changedPages).toEqual([0, 1])
  const after = view.doc
    .child(0)
    .getContent()
    .map(block => block.dom!)
  expect(after.map((element, i) => element === before[i])).toEqual([true, false, true, true])
  // Each paragraph takes its text and two more positions: 0 + 3 + 2 = 5, then 5 + 9 + 2 = 16, then
  // 16 + 5 + 2 = 23. The last two have moved by two without being drawn anew.
  expect(after.map(element => new PmElement(element).getOffset())).toEqual([0, 5, 16, 23])
})
