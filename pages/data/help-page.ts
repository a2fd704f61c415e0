import { Marked, type Token, type Tokens } from 'marked'
import { escapeHtml } from '../../common/markup/html-escape.ts'

/** The ids of the section bodies, in the order in which every language tells its sections. */
const listedSections = [
  'before',
  'getting',
  'navigating',
  'teamschannels',
  'Chats',
  'messaging',
  'organizing',
  'personalizing',
]

export interface HelpPageOptions {
  /** As a language tag, such as "zh-HK" */
  readonly language: string
  /** The address behind the texts' `[…](meetings)`; without one the words stand without a link. */
  readonly meetingsArticle?: string | undefined
}

/**
 * The help page that shows one language's text.
 *
 * The text is Markdown: a level-2 heading starts a section, which opens and closes by a tap on the
 * heading, and a quote is a note box. Markup in the text shows as it is written.
 */
export function renderHelpPage(text: string, options: HelpPageOptions): string {
  const marked = createMarked(options.meetingsArticle)
  const render = (tokens: Token[]) => marked.parser(tokens, marked.defaults)
  const [introduction = [], ...sections] = splitAtSections(marked.lexer(text))

  const body = sections.map(([heading, ...content], index) => {
    const id = listedSections[index]
    if (!id) throw new Error(`Section ${index + 1} of the help text has no id in listedSections.`)
    const title = marked.parseInline((heading as Tokens.Heading).text)
    return `<h2><a name="contents" href="javascript:orliToggle('#${id}')">${title}</a></h2>
<div id="${id}" class="x-hidden-display">
${render(content)}</div>
`
  })

  // A language that needs styles of its own gets a language.css beside its page.
  return `<!DOCTYPE html PUBLIC "-//W3C//DTD XHTML 1.0 Transitional//EN" "http://www.w3.org/TR/xhtml1/DTD/xhtml1-transitional.dtd">
<html xmlns="http://www.w3.org/1999/xhtml" lang="${options.language}" xml:lang="${options.language}">
<head>
<meta http-equiv="Content-Type" content="text/html; charset=utf-8" />
<meta name="viewport" content="width=device-width, initial-scale=1" />
<title>Chat</title>
<link rel="stylesheet" type="text/css" href="../help.css" />
<link rel="stylesheet" type="text/css" href="language.css" />
<script type="text/javascript" src="../script/toggle.js"></script>
</head>
<body>
${render(introduction)}${body.join('')}</body>
</html>
`
}

/** What stands before the first section, then each section with its heading. */
function splitAtSections(tokens: readonly Token[]): Token[][] {
  const parts: Token[][] = [[]]
  for (const token of tokens) {
    if (token.type === 'heading' && token.depth === 2) parts.push([])
    parts.at(-1)?.push(token)
  }
  return parts
}

function createMarked(meetingsArticle: string | undefined): Marked {
  return new Marked({
    // Without tokens of their own, tags in a text are text.
    tokenizer: { html: () => undefined, tag: () => undefined },
    renderer: {
      blockquote({ tokens }) {
        return `<div class="section">\n${this.parser.parse(tokens)}</div>\n`
      },
      link({ href, tokens }) {
        const words = this.parser.parseInline(tokens)
        if (href !== 'meetings' || !meetingsArticle) return words
        return `<a href="${escapeHtml(meetingsArticle)}" target="_blank">${words}</a>`
      },
    },
  })
}
