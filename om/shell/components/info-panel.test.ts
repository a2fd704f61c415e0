/*
 * Mounts the whole view in a real page, fills the info store and reads what the panel draws. Root,
 * bus and stores are shared by the tests and set up once, so a panel left open by one test is
 * still open in the next. Each test therefore begins with its own `expandInfo`.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import { loadStringTable } from '#om/strings/lookup.ts'
import { useConfigStore } from '../stores/config.ts'
import { useInfoStore } from '../stores/info.ts'
import { useViewStore } from '../stores/view.ts'
import { createEventBus } from '../viewer/event-bus.ts'
import { mountView } from '../viewer/mount-view.ts'
// Loaded with the test, so that the view has it at once.
import './info-panel.tsx'

const root = document.createElement('div')
const bus = createEventBus()
document.body.append(root)
const texts = (selector: string) =>
  [...root.querySelectorAll(selector)].map(element => element.textContent)

// The texts must be loaded before the view is mounted, as the expected labels are the English
// ones.
beforeAll(async () => {
  await loadStringTable('enu')
  mountView(root, bus)
  useConfigStore().init({ rootEl: root, hideHeader: true })
  useViewStore().show()
})

it('shows ready texts as they are and looks up the others', async () => {
  useInfoStore().expandInfo([
    {
      title: 'general',
      items: [
        { name: 'file_type', value: 'pdf' },
        { name: 'file_type', value: 'pdf', translated: true },
        { name: 'file_type', value: 'docx' },
        { name: 'size', value: 'pdf' },
      ],
    },
    {
      title: 'Mine',
      translated: true,
      items: [
        { name: 'size', value: '1 B' },
        { name: 'file_type', value: 'zip' },
      ],
    },
  ])
  await vi.waitFor(() => expect(texts('.tab-label')).toEqual(['General', 'Mine']))
  // `pdf` is looked up and becomes `PDF`; with `translated` both name and value stay raw. `docx`
  // has no text, so the lookup answers with its key. Under `size` a value is never looked up.
  expect(texts('.tab-content-item')).toEqual([
    'File TypePDF',
    'file_typepdf',
    'File Typefile_type:docx',
    'Sizepdf',
  ])
  root.querySelectorAll<HTMLElement>('.tab-label')[1]!.click()
  // `translated` on a tab covers its title only: `zip` below it still becomes `Archive`.
  await vi.waitFor(() =>
    expect(texts('.tab-content-item')).toEqual(['Size1 B', 'File TypeArchive']),
  )
})

it('tells the host which link in a value was clicked', async () => {
  const clickLink = vi.fn()
  const value = { text: 'by <a link-id="ann" href="/ann">Ann</a>', clickLink }
  useInfoStore().expandInfo([{ title: 'general', items: [{ name: 'size', value }] }])
  await vi.waitFor(() => expect(texts('.tab-body a')).toEqual(['Ann']))
  const link = root.querySelector<HTMLElement>('.tab-body a')!
  // Keeps the click from taking the test page to `/ann`.
  link.addEventListener('click', event => event.preventDefault())
  link.click()
  expect(clickLink).toHaveBeenCalledExactlyOnceWith('ann', { href: '/ann' })
})

it('gives the keys back to the viewer when it closes', async () => {
  const focus = vi.fn()
  bus.on('focus', focus)
  useInfoStore().expandInfo()
  await vi.waitFor(() => expect(root.querySelector('.info.shown .close')).not.toBeNull())
  root.querySelector<HTMLElement>('.info .close')!.click()
  expect(focus).toHaveBeenCalledOnce()
})

it('stands beside the document, and over it on a narrow screen', async () => {
  useInfoStore().expandInfo([{ title: 'general', items: [] }])
  await expect.poll(() => root.querySelector('.content.info-shown')).not.toBeNull()
  const widthIn = (width: number) => {
    Object.assign(root.style, { position: 'relative', width: `${width}px` })
    return root.querySelector('.content')!.getBoundingClientRect().width
  }
  // The panel takes 400 px: 1000 leaves 600 and 600 leaves 200. At 599 the document keeps the full
  // width.
  expect([1000, 600, 599].map(widthIn)).toEqual([600, 200, 599])
})
