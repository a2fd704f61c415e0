import { extname } from 'node:path'

const types = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mjs': 'text/javascript',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
}

/** What a server calls a file, by the end of its name. Undefined for all others: browsers guess what these are. */
export const mediaTypeOf = name => types[extname(name).toLowerCase()]
