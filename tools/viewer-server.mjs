import { createReadStream } from 'node:fs'
import { mkdtemp, rm, stat } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { basename, join, normalize, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { build } from 'vite'
import { projectFolder } from './install.mjs'
import { mediaTypeOf } from './media-types.mjs'

/**
 * Builds the viewer into a folder of its own, so that several can run at once, and serves it at
 * `address`. `publish` gives a local file an address there, as the host app serves file bytes.
 */
export async function serveViewer() {
  const folder = await mkdtemp(join(tmpdir(), 'viewer-'))
  await build({
    root: projectFolder,
    logLevel: 'warn',
    build: { outDir: folder, emptyOutDir: true, reportCompressedSize: false },
  })
  const published = new Map()

  const server = createServer((request, response) => {
    const path = readPath(request.url)
    if (path === undefined) {
      response.writeHead(400).end()
      return
    }
    if (path === '/favicon.ico') {
      // Browsers ask for it unasked; a missing one would count as an error of the page.
      response.writeHead(204).end()
      return
    }
    const inside = normalize(join(folder, path === '/' ? 'index.html' : path))
    const file = published.get(path) ?? (inside.startsWith(folder + sep) ? inside : undefined)
    send(file, request, response).catch(() => response.destroy())
  })
  await new Promise(resolve => server.listen(0, '127.0.0.1', resolve))

  return {
    address: `http://127.0.0.1:${server.address().port}/`,
    publish(file) {
      const path = `/files/${published.size}/${basename(file)}`
      published.set(path, file)
      return path.split('/').map(encodeURIComponent).join('/')
    },
    async close() {
      server.closeAllConnections()
      server.close()
      await rm(folder, { recursive: true, force: true })
    },
  }
}

/** Undefined for an address that can't be read, such as `/100%.png`. */
function readPath(address) {
  try {
    return decodeURIComponent(new URL(address, 'http://local').pathname)
  } catch {
    return undefined
  }
}

/** Answers range requests too: the viewer reads large files in pieces. */
async function send(file, request, response) {
  const info = file && (await stat(file).catch(() => undefined))
  if (!info?.isFile()) {
    response.writeHead(404).end()
    return
  }
  const headers = {
    'Accept-Ranges': 'bytes',
    'Content-Type': mediaTypeOf(file) ?? 'application/octet-stream',
  }
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
  const start = range ? Number(range[1]) : 0
  const end = range?.[2] ? Math.min(Number(range[2]), info.size - 1) : info.size - 1
  if (range && start > end) {
    response.writeHead(416, { 'Content-Range': `bytes */${info.size}` }).end()
    return
  }
  response.writeHead(range ? 206 : 200, {
    ...headers,
    'Content-Length': end - start + 1,
    ...(range && { 'Content-Range': `bytes ${start}-${end}/${info.size}` }),
  })
  if (request.method === 'HEAD' || info.size === 0) {
    response.end()
    return
  }
  await pipeline(createReadStream(file, { start, end }), response)
}
