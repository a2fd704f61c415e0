// What the first file of each kind costs in the built viewer: the scripts and styles that it loads, packed
// as servers send them, and the time until it stands. Told as multiples of what the page takes without a
// file, which holds on any machine.
import { readFile, stat } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { launchChromium } from './chromium.mjs'
import { projectFolder } from './install.mjs'
import { previewAndWait } from './open-file.mjs'
import { serveViewer } from './viewer-server.mjs'

const ROUNDS = 7

const folder = join(projectFolder, 'samples')
const outcomes = JSON.parse(await readFile(join(folder, 'outcomes.json'), 'utf8'))
const names = Object.keys(outcomes).filter(name => outcomes[name] === 'shown')

const viewer = await serveViewer()
const browser = await launchChromium()
const runs = []
// In turns, so that a busy moment of the machine hits all alike.
for (let round = 0; round < ROUNDS; round++) {
  for (const name of names) runs.push(await openFirst(name))
}
const bytes = await packedSizes(new Set(runs.flatMap(({ page, file }) => [...page, ...file])))
await browser.close()
await viewer.close()

console.log('\nThe first file of a kind, compared with the page without a file')
const pageTime = median(runs.map(({ readyMs }) => readyMs))
for (const name of names) {
  const ofKind = runs.filter(run => run.name === name)
  const { page, file } = ofKind[0]
  const size = sum(file) / sum(page)
  const time = median(ofKind.map(({ ms }) => ms)) / pageTime
  const kind = extname(name).slice(1).padEnd(5)
  console.log(`  ${kind} ${size.toFixed(2)} times the bytes, ${time.toFixed(2)} times the time`)
}

/** In a browser that has nothing of the viewer yet. `page` and `file` are the addresses that each loads. */
async function openFirst(name) {
  const context = await browser.newContext({ viewport: { width: 412, height: 800 } })
  const tab = await context.newPage()
  const requests = new Set()
  tab.on('request', request => {
    if (/\.(?:m?js|css)$/.test(request.url())) requests.add(request.url())
  })
  await tab.goto(viewer.address)
  const page = new Set(requests)
  const path = join(folder, name)
  const { size } = await stat(path)
  const result = await previewAndWait(tab, { name, size, url: viewer.publish(path) })
  await context.close()
  return { ...result, name, page, file: [...requests].filter(url => !page.has(url)) }
}

async function packedSizes(addresses) {
  const sizes = new Map()
  for (const address of addresses) {
    const response = await fetch(address)
    sizes.set(address, gzipSync(await response.arrayBuffer()).length)
  }
  return sizes
}

function sum(addresses) {
  return [...addresses].reduce((total, address) => total + bytes.get(address), 0)
}

function median(values) {
  return values.toSorted((a, b) => a - b)[values.length >> 1]
}
