/*
 * Opens whole documents with the editable parts and checks what is drawn on the pages, from
 * opening through changes to their undoing. Drawing follows a change with a delay, so each test
 * waits for `nextTick` before it reads the content.
 */
import { expect, it } from 'vitest'
import { openText } from '#office/layout/viewer/testing/open-text.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { oldDocument, paragraph } from '#office/schema/migration/testing/old-document.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import { replaceText } from '#office/view/testing/test-view.ts'
import { editableDocumentParts } from './document-engine.ts'
import { ReplaceStep } from './steps/replace-step.ts'
import type { Step } from './steps/step.ts'

async function openDocument(doc: NodeJson) {
  const view = openText({ doc }, editableDocumentParts)
  await view.nextTick()
  return view
}

it('opens documents of older versions as they are', async () => {
  const view = await openDocument(oldDocument(9, [paragraph('old')]))
  expect(view.content.textContent).toContain('old')
})

it('shows a changed header on every page', async () => {
  const view = await openDocument(exampleDocument)
  let at = 0
  view.doc.descendants((node, pos) => {
    // Goes on after a match, so the last text that is exactly "Draft" counts. Its five characters
    // are the range replaced below.
    if (node.isText && node.textDescendants() === 'Draft') at = pos
  })
  replaceText(view, at, at + 5, 'Final')
  await view.nextTick()
  const headers = view.content.querySelectorAll('.orli-o-doc-pm-page .orli-o-doc-pm-page-header')
  // Two pages are drawn and both repeat the one header, so a single replacement has to show twice.
  expect(Array.from(headers, header => header.textContent)).toEqual(['Final', 'Final'])
})

it('has the pages of the sections that a change leaves', async () => {
  const breakPage: NodeJson = { type: 'page_break' }
  const text = (words: string): NodeJson => ({
    type: 'paragraph',
    content: [{ type: 'text', text: words }],
  })
  const shown = { header: {}, footer: {} }
  // `block` counts the children of the edit area set below: a is 0, b is 2 and c is 4, with the
  // page breaks between. Only the section of b has the small paper.
  const sections = [
    { block: 0, ...shown },
    { block: 2, paper: { width: 600, height: 400 }, ...shown },
    { block: 4, ...shown },
  ]
  const content = exampleDocument.content!.map(part => {
    if (part.type === 'page_decorate') return { ...part, attrs: { sections } }
    if (part.type !== 'edit_area') return part
    return { ...part, content: [text('a'), breakPage, text('b'), breakPage, text('c')] }
  })
  const view = await openDocument({ ...exampleDocument, content })
  const describePages = () =>
    [...view.content.querySelectorAll('.orli-o-doc-pm-page')].map(page => {
      const isSmall = (page.firstElementChild as HTMLElement).offsetWidth === 600
      return page.textContent.replace(/[^abc]/g, '') + (isSmall ? ' on small paper' : '')
    })
  const apply = async (...steps: Step[]) => {
    const { tr } = view
    for (const step of steps) tr.step(step)
    // Each step is inverted against the document it was applied to, `tr.docs[at]`. The list is
    // reversed at the end, as the last step must be undone first.
    const inverses = steps.map((_, at) => tr.steps[at]!.invert(tr.docs[at]!, tr.commentStore)!)
    view.apply(tr)
    await view.nextTick()
    return inverses.reverse()
  }
  const before = describePages()
  expect(before).toEqual(['a', 'b on small paper', 'c'])

  // The 1 enters the edit area. The 4 passes the paragraph of a (start, one letter, end) and the
  // page break after it. The next 4 positions are b and its break in the same way.
  const second = view.doc.queryOffset('EditArea') + 1 + 4
  const inverses = await apply(new ReplaceStep(second, second + 4))
  expect(describePages()).toEqual(['a', 'c'])
  // The paper of b must come back too, not just its text, as `before` names it.
  await apply(...inverses)
  expect(describePages()).toEqual(before)
})
