import { Lexer, Parser, Renderer, type Token } from 'marked'
import { BoundedNesting } from './bounded-nesting.ts'
import { readFrontMatter } from './front-matter.ts'
import { normalizeLineBreaks } from './line-breaks.ts'
import { type OffsetSegment, offsetAttribute, segmentTokens } from './offset-segment.ts'

export interface RenderedMarkdown {
  /** Not sanitized: the file's own markup is in it as it stands. */
  readonly html: string
  /** of the file's own markup */
  readonly tagCount: number
  readonly offsetSegments: readonly OffsetSegment[]
}

type RendererMethod = (this: Renderer, token: Token) => string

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
  'tablerow',
  'tablecell',
  'strong',
  'em',
  'codespan',
  'br',
  'del',
  'image',
  'text',
] as const

/** Renders GitHub-flavoured Markdown. Each element says which part of the source it came from. */
export function renderMarkdownWithOffsets(text: string): RenderedMarkdown {
  const source = normalizeLineBreaks(text)
  const frontMatter = readFrontMatter(source)
  const tokens: Token[] = Lexer.lex(source.slice(frontMatter?.raw.length), {
    gfm: true,
    tokenizer: new BoundedNesting(),
  })
  if (frontMatter) tokens.unshift(frontMatter)
  const segments = new Map<Token, OffsetSegment>()
  const offsetSegments = segmentTokens(tokens, 0, segments)
  const renderer = createOffsetRenderer(segments)
  const ownMarkup = renderer.html
  let tagCount = 0
  renderer.html = function (token) {
    tagCount += token.text.split('<').length - 1
    return ownMarkup.call(this, token)
  }
  const html = new Parser({ gfm: true, renderer }).parse(tokens)
  return { html, tagCount, offsetSegments }
}

function createOffsetRenderer(segments: ReadonlyMap<Token, OffsetSegment>): Renderer {
  const renderer = new Renderer()
  const methods = renderer as unknown as Record<string, RendererMethod>
  for (const kind of spannedKinds) {
    methods[kind] = wrapRendererWithOffset(methods[kind]!, segments)
  }
  const link = methods.link!
  methods.link = wrapRendererWithOffset(function (token) {
    const opening = '<a target="_blank" rel="noreferrer noopener"'
    return link.call(this, token).replace('<a', opening)
  }, segments)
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
