// Stands in for the host app on a developer's machine: opens files in the real viewer page through
// OM.init and OM.preview and nothing else.

import { withoutAddressEscapes } from '#common/without-address-escapes.ts'

interface ViewerWindow extends Window {
  readonly OM: {
    init(language: string): Promise<void>
    preview(
      name: string,
      size: number | undefined,
      url: string,
      allowContextMenu?: boolean,
    ): Promise<void>
  }
}

interface HostFile {
  readonly name: string
  /** bytes */
  readonly size: number
  readonly url: string
}

const languages = Object.keys(import.meta.glob('../om/strings/*.json')).map(
  path => /(\w+)\.json$/.exec(path)![1]!,
)

const sampleFiles = import.meta.glob<string>(['../samples/*.*', '!../samples/*.json'], {
  query: '?url',
  import: 'default',
  eager: true,
})
/** Addresses by file name, which a built address doesn't end with. */
const samples = new Map(
  Object.entries(sampleFiles).map(([path, url]) => [path.slice(path.lastIndexOf('/') + 1), url]),
)

const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T
const stage = byId('stage')
const picker = byId<HTMLInputElement>('pick')
const language = byId<HTMLSelectElement>('language')
const query = new URLSearchParams(location.search)

let shown: HostFile | undefined

/** A viewer shows one file until it is closed, so every file gets a frame of its own. */
async function show(file: HostFile): Promise<void> {
  if (shown && shown.url !== file.url) URL.revokeObjectURL(shown.url)
  shown = file
  document.title = file.name
  const frame = document.createElement('iframe')
  frame.src = '../index.html'
  frame.title = file.name
  frame.className = 'loading'
  const loaded = new Promise(resolve => frame.addEventListener('load', resolve, { once: true }))
  stage.querySelector('iframe')?.remove()
  stage.append(frame)
  await loaded
  const viewer = frame.contentWindow as ViewerWindow
  acceptDrops(viewer)
  await viewer.OM.init(language.value)
  removeWhenHidden(frame, viewer.document)
  await viewer.OM.preview(file.name, file.size, file.url)
  frame.className = ''
}

/** A viewer that somebody has closed is an empty page. */
function removeWhenHidden(frame: HTMLIFrameElement, page: Document): void {
  const holder = page.querySelector<HTMLElement>('.holder')!
  const observer = new MutationObserver(() => holder.hidden && frame.remove())
  observer.observe(holder, { attributeFilter: ['hidden'] })
}

async function showAddress(address: string, name = nameOf(address)): Promise<void> {
  const url = new URL(address, location.href)
  // Without a length the size stays 0: the viewer then applies no size limit.
  const head = await fetch(url, { method: 'HEAD' }).catch(() => undefined)
  await show({ name, size: Number(head?.headers.get('content-length') ?? 0), url: url.href })
}

function nameOf(address: string): string {
  const { pathname } = new URL(address, location.href)
  return withoutAddressEscapes(pathname.split('/').pop() || 'file')
}

function showPicked(file: File | undefined): void {
  if (file) void show({ name: file.name, size: file.size, url: URL.createObjectURL(file) })
}

/** The page and the frame in it each hear only of drags over themselves. */
function acceptDrops(target: Window): void {
  target.addEventListener('dragover', event => event.preventDefault())
  target.addEventListener('drop', event => {
    event.preventDefault()
    showPicked(event.dataTransfer?.files[0])
  })
}

for (const code of languages) language.add(new Option(code))
language.value = query.get('lang') ?? localStorage.getItem('language') ?? 'enu'
language.addEventListener('change', () => {
  localStorage.setItem('language', language.value)
  if (shown) void show(shown)
})

for (const name of samples.keys()) {
  const link = document.createElement('a')
  link.href = `?sample=${encodeURIComponent(name)}`
  link.textContent = name
  byId('samples').append(link)
}

picker.addEventListener('change', () => {
  showPicked(picker.files?.[0])
  // So that the same file can be picked again after a change to it.
  picker.value = ''
})
acceptDrops(window)

const sample = query.get('sample') ?? ''
const address = samples.get(sample) ?? query.get('file')
if (address) void showAddress(address, samples.has(sample) ? sample : undefined)
