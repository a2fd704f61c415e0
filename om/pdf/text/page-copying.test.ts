/*
 * Opens generated PDFs in a browser, selects by keyboard or by range, and mostly reads the copy
 * back by pasting it into a textarea. Only pages near the view have a layer of text, so the tests
 * scroll, or hold the text back, to cover pages without one. Each test opens a document of its own
 * and selects before it copies.
 */
import { afterAll, expect, it, onTestFinished, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Deferred } from '#common/waiting/deferred.ts'
import { OMPdfContent } from '../pages/om-pdf-content.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, find, findAll, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

const texts = Array.from({ length: 12 }, (_, index) => `page ${index + 1}\nend ${index + 1}`)
const open = async (copyable = true) => {
  const pages = texts.map(text => ({ lines: text.split('\n') }))
  const content = await openPdf(await makePdf({ pages }), { copyable })
  // The library adds it behind the last line.
  await appears('.textLayer .endOfContent')
  return content
}

/** What another page gets. */
async function paste(): Promise<string> {
  const target = document.createElement('textarea')
  document.body.append(target)
  target.focus()
  await userEvent.keyboard('{Control>}v{/Control}')
  target.remove()
  return target.value
}

async function copy(): Promise<void> {
  await userEvent.keyboard('{Control>}c{/Control}')
}

it('copies all pages, though few have their text in the view, which shows them as selected', async () => {
  const content = await open()
  find('[tabindex]').focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  expect(getSelection()!.containsNode(find('.textLayer'), true)).toBe(true)
  await copy()
  // Polled, as texts that still have to be read may reach the clipboard after the key press is
  // over.
  await expect.poll(paste).toBe(texts.join('\n'))

  // Pasting took the focus to a textarea that is gone by now, so the pages are selected anew
  // before the scroll.
  find('[tabindex]').focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  // Counts from 0: 11 is the twelfth page.
  content.scrollToPage(11)
  const last = findAll('.orli-om-pdf-page').at(-1)!
  await expect.poll(() => last.querySelector('.textLayer br')).not.toBeNull()
  await expect.poll(() => getSelection()!.containsNode(last, true)).toBe(true)
})

it('copies the pages between two of which a part is selected', async () => {
  const content = await open()
  const line = (text: string) =>
    findAll('.textLayer span').find(({ textContent }) => textContent === text)!.firstChild!
  const start = line('end 1')
  getSelection()!.collapse(start, 0)
  content.scrollToPage(11)
  await expect.poll(() => findAll('.textLayer span').map(el => el.textContent)).toContain('page 12')
  // Offset 4 ends the range behind "page" in "page 12", and the start leaves out "page 1". The ten
  // pages between are copied whole.
  getSelection()!.setBaseAndExtent(start, 0, line('page 12'), 4)
  await copy()
  await expect.poll(paste).toBe(['end 1', ...texts.slice(1, -1), 'page'].join('\n'))
})

it('leaves the clipboard alone where copying is forbidden', async () => {
  await open(false)
  find('[tabindex]').focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  const copied: string[] = []
  const note = (event: ClipboardEvent) => copied.push(event.clipboardData!.getData('text/plain'))
  addEventListener('copy', note)
  onTestFinished(() => removeEventListener('copy', note))
  await copy()
  // Empty both when no event arrives and when one arrives without text.
  expect(copied.join('')).toBe('')
})

// A single page is a case of its own: it is left to its layer once that is there, unless it was
// selected as a whole before.
it.each([1, 12])('selects and copies all of %i pages before their text comes', async count => {
  const textMayCome = new Deferred<void>()
  const { getServices } = OMPdfContent.prototype
  const services = vi.spyOn(OMPdfContent.prototype, 'getServices')
  onTestFinished(() => services.mockRestore())
  // Not an arrow function, since `getServices` needs the instance as its `this`.
  services.mockImplementation(async function (this: OMPdfContent) {
    await textMayCome.promise
    return getServices.call(this)
  })
  const copied = texts.slice(0, count)
  // `open` can't be used here: it waits for the end of a text layer, which doesn't come before
  // `textMayCome` resolves.
  await openPdf(await makePdf({ pages: copied.map(text => ({ lines: text.split('\n') })) }))
  find('[tabindex]').focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  await copy()
  expect(find('.textLayer')).toBeNull()
  textMayCome.resolve()
  await expect.poll(() => getSelection()!.toString()).toContain(copied[0])
  await expect.poll(paste).toBe(copied.join('\n'))
})
