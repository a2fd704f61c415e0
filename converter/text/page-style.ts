import { partsOfBorder } from './css-border.ts'
import { colorOfBackground } from './css-ground.ts'
import { cssSides, wordOfSide } from './css-length.ts'

/** Elements of a web page whose text nobody sees, whatever its style sheet says. */
const hiddenElements: ReadonlySet<string> = new Set([
  'head',
  'title',
  'style',
  'script',
  'template',
  'noscript',
  'iframe',
  'object',
  'svg',
  'select',
  'textarea',
])

export const isHiddenElement = (name: string, css: ReadonlyMap<string, string>): boolean =>
  hiddenElements.has(name) || css.get('display') === 'none' || css.get('mso-hide') === 'all'

/** characters; longer values are pictures, and take long to look through */
const longestValue = 1000

/** Quotes may hold semicolons; one without an end is a sign like others. */
const declarations = /(?:[^;"']+|"[^"]*"|'[^']*'|["'])+/g

/**
 * The declarations of a `style` attribute, in lower case but for number formats. One that is marked as important counts like
 * any other.
 */
export function readStyle(text = ''): ReadonlyMap<string, string> {
  const css = new Map<string, string>()
  for (const [declaration] of text.matchAll(declarations)) {
    const colon = declaration.indexOf(':')
    if (colon < 0) continue
    const name = declaration.slice(0, colon).trim().toLowerCase()
    const text = declaration.slice(colon + 1).trim()
    if (text.length > longestValue) continue
    const value = text.replace(/!\s*important$/i, '').trimEnd()
    if (name === 'mso-number-format') css.set(name, value)
    else for (const [part, own] of partsOf(name, value.toLowerCase())) css.set(part, own)
  }
  return css
}

/** One declaration may stand for several, and takes the place of all that were there before it. */
function partsOf(name: string, value: string): [string, string][] {
  if (name === 'font') return readFont(value)
  if (name === 'background') return [['background-color', colorOfBackground(value)]]
  if (name !== 'margin' && name !== 'padding') return partsOfBorder(name, value) ?? [[name, value]]
  const words = value.split(/\s+/)
  return cssSides.map(side => [`${name}-${side}`, wordOfSide(words, side) ?? ''])
}

/** Sizes that have a unit or a name. The height of the lines may follow. */
const fontSize = /^(?:(?:xx?-)?(?:small|large)|medium|[\d.]+(?:[a-z]+|%))(?:\/|$)/

/** What one declaration says of the whole font, as those of its parts */
function readFont(value: string): [string, string][] {
  const words = value.replace(/ ?\/ ?/g, '/').split(/\s+/)
  const at = words.findIndex(word => fontSize.test(word))
  const family = words.slice(at + 1).join(' ')
  if (at < 0 || !family) return []
  const look = words.slice(0, at)
  const [size = '', height = 'normal'] = words[at]!.split('/')
  return [
    ['font-style', look.find(word => /^(?:italic|oblique)$/.test(word)) ?? 'normal'],
    ['font-weight', look.find(word => /^(?:bold|[1-9]00)$/.test(word)) ?? 'normal'],
    ['font-size', size],
    ['line-height', height],
    ['font-family', family],
  ]
}
