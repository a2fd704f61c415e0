import { Parser, Renderer, type Token } from 'marked'
import { escapeHtml } from '#common/markup/html-escape.ts'
import { newTab } from '#common/markup/new-tab.ts'
import { normalizeLineBreaks } from '#common/text/line-breaks.ts'
import { markAlert } from './alerts.ts'
import { boundAddresses } from './bounded-addresses.ts'
import { BoundedLexer } from './bounded-lexer.ts'
import { breakFootnotes } from './footnotes.ts'
import { directFormulas, hideFormulas, showFormulas } from './formulas.ts'
import { readFrontMatter } from './front-matter.ts'
import { readHeadingName } from './heading-names.ts'
import { nestLists } from './list-levels.ts'
import { breakLongNames } from './long-names.ts'
import { type OffsetSegment, offsetAttribute, segmentTokens } from './offset-segment.ts'
import { isPlaceholderLink, readEndedNames, showPlaceholders } from './placeholders.ts'

export interface RenderedMarkdown {
  /** Not sanitized: the file's own markup is in it as it stands. */
  readonly html: string
  /** of the file's own markup */
  readonly tagCount: number
  readonly offsetSegments: readonly OffsetSegment[]
}

/** Any method of the renderer. Each is only ever given tokens of its own kind. */
type RendererMethod = (this: Renderer, token: Token) => string

/**
 * Kinds of tokens whose elements say which part of the source they came from. A text has none: what it may begin with is
 * the element of another token.
 */
const spannedKinds = [
  'space',
  'code',
  'html',
  'blockquote',
  'heading',
  'hr',
  'list',
  'listitem',
  'checkbox',
  'paragraph',
  'table',
  'strong',
  'em',
  'codespan',
  'br',
  'del',
  'image',
] as const

/** Renders GitHub-flavoured Markdown. Each element says which part of the source it came from. */
export function renderMarkdownWithOffsets(text: string): RenderedMarkdown {
  const source = normalizeLineBreaks(text)
  const frontMatter = readFrontMatter(source)
  const tokens = nestLists(
    new BoundedLexer().lex(hideFormulas(source.slice(frontMatter?.raw.length))),
  )
  if (frontMatter) tokens.unshift(frontMatter)
  const segments = new Map<Token, OffsetSegment>()
  const offsetSegments = segmentTokens(tokens, 0, segments)
  const endedNames = readEndedNames(source)
  let tagCount = 0
  const renderer = createOffsetRenderer(segments, ownMarkup => {
    const markup = showPlaceholders(ownMarkup, endedNames)
    tagCount += markup.split('<').length - 1
    return markup
  })
  boundAddresses(renderer, source.length)
  const html = showFormulas(new Parser({ gfm: true, renderer }).parse(tokens))
  return { html, tagCount, offsetSegments }
}

/** `renderMarkup` is given the markup that the file itself has. */
function createOffsetRenderer(
  segments: ReadonlyMap<Token, OffsetSegment>,
  renderMarkup: (ownMarkup: string) => string,
): Renderer {
  const renderer = new Renderer()
  renderer.html = ({ text }) => renderMarkup(text)
  const methods = renderer as Record<(typeof spannedKinds)[number] | 'link', RendererMethod>
  const { blockquote } = methods
  methods.blockquote = function (token) {
    return markAlert(blockquote.call(this, token))
  }
  const { tablecell, heading } = renderer
  renderer.tablecell = function (token) {
    return breakLongNames(tablecell.call(this, token))
  }
  renderer.heading = function (token) {
    const { name, tokens } = readHeadingName(token)
    const html = heading.call(this, { ...token, tokens })
    return name ? html.replace(/^<h\d/, `$& id="${escapeHtml(name)}"`) : html
  }
  for (const kind of spannedKinds) {
    methods[kind] = wrapRendererWithOffset(methods[kind], segments)
  }
  const link = methods.link
  methods.link = wrapRendererWithOffset(function (token) {
    if (isPlaceholderLink(token.raw)) return escapeHtml(token.raw)
    const opening = `<a target="${newTab.target}" rel="${newTab.rel}"`
    return link.call(this, token).replace('<a', opening)
  }, segments)
  const { text } = renderer
  renderer.text = function (token) {
    const html = text.call(this, token)
    // A text with tokens is made of others, which this method has rendered already.
    return 'tokens' in token && token.tokens ? html : breakFootnotes(directFormulas(html))
  }
  return renderer
}

/** The method, with its element carrying the place of the token in the source. */
export function wrapRendererWithOffset(
  method: RendererMethod,
  segments: ReadonlyMap<Token, OffsetSegment>,
): RendererMethod {
  return function (token) {
    const html = method.call(this, token)
    const segment = segments.get(token)
    const tag = segment && /^<[a-z][a-z1-6]*(?=[\s/>])/i.exec(html)?.[0]
    if (!tag) return html
    segment.noHTML = false
    return `${tag} ${offsetAttribute}="${segment.attr}"${html.slice(tag.length)}`
  }
}
