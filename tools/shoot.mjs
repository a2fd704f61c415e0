// npm run shoot -- FILE… [--out DIR] [--wait SECONDS] [--size WxH] [--scroll PIXELS] [--text]
// Opens each file in the built viewer, writes DIR/NAME.png and prints one JSON line a file.
import { mkdir } from 'node:fs/promises'
import { basename, join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { ensurePackages } from './install.mjs'

ensurePackages()
const { shootFiles } = await import('./shoot-files.mjs')

const { values, positionals: files } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '.shots' },
    wait: { type: 'string', default: '30' },
    size: { type: 'string', default: '1000x800' },
    scroll: { type: 'string', default: '0' },
    text: { type: 'boolean', default: false },
  },
})
const [width, height] = values.size.split('x').map(Number)
if (!files.length || !(width > 0 && height > 0 && Number(values.wait) > 0)) {
  console.error(
    'Usage: npm run shoot -- FILE… [--out DIR] [--wait SECONDS] [--size WxH] [--scroll PIXELS] [--text]',
  )
  process.exit(2)
}

const out = resolve(values.out)
await mkdir(out, { recursive: true })
await shootFiles(files, {
  wait: Number(values.wait),
  size: { width, height },
  scroll: Number(values.scroll),
  text: values.text,
  picture: file => join(out, `${basename(file)}.png`),
  report: record => console.log(JSON.stringify(record)),
})
