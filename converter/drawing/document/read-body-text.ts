/*
 * Turns the `a:p` paragraphs of a drawing's text body into the document's paragraph nodes. Each
 * child of a paragraph goes through readRun, which yields text, tab and break nodes or hands
 * equations to readEquation, and then through inOrder, which adds what the run's language says of
 * direction. Looks come from readMarks, which readEquation gets as a callback, so both kinds of
 * text fall back on the same defaults of the paragraph or its list level.
 */
import { cleanText, writtenBreaks } from '../../clean-text.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { fontMark } from '../../fonts/font-mark.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { isSymbolFont, symbolText, withSigns } from '../../fonts/symbol-fonts.ts'
import { freeEndSpaces } from '../../free-end-spaces.ts'
import { directionAttrs, isWrittenLeft, withLanguage } from '../../text-order.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { resolveFont } from '../chart/read-chart-text.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readFlag, readInteger } from '../read-values.ts'
import { textAligns } from '../text-aligns.ts'
import { readUnderline, underlineMarks } from '../underline.ts'
import { equationAlign, readEquation } from './read-equation.ts'

/** Text whose paragraphs are those of drawings (`a:p`), as the document's paragraphs. */
export function readBodyText(body: XmlElement, source: ColorSource): NodeJson[] {
  const levels = childElement(body, 'a:lstStyle')
  return childrenNamed(body, 'a:p').map(paragraph => {
    const properties = childElement(paragraph, 'a:pPr')
    // Levels count from 0 in the attribute but from 1 in the names: `lvl="1"` looks up
    // `a:lvl2pPr`.
    const level = childElement(levels, `a:lvl${readInteger(properties?.attributes.lvl) + 1}pPr`)
    // Office programs show only the first character of a bullet.
    const [bullet] = childElement(properties, 'a:buChar')?.attributes.char ?? ''
    // The paragraph's own defaults replace those of its level as a whole; the two aren't merged.
    const usual = childElement(properties, 'a:defRPr') ?? childElement(level, 'a:defRPr')
    const readsLeft = readFlag(properties?.attributes.rtl ?? level?.attributes.rtl)
    const content = elements(paragraph).flatMap(run => {
      return readRun(run, usual, source).map(node => inOrder(node, run, usual, readsLeft))
    })
    // Its result isn't used: it works on the array itself, so it has to run before the nodes are
    // copied into the paragraph.
    freeEndSpaces(content)
    const align = properties?.attributes.algn ?? level?.attributes.algn ?? ''
    const textAlign = equationAlign(paragraph) ?? textAligns.get(align)
    // An empty paragraph gets no bullet; elsewhere the bullet takes the look of the first node
    // behind it.
    const lead: NodeJson[] =
      bullet && content.length
        ? [{ type: 'text', text: `${bullet} `, marks: content[0]!.marks }]
        : []
    return {
      type: 'paragraph',
      attrs: { ...(textAlign && { textAlign }), ...directionAttrs(content, readsLeft) },
      content: [...lead, ...content],
    }
  })
}

/** The node with what the language of its run says of its direction. `readsLeft` is the direction of the whole paragraph. */
function inOrder(
  node: NodeJson,
  run: XmlElement,
  usual: XmlElement | undefined,
  readsLeft: boolean,
): NodeJson {
  const language = childElement(run, 'a:rPr')?.attributes.lang ?? usual?.attributes.lang
  if (node.type !== 'text' || !language) return node
  // The text of an equation never counts as written leftwards, whatever language the defaults
  // name.
  const runsLeft = run.name !== 'a14:m' && isWrittenLeft(language)
  const marks = withLanguage(node.marks ?? noMarks, node, runsLeft, readsLeft)
  return marks.length > 0 ? { ...node, marks } : node
}

const noMarks: readonly MarkJson[] = []

function readRun(run: XmlElement, usual: XmlElement | undefined, source: ColorSource): NodeJson[] {
  if (run.name === 'a:br') return [{ type: 'hard_break' }]
  if (run.name === 'a14:m') {
    return readEquation(run, properties => readMarks(properties, usual, source))
  }
  const text = childElement(run, 'a:t')
  // Drops children without text, such as the `a:pPr` that readBodyText passes along with the runs.
  if (!text) return []
  const look = childElement(run, 'a:rPr')
  const marks = readMarks(look, usual, source)
  const faceOf = (name: string) =>
    (childElement(look, name) ?? childElement(usual, name))?.attributes.typeface
  // Splitting comes first, as splitAtTabs cleans each line: `one_x000B_two` gives `one` and `two`,
  // and the second brings its break along.
  const lines = ownText(text).split(writtenBreaks)
  return lines.flatMap((line, at): NodeJson[] => {
    const parts = splitAtTabs(readSigns(line, faceOf('a:latin'), faceOf('a:sym')))
    const nodes = parts.map((part): NodeJson => {
      return part === '\t'
        ? { type: 'tab' }
        : { type: 'text', text: part, ...(marks.length && { marks }) }
    })
    return at > 0 ? [{ type: 'hard_break' }, ...nodes] : nodes
  })
}

function readSigns(text: string, latin: string | undefined, symbols: string | undefined): string {
  // A symbol font for the whole run wins: `a:sym` counts only when `a:latin` isn't one.
  if (latin && isSymbolFont(latin)) return symbolText(latin, text)
  return symbols && isSymbolFont(symbols) ? withSigns(text, symbols) : text
}

/** Texts hold no control characters, and tabs are nodes of their own. */
export function splitAtTabs(text: string): string[] {
  // The group in the pattern keeps the tabs: a tab followed by `b` splits into an empty string,
  // the tab and `b`, and the filter drops the empty one.
  return text
    .split(/(\t)/)
    .map(part => (part === '\t' ? part : cleanText(part)))
    .filter(Boolean)
}

function readMarks(
  run: XmlElement | undefined,
  usual: XmlElement | undefined,
  source: ColorSource,
): MarkJson[] {
  // Attributes are merged one by one, the run's over the defaults; font and fill below are taken
  // whole from the first that has them.
  const attributes = { ...usual?.attributes, ...run?.attributes }
  const marks: MarkJson[] = []
  // Told in hundredths of a point: 1800 becomes 18.
  const size = readInteger(attributes.sz) / 100
  if (size > 0) marks.push(sizeMark(size))
  const face = (childElement(run, 'a:latin') ?? childElement(usual, 'a:latin'))?.attributes.typeface
  const font = resolveFont(face ?? '+mn-lt', source)
  if (font) marks.push(fontMark(font))
  if (readFlag(attributes.b)) marks.push({ _: 'strong' })
  if (readFlag(attributes.i)) marks.push({ _: 'em' })
  if (attributes.u) marks.push(...underlineMarks(readUnderline(attributes.u)))
  if (attributes.strike && attributes.strike !== 'noStrike') marks.push({ _: 'strike' })
  const baseline = readInteger(attributes.baseline)
  if (baseline) marks.push({ _: baseline > 0 ? 'superscript' : 'subscript' })
  const paint = readPaint(findFill(run) ?? findFill(usual), source)
  if (paint) marks.push({ _: 'color', value: paint.color })
  return marks
}
