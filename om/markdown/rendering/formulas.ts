import { escapeHtml } from '#common/markup/html-escape.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'

/** Signs that the parser would take for marks. `&`, `#` and `;` aren't among them: formulas have `&lt;` and its like, too. */
const signs = '!"$%\'()*+,-./:<=>?@[\\]^_{|}~'

/**
 * The first of 32 codes that Unicode reserves for programs, so no text has them. Each stands in for one of the signs, so
 * that all places in the text stay.
 */
const firstStandIn = 0xfdd0
const standIns = /[\ufdd0-\ufdef]/g

/** All of these signs, but for each `>` that begins a quoted line */
const hiddenSigns = new RegExp(
  String.raw`(?!>(?<=^[ \t>]*))[${signs.replace(/[\\\]^-]/g, String.raw`\$&`)}]`,
  'gm',
)

/** Characters; what is longer between two dollars or brackets is a text. */
const longestFormula = 2000

/** An empty line or an end tag */
const end = String.raw`\n[ \t>]*\n|</`

/** A formula between its dollars or brackets: anything but dollars, backticks and what matches `ends`. */
const formulaBefore = (ends: string) =>
  String.raw`(?:\\[^()[\]]|(?!${ends})[^$${'`'}\\]){1,${longestFormula}}`
const inner = formulaBefore(end)

/** Where the next item of a list begins, by the mark before it */
const itemWith = (mark: string) => String.raw`\n[ \t>]*(?:${mark})[ \t]`
const number = String.raw`\d+[.)]`
const item = itemWith(`[-*+]|${number}`)

/**
 * What no price or name such as $HOME_DIR has, in the lines before the next item: there the "+" of a further line is part of
 * the formula.
 */
const mathBeforeItem = String.raw`(?=(?:(?!${item})[^$]){0,${longestFormula}}?(?:[\\^]|(?<![a-z]{2})_|[^\s\d$] ?[=+]))`

/** A formula in a line ends before the next item. */
const innerOfLine = `(?:${formulaBefore(`${item}|${end}`)}|${mathBeforeItem}${formulaBefore(`${itemWith(number)}|${end}`)})`

/** An amount with words behind it, which may have marks around them: "$5, **not** 4 US$" */
const price = String.raw`\d[\d\s.,;:/()*_~–-]*[a-z\u00df-\uffef]{2}|\d[\d.,]*\*+[\s,.;:)]`

const formulas = new RegExp(
  [
    // Addresses, which are left as they are
    String.raw`\]\([^\s)]*|(?:https?://|www\.)[^\s)]*`,
    // $x$ and $$x$$. Prices have dollars, too, but those of a formula stand close to it.
    String.raw`(?<![\w$\\])\$(?![\s$|*_,.;:)]|${price})(?<dollars>${innerOfLine})(?<![\s|(])\$(?![\w$])`,
    String.raw`(?<![\w$\\])\$\$(?![\s$|*_,.;:)])${inner}(?<![\s|(])\$\$(?![\w$])`,
    // $$ … $$ where the first two begin a line, a quote or an item of a list, and the last two end a line
    String.raw`\$\$(?<=^[ \t>]*(?:(?:[-*+]|\d+[.)])[ \t]+)?..)${inner}\$\$(?=[ \t.,;]*$)`,
    // \(x\) and \[x\]
    String.raw`\\\((?<line>${inner})\\\)`,
    String.raw`\\\[(?<block>${inner})\\\]`,
    // 2*3, whose star could begin an emphasis
    String.raw`(?<=\d)\*(?=\d)`,
  ].join('|'),
  'gim',
)

/**
 * What tells a formula from words: a command, an operator, or no word of three letters. Programs that write Markdown put
 * backslashes before ordinary brackets, too.
 */
const mathInLine = /\\[a-z{,;!]|[\^_=+<>]|^(?!\d+$|.*(?:[a-z]{3}|[\u0400-\uffef]))/is
const mathInBlock = /\\[a-z]{2}|\^|^\s.*[=_+<>]/is

/** The head, the line below it, and all up to an empty line. Formulas end within their cell. */
const tables = /^.*\n(?=.*\|)[ \t>]*[|:-][ \t|:-]*$(?:\n(?![ \t>]*$).*)*/gm
const cells = /(?:[^\n|\\]|\\.)+/g

/** Has formulas, and products such as 2*3*4, stand as they are written: the parser finds no marks in them. */
export function hideFormulas(text: string): string {
  let hidden = ''
  let end = 0
  for (const { 0: table, index } of text.matchAll(tables)) {
    hidden += hideWithin(text.slice(end, index)) + table.replace(cells, hideWithin)
    end = index + table.length
  }
  return hidden + hideWithin(text.slice(end))
}

function hideWithin(text: string): string {
  // The named groups of `formulas`, in their order there
  return text.replace(formulas, (found, dollars?: string, line?: string, block?: string) => {
    if (!/^[$\\*]/.test(found)) return found
    const inLine = dollars ?? line
    if (inLine && !mathInLine.test(inLine)) return found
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
/** In the markup, which writes `&` and its like by several characters. */
const longestHidden = 2 * longestFormula
const hiddenFormula = new RegExp(
  `(${dollar}{1,2})[^${dollar}<]{1,${longestHidden}}\\1|${opening}[^<]{1,${longestHidden}}?${closing}`,
  'g',
)

/** Has hidden formulas run from the left in Arabic and Hebrew, too: their signs would change places. */
export function directFormulas(html: string): string {
  return rightToLeftLetter.test(html)
    ? html.replace(hiddenFormula, '<bdi dir="ltr">$&</bdi>')
    : html
}
