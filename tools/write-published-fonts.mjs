// node tools/write-published-fonts.mjs
// Writes common/fonts/published-fonts.txt: the figures of the fonts that web editors and template sites offer, as rows of
// common/fonts/font-table.ts. The package that publishes them takes 170 MB, so it is installed for this alone.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { projectFolder } from './install.mjs'

const source = '@capsizecss/metrics@4.4.0'

/** Letters are on average so many times as wide in our texts as in the package's, which have fewer capitals. */
const inOurTexts = 1.009
/** Fonts whose letters are narrower on average count as narrow. In 1/1000 of the font size */
const narrow = 400

const kinds = { serif: 'serif', monospace: 'mono' }
/** Some monospaced fonts are filed under another category, but have it in their names. */
const monoName = / (?:mono|code)(?: latin)?$/i

const folder = mkdtempSync(join(tmpdir(), 'published-fonts-'))
try {
  writeFileSync(join(folder, 'package.json'), '{}')
  execFileSync('npm', ['install', '--no-audit', '--no-fund', source], { cwd: folder })
  const load = createRequire(join(folder, 'package.json'))
  const { entireMetricsCollection } = load('@capsizecss/metrics/entireMetricsCollection')
  const rows = Object.values(entireMetricsCollection)
    .filter(({ familyName }) => /^[\w .-]+$/.test(familyName))
    .map(toRow)
    .sort()
  writeFileSync(join(projectFolder, 'common/fonts/published-fonts.txt'), `${rows.join('\n')}\n`)
} finally {
  rmSync(folder, { recursive: true, force: true })
}

function toRow({ familyName, category, ascent, descent, lineGap, unitsPerEm, variants }) {
  const share = (length, unit) => Math.round((1000 * length) / unit)
  const isMono = category === 'monospace' || monoName.test(familyName)
  const widthOf = ({ subsets, unitsPerEm: unit }) =>
    share(subsets.latin.xWidthAvg * (isMono ? 1 : inOurTexts), unit)
  const normal = variants.regular ?? Object.values(variants)[0]
  const cuts = [normal, variants['700'], variants.italic, variants['700italic']]
  const widths = cuts.map(cut => cut && widthOf(cut))
  const [usual, bold = usual, italic = usual, both = bold] = widths
  const kind = isMono ? 'mono' : (kinds[category] ?? (usual < narrow ? 'narrow' : 'sans'))
  const line = [ascent, -descent, lineGap].map(length => share(length, unitsPerEm))
  return `${familyName.toLowerCase()}: ${[kind, ...line, usual, bold, italic, both].join(' ')}`
}
