import { escapeHtml } from '#common/markup/html-escape.ts'

/** What the parser would take for marks. The signs of `&lt;` and its like aren't among them: they are no formula's. */
const signs = '!"$%\'()*+,-./:<=>?@[\\]^_{|}~'

/** Of 32 characters that no text has. Each stands in for one sign, so that all places in the text stay. */
const firstStandIn = 0xfdd0
const standIns = /[\ufdd0-\ufdef]/g

/** Quoted lines keep their marks. */
const hiddenSigns = new RegExp(
  String.raw`(?!>(?<=^[ \t>]*))[${signs.replace(/[\\\]^-]/g, String.raw`\$&`)}]`,
  'gm',
)

/** Signs; what is longer between two dollars or brackets is a text. */
const longestFormula = 2000

const inner = String.raw`(?:\\[^()[\]]|(?!\n[ \t>]*\n|</)[^$${'`'}\\]){1,${longestFormula}}`

const formulas = new RegExp(
  [
    // Addresses
    String.raw`\]\([^\s)]*|(?:https?://|www\.)[^\s)]*`,
    // Prices have dollars, too. Those of a formula stand close to it, or begin and end its lines.
    String.raw`(?<![\w$\\])(?<dollars>\$\$?)(?![\s$|*_,.;:)]|\d[\d.,]*\*+[\s,.;:)])${inner}(?<![\s|(])\k<dollars>(?![\w$])`,
    String.raw`\$\$(?<=^[ \t>]*(?:(?:[-*+]|\d+[.)])[ \t]+)?..)${inner}\$\$(?=[ \t.,;]*$)`,
    String.raw`\\\((?<line>${inner})\\\)`,
    String.raw`\\\[(?<block>${inner})\\\]`,
    String.raw`(?<=\d)\*(?=\d)`,
  ].join('|'),
  'gm',
)

/** Programs that write Markdown put the same signs before brackets that are mere brackets. */
const mathInLine = /\\[a-z{,;!]|[\^_=+<>]|^(?!\d+$|.*(?:[a-z]{3}|[\u0400-\uffef]))/is
const mathInBlock = /\\[a-z]{2}|\^|^\s.*[=_+<>]/is

/** Has formulas, and products such as 2*3*4, stand as they are written: the parser finds no marks in them. */
export function hideFormulas(text: string): string {
  return text.replace(formulas, (found, _dollars, line?: string, block?: string) => {
    if (!/^[$\\*]/.test(found)) return found
    if (line && !mathInLine.test(line)) return found
    if (block && !mathInBlock.test(block)) return found
    return found.replace(hiddenSigns, standInFor)
  })
}

function standInFor(sign: string): string {
  return String.fromCharCode(firstStandIn + signs.indexOf(sign))
}

/** Gives the formulas in the markup their signs back. */
export function showFormulas(html: string): string {
  return html.replace(standIns, standIn =>
    escapeHtml(signs.charAt(standIn.charCodeAt(0) - firstStandIn)),
  )
}

const dollar = standInFor('$')
const backslash = standInFor('\\')
const opening = `${backslash}[${standInFor('(')}${standInFor('[')}]`
const closing = `${backslash}[${standInFor(')')}${standInFor(']')}]`
/** In the markup, which writes some signs by several. */
const longestHidden = 2 * longestFormula
const hiddenFormula = new RegExp(
  `(${dollar}{1,2})[^${dollar}<]{1,${longestHidden}}\\1|${opening}[^<]{1,${longestHidden}}?${closing}`,
  'g',
)
const fromTheRight = /[\u0590-\u08ff]/

/** Has hidden formulas run from the left in Arabic and Hebrew, too: their signs would change places. */
export function directFormulas(html: string): string {
  return fromTheRight.test(html) ? html.replace(hiddenFormula, '<bdi dir="ltr">$&</bdi>') : html
}
