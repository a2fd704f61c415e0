/*
 * Copies objects that stand within text and checks what arrives elsewhere. The words of shapes are
 * read from the data of a sent clipboard event. Pictures and charts go the whole way instead, with
 * real keys and a paste into an editable element, as they have to be made ready before they can be
 * copied.
 */
import { expect, it, onTestFinished } from 'vitest'
import { userEvent } from 'vitest/browser'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { openText } from '../testing/open-text.ts'

/**
 * The image has 4 × 2 pixels, but the document shows it at 40 × 20: the size found after pasting
 * can't come from the file.
 */
const colored = (color: string) => {
  const canvas = document.createElement('canvas')
  canvas.width = 4
  canvas.height = 2
  const context = canvas.getContext('2d')!
  context.fillStyle = color
  context.fillRect(0, 0, 4, 2)
  return canvas.toDataURL()
}
const text = (text: string): NodeJson => ({ type: 'text', text })
const picture: NodeJson = {
  type: 'picture',
  attrs: { config: { file_id: 'a', width: 40, height: 20 } },
}
const chart: NodeJson = {
  type: 'chart',
  attrs: {
    width: '200px',
    height: '100px',
    data: [
      ['', 'a'],
      ['x', 1],
    ],
  },
}

it('has the words of shapes behind what these stand in', async () => {
  const place = document.createElement('div')
  document.body.append(place)
  const paragraph = (...content: readonly NodeJson[]): NodeJson => ({ type: 'paragraph', content })
  const config = { type: 'rect', width: 90, height: 40 }
  const shape: NodeJson = {
    type: 'shape',
    attrs: { config },
    content: [{ type: 'text_box', content: [paragraph(text('in a')), paragraph(text('shape'))] }],
  }
  const view = openText({
    place,
    doc: documentJson([paragraph(text('one'), shape, text(' line')), paragraph(text('next'))]),
  })
  onTestFinished(() => place.remove())
  await view.nextTick()
  getSelection()!.selectAllChildren(place)
  const clipboardData = sendClipboardEvent()
  const page = new DOMParser().parseFromString(clipboardData.getData('text/html'), 'text/html')
  // The shape stands between "one" and " line", which join as if it weren't there. Its two
  // paragraphs follow as lines of their own, still before the next paragraph.
  const lines = ['one line', 'in a', 'shape', 'next']
  expect(Array.from(page.querySelectorAll('p'), p => p.textContent)).toEqual(lines)
  expect(clipboardData.getData('text/plain')).toBe(lines.join('\n'))
})

it('brings pictures and charts to another page, also those that nobody has seen', async () => {
  const place = document.createElement('div')
  place.style.cssText = 'height: 300px; overflow: auto; position: relative'
  const target = document.createElement('div')
  target.contentEditable = 'true'
  document.body.append(place, target)
  const url = colored('red')
  // So many empty paragraphs keep the chart far below the 300 px that the scroller shows.
  const lines = Array.from({ length: 80 }, (): NodeJson => ({ type: 'paragraph' }))
  const view = openText({
    place,
    doc: documentJson([
      { type: 'paragraph', content: [text('before'), picture, text('after')] },
      ...lines,
      { type: 'paragraph', content: [chart, text('end')] },
    ]),
    pluginConfigs: {
      image: { requestImageUrl: async () => url },
      scroll: { defaultScrollerInfo: { dom: place } },
    },
  })
  onTestFinished(() => {
    view.destroy()
    place.remove()
    target.remove()
  })
  await view.nextTick()
  getSelection()!.selectAllChildren(place)
  const isTinted = () => place.querySelector('.orli-o-doc-pm-picture.orli-o-picture-selected')
  // The tint is set on `selectionchange`, so once it is there, the plugin has heard of the
  // selection.
  await expect.poll(isTinted).not.toBeNull()
  await userEvent.keyboard('{Control>}c{/Control}')

  // It may still be waiting for what draws charts.
  const paste = async () => {
    // Each attempt starts empty, or else the images of earlier ones would add up and the list
    // could never match.
    target.replaceChildren()
    target.focus()
    await userEvent.keyboard('{Control>}v{/Control}')
    return [...target.querySelectorAll('img')].map(({ width, height }) => [width, height])
  }
  // The copy may be written some time after the keys were pressed, so pasting is repeated until
  // both sizes are there.
  await expect.poll(paste, { interval: 300 }).toEqual([
    [40, 20],
    [200, 100],
  ])
  expect(target.querySelector('img')!.src).toBe(url)
  // With the `s` flag, the dots also match line breaks between the paragraphs.
  expect(target.textContent).toMatch(/^before.*after.*end$/s)
})
