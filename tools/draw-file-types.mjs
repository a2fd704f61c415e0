// node tools/draw-file-types.mjs
// Draws the file-type icons as PNG: om/shell/assets/FileType/SIZE/NAME.png from source/NAME.svg.
import { mkdir, readdir, readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { ensureChromium, launchChromium } from './chromium.mjs'

const folder = join(import.meta.dirname, '../om/shell/assets/FileType')
const SIZES = [24, 48, 128, 256]

/** The sources are drawn on a square of as many units, with straight edges on whole ones. */
const GRID = 24

ensureChromium()
const browser = await launchChromium()
const page = await browser.newPage()
const sources = (await readdir(join(folder, 'source'))).filter(name => name.endsWith('.svg'))

for (const size of SIZES) {
  await mkdir(join(folder, String(size)), { recursive: true })
  await page.setViewportSize({ width: size, height: size })
  // A unit becomes a whole number of pixels, so that edges stay sharp; the rest is margin.
  const side = size - (size % GRID)
  for (const source of sources) {
    const drawing = await readFile(join(folder, 'source', source), 'utf8')
    await page.setContent(
      `<style>
        body { margin: ${(size - side) / 2}px }
        svg { display: block; width: ${side}px; height: ${side}px }
      </style>${drawing}`,
    )
    const name = basename(source, '.svg')
    await page.screenshot({
      path: join(folder, String(size), `${name}.png`),
      omitBackground: true,
    })
  }
}
await browser.close()
console.log(`${sources.length} icons, each in ${SIZES.join(', ')} px`)
